/*
 * Runs tasks against a real context and steps its loop by hand, so time passes only when a test
 * says so. The coroutines write what happens into a list of steps, and the tests compare that list
 * to check order as well as outcome. Log lines land in the same list, which shows when a failure
 * was logged and when it was not.
 */
#include "engine/core/task.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/wait.h"
#include "engine/core/workers.h"

namespace engine {
namespace {

using Steps = std::vector<std::string>;

// Members end in reverse order: first the bag with the subscription that writes to `steps`, then
// `steps`, and the context last.
struct TaskTest : testing::Test {
  Context context;
  Steps steps;
  Bag bag;
  TaskTest() {
    The<Log>().SilenceConsole();
    bag += The<Log>().OnLine().Subscribe([this](const LogLine& line) { steps.push_back(line.text); });
  }
  void Frames(int count, float seconds = 0.1f) {
    for (int i = 0; i < count; ++i) The<Loop>().Step(seconds);
  }
};

// The first line is written inside the call, before any wait; each later one takes a frame.
Task<> Say(Steps* steps, std::string name, int frames) {
  steps->push_back(name + " begins");
  for (int i = 0; i < frames; ++i) {
    co_await NextFrame();
    steps->push_back(name + " " + std::to_string(i + 1));
  }
}

TEST_F(TaskTest, RunsAtOnceAndThenInTheOrderInWhichTheWaitsBegan) {
  Say(&steps, "a", 2).Forget();
  Say(&steps, "b", 2).Forget();
  EXPECT_EQ(steps, (Steps{"a begins", "b begins"}));
  Frames(2);
  EXPECT_EQ(steps, (Steps{"a begins", "b begins", "a 1", "b 1", "a 2", "b 2"}));
}

// The completion is passed by value, but its copies share one outcome, so completing the test's
// own wakes this one.
Task<int> Answer(Completion<int> question, int add) { co_return co_await question + add; }
Task<> Note(Steps* steps, Task<int> task) {
  int value = co_await task;
  steps->push_back(std::to_string(value));
}

TEST_F(TaskTest, CompletingResumesAllWaitersInOrderInsideTheCall) {
  Completion<int> question;
  Note(&steps, Answer(question, 1)).Forget();
  Note(&steps, Answer(question, 2)).Forget();
  // The first Answer resumes, ends with 11 and at once wakes its Note; only then comes the turn of
  // the second, with 12.
  EXPECT_TRUE(question.Complete(10));
  EXPECT_EQ(steps, (Steps{"11", "12"}));
  EXPECT_FALSE(question.Complete(20));
  Note(&steps, Answer(question, 3)).Forget();  // awaiting finished work does not lose a frame
  EXPECT_EQ(steps.back(), "13");
}

// With 0 frames it throws inside the call, yet the caller gets a task that holds the failure, not
// an exception.
Task<> Fail(int frames) {
  if (frames > 0) co_await Frames(frames);
  throw std::runtime_error("no luck");
}
Task<> Catch(Steps* steps, Task<> task) {
  try {
    co_await task;
  } catch (const std::exception& e) {
    steps->push_back(e.what());
  }
}

// The first two outcomes go away unseen and are logged by their destructor. The third is taken by
// Catch, which marks it as seen.
TEST_F(TaskTest, AFailureIsLoggedOnceAndOnlyWhenNobodyAwaitsIt) {
  Fail(0).Forget();
  Fail(1).Forget();
  Catch(&steps, Fail(1)).Forget();
  Frames(1);
  EXPECT_EQ(steps, (Steps{"A task failed: no luck", "A task failed: no luck", "no luck"}));
}

Task<> Sleep(float seconds, bool scaled, CancelToken token) {
  if (scaled) {
    co_await Delay(seconds, token);
  } else {
    co_await DelayUnscaled(seconds, token);
  }
}

TEST_F(TaskTest, CancellingEndsTheWaitAtItsNextTurnAndTheNextTokenIsFresh) {
  CancelSource source;
  Task<> first = Sleep(100, true, source.Token());
  // Cancelling does not resume the sleeper here; it learns of it in the next frame. The token
  // taken afterwards is not cancelled.
  source.Cancel();
  Task<> second = Sleep(0.05f, true, source.Token());
  EXPECT_FALSE(first.IsDone());
  Frames(1);
  EXPECT_TRUE(first.HasFailed());
  EXPECT_TRUE(second.IsDone() && !second.HasFailed());
  EXPECT_THROW(first.Result(), Cancelled);
  // A cancellation that nobody awaits leaves no line in the log, so the steps stay empty.
  Sleep(1, true, source.Token()).Forget();
  source.Cancel();
  Frames(1);
  EXPECT_EQ(steps, Steps{});
}

TEST_F(TaskTest, DelaysFollowTheirClock) {
  // With a time scale of 0 the scaled delay stands still while the unscaled one runs.
  The<Clock>().SetTimeScale(0);
  Task<> scaled = Sleep(0.1f, true, {}), real = Sleep(0.1f, false, {}), none = Sleep(0, true, {});
  EXPECT_FALSE(none.IsDone());  // a delay of 0 still yields one frame
  Frames(1);
  EXPECT_TRUE(none.IsDone());
  EXPECT_TRUE(real.IsDone());
  EXPECT_FALSE(scaled.IsDone());
  The<Clock>().SetTimeScale(2);
  // 0.05 seconds at scale 2 are the 0.1 scaled seconds that were still to wait.
  Frames(1, 0.05f);
  EXPECT_TRUE(scaled.IsDone());
}

TEST_F(TaskTest, AConditionIsNeverAskedInTheFrameInWhichTheWaitBegan) {
  int asked = 0;
  bag += The<Loop>().On(Phase::Frame, [&, begun = false]() mutable {
    // The handler runs in each frame, but the wait is to begin just once.
    if (std::exchange(begun, true)) return;
    // The coroutine gets its pointer as an argument: captures live in the lambda object, which is
    // gone after this statement while the coroutine still waits.
    [](int* asked) -> Task<> { co_await Until([asked] { return ++*asked == 2; }); }(&asked).Forget();
  });
  Frames(1);
  EXPECT_EQ(asked, 0);
  // The condition holds when asked the second time; the frames left over show that it is not asked
  // again.
  Frames(5);
  EXPECT_EQ(asked, 2);
}

TEST_F(TaskTest, AllEndsWithTheFirstFailure) {
  Task<> all = All({Say(&steps, "a", 1), Fail(2), Say(&steps, "b", 5)});
  Frames(1);
  EXPECT_FALSE(all.IsDone());
  // The second frame brings the failure while "b" still has three waits to go.
  Frames(1);
  EXPECT_TRUE(all.HasFailed());
  EXPECT_THROW(all.Result(), std::runtime_error);
  EXPECT_EQ(steps, (Steps{"a begins", "b begins", "a 1", "b 1", "b 2"}));

  steps.clear();
  // "b" from the first group was not stopped by the failure there, so its steps 3 and 4 turn up
  // among those of this group.
  all = All({Fail(1), Fail(2)});
  Frames(2);
  EXPECT_THROW(all.Result(), std::runtime_error);
  // The later failure, of which nobody else would hear.
  EXPECT_EQ(steps, (Steps{"b 3", "A task failed: no luck", "b 4"}));
}

TEST_F(TaskTest, WorkersReturnToTheMainThread) {
  auto main = std::this_thread::get_id();
  auto job = [](std::thread::id main, Steps* steps) -> Task<> {
    bool elsewhere = co_await OnWorker([main] { return std::this_thread::get_id() != main; });
    steps->push_back(elsewhere && std::this_thread::get_id() == main ? "good" : "bad");
  };
  job(main, &steps).Forget();
  The<Workers>().Finish();
  Frames(1);
  EXPECT_EQ(steps, Steps{"good"});
  std::atomic<int> sum = 0;
  The<Workers>().ForEach(1000, [&](size_t i) { sum += int(i); });
  // The sum of 0 to 999 is 999 * 1000 / 2, so each index was handed out once.
  EXPECT_EQ(sum, 499500);
  // What one call throws on index 5 reaches whoever called ForEach.
  EXPECT_THROW(The<Workers>().ForEach(9,
                                      [](size_t i) {
                                        if (i == 5) throw std::runtime_error("x");
                                      }),
               std::runtime_error);
}

// Its destructor shows that the locals of a dropped coroutine are still destroyed.
struct Mark {
  Steps* steps;
  ~Mark() { steps->push_back("dropped"); }
};
Task<> Hold(Steps* steps) {
  Mark mark{steps};
  co_await Delay(100);
  steps->push_back("never");
}

// Two coroutines are suspended, one awaiting the other, when the context ends. The single
// "dropped" shows that Hold's frame was destroyed and that neither went on. `steps` stands outside
// the block because it is written to while the context ends.
TEST(Context, DropsWhatStillWaitsWithoutResumingIt) {
  Steps steps;
  {
    Context context;
    auto outer = [](Steps* steps) -> Task<> {
      co_await Hold(steps);
      steps->push_back("never");
    };
    outer(&steps).Forget();
    The<Loop>().Step(0.1f);
  }
  EXPECT_EQ(steps, Steps{"dropped"});
}

// The jobs hold a reference to `written`, so it must outlive the context, whose end has to wait
// for all 100.
TEST(Context, LetsWorkersFinishBeforeTheServicesGo) {
  std::atomic<int> written = 0;
  {
    Context context;
    for (int i = 0; i < 100; ++i) {
      The<Workers>().Post([&] {
        std::this_thread::sleep_for(std::chrono::microseconds(100));
        ++written;
      });
    }
  }
  EXPECT_EQ(written, 100);
}

}  // namespace
}  // namespace engine
