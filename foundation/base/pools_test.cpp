/*
 * Checks both pools: PoolManager with real scene objects, ObjectPool with bare Referables and
 * callbacks that write down their calls. The fixture's Context is built before the constructor's
 * body, which already needs it for The and CreateObject. Each PoolManager is local to its test and
 * so ends before that Context.
 */
#include "foundation/base/pools.h"

#include <gtest/gtest.h>

#include "foundation/base/object_pool.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"

using namespace engine;

namespace Tovaru {
namespace {

class PoolsTest : public testing::Test {
 protected:
  PoolsTest() {
    The<Log>().SilenceConsole();
    prototype = &CreateObject("Spark");
    container = &CreateObject("Battle");
    // Away from the origin, so that the first test can tell a world position from one relative to
    // the parent.
    container->SetPosition({10, 0});
  }
  Context context;
  Object* prototype;
  Object* container;
};

TEST_F(PoolsTest, InstancesAreUsedAgain) {
  CustomPool::PoolManager pools;
  Object& first = pools.SpawnObject(*prototype, {1, 2}, {0, 0, 90}, container, true);
  EXPECT_EQ(first.Position().Flat(), Vec2(1, 2));
  EXPECT_EQ(first.Parent(), container);
  Object& second = pools.SpawnObject(*prototype, false);
  EXPECT_FALSE(second.IsSwitchedOn());
  EXPECT_EQ(pools.GetCountSize(*prototype), 2u);

  first.SetScale(3);
  EXPECT_TRUE(pools.ReleaseObject(&first));
  EXPECT_FALSE(first.IsActive());
  EXPECT_EQ(first.Parent(), pools.Root());
  // The first release erased the inUse entry, so the second finds none.
  EXPECT_FALSE(pools.ReleaseObject(&first));
  // The search moves from slot 0 to slot 1, which second still holds, and comes round to first.
  EXPECT_EQ(&pools.SpawnObject(*prototype, true), &first);
  EXPECT_EQ(first.Scale().x, 1);
  pools.WarmPool(*prototype, 3);
  EXPECT_EQ(pools.GetAllCountSize(), 3u);
  EXPECT_FALSE(pools.Root()->Children().back()->IsActive());

  // second is in use and stands for its prototype, so first goes as well.
  pools.ClearObjects(&second);
  EXPECT_TRUE(first.HasEnded());
  EXPECT_EQ(pools.GetAllCountSize(), 0u);
}

TEST_F(PoolsTest, InstancesTakeTurnsWhateverTheOrderOfTheirRelease) {
  CustomPool::PoolManager pools;
  pools.WarmPool(*prototype, 3);
  std::vector<Object*> made;
  for (const auto& child : pools.Root()->Children()) made.push_back(child.get());
  auto spawn = [&] { return &pools.SpawnObject(*prototype, true); };
  // The search steps on from slot 0 before it looks, hence 1, 2, 0. Braces evaluate the calls from
  // left to right.
  EXPECT_EQ((std::vector{spawn(), spawn(), spawn()}), (std::vector{made[1], made[2], made[0]}));
  // The search ended at slot 0, so the next turn starts at 1 again, whatever order is used here.
  for (size_t i : {0, 2, 1}) pools.ReleaseObject(made[i]);
  EXPECT_EQ((std::vector{spawn(), spawn(), spawn()}), (std::vector{made[1], made[2], made[0]}));
}

TEST_F(PoolsTest, WhatWasDestroyedElsewhereIsNeitherTakenNorGivenOut) {
  CustomPool::PoolManager pools;
  Ref<Object> used = &pools.SpawnObject(*prototype, true), free = &pools.SpawnObject(*prototype, true);
  pools.ReleaseObject(free);
  used->Destroy();
  free->Destroy();
  // The slot of used stays marked, so the spawn below gets the other slot and has to fill it with
  // a new copy.
  EXPECT_FALSE(pools.ReleaseObject(used));
  The<Loop>().Step(0.02f);
  EXPECT_FALSE(pools.SpawnObject(*prototype, true).HasEnded());
}

TEST(ObjectPool, GivesTheLastOneBackFirstAndRefusesItTwice) {
  std::vector<std::unique_ptr<engine::Referable>> all;
  std::string calls;
  ObjectPool<engine::Referable> pool(
      {.create = [&] { return all.emplace_back(std::make_unique<engine::Referable>()).get(); },
       .onGet = [&](auto&) { calls += 'g'; },
       .onRelease = [&](auto&) { calls += 'r'; },
       .onDestroy = [&](auto&) { calls += 'd'; }},
      2);
  engine::Referable &a = pool.Get(), &b = pool.Get(), &c = pool.Get();
  pool.Release(a);
  // Throws before onRelease is called, so no further "r" is written down.
  EXPECT_THROW(pool.Release(a), std::logic_error);
  pool.Release(b);
  pool.Release(c);
  EXPECT_EQ(calls, "gggrrrd") << "the third is one too many";
  EXPECT_EQ(&pool.Get(), &b);

  // Ends a, the only one still idle. The next Get drops it, lowering the count from 2 to 1, and
  // creates a fourth, which brings it back to 2.
  all[0] = nullptr;
  pool.Get();
  EXPECT_EQ(all.size(), 4u) << "one that has ended is passed over";
  EXPECT_EQ(pool.CountAll(), 2u);
}

}  // namespace
}  // namespace Tovaru
