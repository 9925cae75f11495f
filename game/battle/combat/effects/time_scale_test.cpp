/*
 * Checks that the effect takes a unit out of the battle's speed and brings it back, that
 * animations keep moving at the lowest speeds, and that the global action reaches the time
 * manager. Clocks stands in for a real ITimeScale and lists the entities that are switched at the
 * moment. Hasten puts the effect on the unit through a container of 2 seconds.
 */
#include "game/battle/combat/effects/time_scale.h"

#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

// Knows who goes by real time.
struct Clocks final : ITimeScale {
  void ApplyTimeScaleOffset(Entity entity, float, float) const override { unscaled.push_back(entity); }
  void ResetTimeScale(Entity entity, float, float) const override { std::erase(unscaled, entity); }
  mutable std::vector<Entity> unscaled;
};

class TimeScaleTest : public BattleTest {
 protected:
  // The tick at the end is part of the setup: the tests expect the offset to be in force when this
  // returns.
  void Hasten(int percent) {
    skill.Replace(SelectedTargets{{unit}});
    Create<ActionTask>(R"({ "type": "CreateEffectsContainer", "duration": 2, "isScalable": false, "effects":
                            [{ "type": "SetTimeScaleOffset", "percentOffset": )" +
                       std::to_string(percent) + " }] }")
        ->Execute(unit, skill, world);
    Tick(0.25f);
  }
  Entity unit = AddUnit(
      R"({ "components": [{ "type": "Health", "value": 1 }, { "type": "TimeScaleMethodModificator" }] })", {},
      kPlayer);
  Entity skill = AddEntity();
  Clocks clocks;
};

TEST_F(TimeScaleTest, AUnitLeavesTheBattlesSpeedAndComesBack) {
  Entity arrow = AddEntity();
  unit.Get<RelatedEntities>().Add(skill);
  skill.Get<RelatedEntities>().Add(arrow);
  // Closes a circle from unit to skill to arrow and back, so the search must both end and find the
  // arrow just once.
  arrow.Get<RelatedEntities>().Add(unit);
  BindTimeScale(arrow, clocks, world);
  time.scale = 2;
  Hasten(100);
  EXPECT_THAT(clocks.unscaled, testing::ElementsAre(arrow)) << "wherever it belongs to the unit";
  // A ratio of 2 and an offset of 1 make a speed of 4, and 0.5 / 4 is 0.125.
  EXPECT_FLOAT_EQ(GetAnimationStep(unit, 0.5f), 0.125f) << "half of real time";
  time.scale = 3;
  Tick(0.25f);
  time.scaleChanged.Raise(0.25f);
  // The raised event has renewed the ratio to 3: 0.75 / (3 * 2) is 0.125 again.
  EXPECT_FLOAT_EQ(GetAnimationStep(unit, 0.75f), 0.125f);
  // Eight ticks of 0.25 outlast the container's 2 seconds.
  Tick(0.25f, 8);
  EXPECT_TRUE(clocks.unscaled.empty());
  EXPECT_EQ(GetAnimationStep(unit, 0.75f), 0.75f);
  time.scaleChanged.Raise(0.25f);
  EXPECT_TRUE(clocks.unscaled.empty()) << "it does not listen any more";
}

TEST_F(TimeScaleTest, AnimationsNeverStandStill) {
  Tick(0.25f);
  Hasten(-100);
  // An offset of -1 brings the speed to exactly 0, the case that would otherwise divide by zero.
  EXPECT_EQ(GetAnimationStep(unit, 0.25f), 0.000001f);
}

TEST_F(TimeScaleTest, AnActionChangesTheWholeBattlesSpeed) {
  EXPECT_TRUE(Create<ActionTask>(R"({ "type": "SetGlobalTimeScaleOffset", "offset": 0.5 })")
                  ->Execute(unit, skill, world));
  EXPECT_EQ(time.offset, 0.5f);
  EXPECT_TRUE(time.isOffsetScaled);
}

}  // namespace
}  // namespace Tovaru::Game
