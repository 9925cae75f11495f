/*
 * Checks sharing, batching, limits and expiry with a pool whose loads the test ends itself, then
 * the effects pool with real scene objects. CoinPool records each Create() as an open completion
 * and counts the instances that are let go. Since its loads end only on Finish() or Fail(), the
 * length of `loads` shows exactly when the pool asks for more.
 */
#include "foundation/assets/asset_pools.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/render/particles.h"

using namespace engine;

namespace Tovaru {
namespace {

using Coin = std::shared_ptr<int>;

// Its loads end when the test says so.
struct CoinPool final : AssetReferencePool<Coin> {
  explicit CoinPool(bool useFlyweight, int32_t most = 100) : AssetReferencePool("coin", useFlyweight, most) {}
  Task<Coin> Create() override { return loads.emplace_back().Wait(); }
  // Counts both what Clear() lets go and what arrives after Dispose().
  void OnClear(const Coin&) override { ++released; }
  void Finish() {
    // Goes over a copy, because completing a load can resume a preload, which then appends to
    // `loads`.
    for (auto load : std::vector(loads)) load.Complete(std::make_shared<int>());
  }
  std::vector<Completion<Coin>> loads;
  int released = 0;
};

struct AssetPoolsTest : testing::Test {
  AssetPoolsTest() { The<Log>().SilenceConsole(); }
  Context context;
};

TEST_F(AssetPoolsTest, RentsThatOverlapShareTheLoadOfAFlyweight) {
  const auto pool = std::make_shared<CoinPool>(true);
  // The factory returns this one pool whatever is asked for, so the rent of a Ref<Object> below
  // fails at the cast and yields none.
  PoolContainer pools([&](const std::string&) { return pool; });
  auto failing = pools.RentAsync<Coin>("coin");
  pool->loads[0].Fail(std::make_exception_ptr(std::runtime_error("no coin")));
  EXPECT_THROW(failing.Result(), std::runtime_error);

  auto first = pools.RentAsync<Coin>("coin"), second = pools.RentAsync<Coin>("coin");
  pool->Finish();
  pools.Return("coin", first.Result());
  // The failed load and one shared by both rents; a failure must not be remembered as the shared
  // load.
  EXPECT_EQ(pool->loads.size(), 2u);
  EXPECT_EQ(first.Result(), second.Result());
  EXPECT_EQ(pools.RentAsync<Coin>("coin").Result(), first.Result());
  EXPECT_FALSE(pools.RentAsync<Ref<Object>>("coin").Result()) << "no pool of such things can be had";
  pools.Clear();
  EXPECT_EQ(pool->released, 1);
  EXPECT_THROW(pool->RentAsync().Result(), std::logic_error);
}

TEST_F(AssetPoolsTest, AQueueIsFilledInBatchesAndGivesTheOldestFirst) {
  const auto pool = std::make_shared<CoinPool>(false, 5);
  auto preload = pool->PreloadAsync(5, 2);
  // With 5 wanted and at most 2 at a time, the batches are 2, 2 and 1. Each starts only when the
  // one before has been returned to the queue.
  for (size_t made : {2u, 4u, 5u}) {
    EXPECT_EQ(pool->loads.size(), made);
    pool->Finish();
  }
  EXPECT_TRUE(preload.IsDone());
  EXPECT_THROW(pool->Return(std::make_shared<int>()), std::logic_error) << "it is full";
  // The queue's front is the coin of load 0.
  EXPECT_EQ(pool->RentAsync().Result(), pool->loads[0].Wait().Result());
  pool->Clear(false);
  EXPECT_EQ(pool->released, 5) << "the rented one too";

  preload = pool->PreloadAsync(2, 0);
  // The threshold of 0 is clamped to 1, so one load joins the five from before.
  EXPECT_EQ(pool->loads.size(), 6u) << "one at a time, at least";
  pool->Dispose();
  pool->Finish();
  // Dispose() finds no instances to release, so the count goes from 5 to 6 only when the late coin
  // arrives.
  EXPECT_EQ(pool->released, 6) << "what arrives too late is not kept";
}

TEST_F(AssetPoolsTest, APoolExpiresUnlessItIsRentedFrom) {
  auto frames = [](int count) {
    while (count-- > 0) The<Loop>().Step(0.25f);
  };
  ExpiringPoolContainer pools(std::vector<std::shared_ptr<IPool>>{std::make_shared<CoinPool>(true)});
  pools.MarkPoolsExpired(5, 5);
  // 19 steps of 0.25 make 4.75 seconds, just short of 5. The rent then removes the timer, so ten
  // more steps do no harm, although its load never ends.
  frames(19);
  pools.RentAsync<Coin>("coin").Forget();
  frames(10);
  pools.MarkPoolsExpired(5, 5);
  frames(19);
  EXPECT_TRUE(pools.HasPool("coin"));
  // The twentieth step since the second marking brings the time to exactly 5 seconds, which counts
  // as expired.
  frames(1);
  EXPECT_FALSE(pools.HasPool("coin"));
}

TEST_F(AssetPoolsTest, EffectsPlayWhileTheyAreRented) {
  DeclareWorldComponents();
  The<Assets<Template>>().SetSource(
      {.load =
           [](const std::string& address) {
             // The effect is not playing in the template, so it is the rent that must start it.
             const auto tree = R"({ "effect": { "effect": "hit", "playing": false } })";
             return std::make_shared<Template>(Template{address, Json::Parse(tree)});
           },
       .onMainThread = true});
  Object& root = CreateObject("Idle");
  const auto pool = std::make_shared<ParticleEffectsPool>("spark", &root, false, 2);
  auto rent = pool->RentAsync();
  The<Loop>().Step(0.01f);
  const Ref<Object> spark = rent.Result();
  EXPECT_TRUE(spark->Get<ParticleEmitter>().IsAlive());
  // The template brings no item of its own, so this one is the DefaultPoolItem that Create()
  // added.
  EXPECT_EQ(spark->Get<IPoolItem>().AssetGuid(), "spark");
  pool->Return(spark);
  EXPECT_FALSE(spark->IsActive() || spark->Get<ParticleEmitter>().IsAlive());
  EXPECT_EQ(spark->Parent(), &root);
  pool->Dispose();
  // Disposing destroys the object itself, which empties the Ref held here.
  EXPECT_FALSE(spark);
}

}  // namespace
}  // namespace Tovaru
