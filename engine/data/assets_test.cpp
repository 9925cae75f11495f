/*
 * Exercises the shared loading of assets with a source that builds a string from the address and
 * counts its calls. Time moves only when a test calls Step, so it can look at a load before and
 * after it ends.
 */
#include "engine/data/assets.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"

namespace engine {
namespace {

struct AssetsTest : testing::Test {
  // Has to precede the reference below, which already looks up a service while the members are
  // initialised.
  Context context;
  Assets<std::string>& texts = The<Assets<std::string>>();
  std::atomic<int> loads = 0;
  AssetsTest() {
    texts.SetSource({[](const std::string& address) { return address != "none"; },
                     [this](const std::string& address) {
                       ++loads;
                       return std::make_shared<std::string>("<" + address + ">");
                     }});
  }
  void Step() {
    // Once the workers are finished, the flag of each posted load is set, so the frame that
    // follows finds it.
    The<Workers>().Finish();
    The<Loop>().Step(0.02f);
  }
};

TEST_F(AssetsTest, OneLoadServesAllAndTheLastUseUnloads) {
  Task<Asset<std::string>> first = texts.Load("a"), second = texts.Load("a");
  EXPECT_FALSE(first.IsDone());
  Step();
  EXPECT_EQ(*first.Result(), "<a>");
  EXPECT_EQ(first.Result(), second.Result());
  EXPECT_TRUE(texts.Load("a").IsDone());
  EXPECT_EQ(loads, 1);
  // A finished task holds its result too; the asset goes only when the second task is cleared as
  // well.
  first = {};
  EXPECT_EQ(texts.CountLoaded(), 1u);
  second = {};
  EXPECT_EQ(texts.CountLoaded(), 0u);
  EXPECT_EQ(*texts.LoadNow("a"), "<a>");
  EXPECT_EQ(loads, 2);
}

TEST_F(AssetsTest, WhoCannotWaitGetsTheSameAsThoseWhoCan) {
  Task<Asset<std::string>> waiting = texts.Load("a");
  // This makes its own copy; the waiting load later finds it in the entry and drops the one from
  // the worker.
  const Asset<std::string> now = texts.LoadNow("a");
  Step();
  EXPECT_EQ(waiting.Result(), now);
}

TEST_F(AssetsTest, AFailureIsToldToAllAndTheNextMayTryAgain) {
  The<AssetGate>().FailNext("a");
  The<AssetGate>().Hold("a");
  Task<Asset<std::string>> first = texts.Load("a"), second = texts.Load("a"), other = texts.Load("b");
  Step();
  EXPECT_TRUE(other.IsDone());
  EXPECT_FALSE(first.IsDone());
  The<AssetGate>().Release("a");
  // The hold is checked before the failure, so the load fails only now, and both tasks hear of it
  // because they share it.
  Step();
  EXPECT_TRUE(first.HasFailed() && second.HasFailed());
  Task<Asset<std::string>> third = texts.Load("a");
  Step();
  EXPECT_EQ(*third.Result(), "<a>");
}

}  // namespace
}  // namespace engine
