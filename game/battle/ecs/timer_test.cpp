/*
 * Creates timers, lets frames pass and compares what is left, under different speeds, pauses and
 * offline time. Add hands out references to the components, so the tests read the same timers that
 * the systems change.
 */
#include "game/battle/ecs/timer.h"

#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class TimerTest : public BattleTest {
 protected:
  Timer& Add(EntityType type, float seconds, bool isScalable = true, bool isListenerPaused = false) {
    auto& timer = CreateEntity(world, type).Get<Timer>();
    timer.Init(seconds, seconds, isScalable, isListenerPaused);
    return timer;
  }
};

TEST_F(TimerTest, CountsWithTheBattleOrInRealTime) {
  time.scale = 2;
  Timer& scalable = Add(EntityType::Battle, 1);
  Timer& real = Add(EntityType::Battle, 1, false);
  Timer& slow = Add(EntityType::Battle, 1);
  slow.timescale = 0.5f;
  Timer& paused = Add(EntityType::Battle, 1);
  paused.isPause = true;
  Tick(0.25f);
  // At scale 2 a frame of 0.25 takes 0.5 from the scalable timer, so it needs two. The slow one
  // loses 0.25 a frame, the same as the one in real time.
  EXPECT_FALSE(scalable.IsCompleted());
  Tick(0.25f);
  EXPECT_TRUE(scalable.IsCompleted());
  EXPECT_FLOAT_EQ(real.Percent(), 0.5f);
  EXPECT_FLOAT_EQ(slow.Percent(), 0.5f);
  Tick(0.25f, 2);
  EXPECT_TRUE(real.IsCompleted());
  EXPECT_EQ(paused.timeLeft, 1);

  time.scale = 0;
  // Both count real time, which a scale of 0 does not stop; the last flag alone makes the
  // difference.
  Timer& stopped = Add(EntityType::Battle, 1, false, true);
  Timer& running = Add(EntityType::Battle, 1, false, false);
  Tick(0.25f);
  EXPECT_EQ(stopped.timeLeft, 1) << "stands still while the battle is paused";
  EXPECT_EQ(running.timeLeft, 0.75f);
}

TEST_F(TimerTest, BattleTimersStandStillWithoutABattle) {
  Timer& battle = Add(EntityType::Battle, 1);
  Timer& lasting = Add(EntityType::Const, 1);
  systems->SetBattleSystemsState(false);
  Tick(0.25f);
  EXPECT_EQ(battle.timeLeft, 1);
  EXPECT_EQ(lasting.timeLeft, 0.75f);
}

TEST_F(TimerTest, KeepsATotalThatCanBeDividedBy) {
  Timer timer;
  timer.Init(0, 0, true, false);
  EXPECT_TRUE(timer.IsCompleted());
  EXPECT_EQ(timer.Percent(), 0);
  // More may be left than the total: 8 of 5 is 1.6.
  timer.Init(5, 8, true, false);
  EXPECT_FLOAT_EQ(timer.Percent(), 1.6f);
}

TEST_F(TimerTest, OfflineTimeReachesThoseWhoWatchForIt) {
  Timer& brief = Add(EntityType::Const, 30);
  Timer& observed = Add(EntityType::Const, 500);
  Timer& other = Add(EntityType::Const, 500);
  for (Entity entity : Filter<Timer>(world)) {
    // The entity behind a timer is found by the address of its component.
    if (&entity.Get<Timer>() != &other) entity.Add<OfflineTickObserver>();
  }
  Entity tick = AddEntity().Replace(OfflineTick{100});
  // A frame of no length, so that only the offline 100 seconds count: 30 ends at 0, not at -70,
  // and 500 becomes 400.
  Tick(0);
  EXPECT_EQ(brief.timeLeft, 0);
  EXPECT_EQ(observed.timeLeft, 400);
  EXPECT_EQ(other.timeLeft, 500);
  EXPECT_FALSE(tick.IsAlive());
}

}  // namespace
}  // namespace Tovaru::Game
