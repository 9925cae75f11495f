/*
 * Checks how stats combine their effects, first on bare stats and then on a unit built from JSON,
 * where upgrades go through the components.
 */
#include "game/battle/combat/stats/stats.h"

#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

TEST(StatsTest, EffectsAddUpAndAreTakenBack) {
  MovementSpeed speed(4);
  speed.ApplyEffect(PercentData(50));
  EXPECT_EQ(speed.value, 6);
  // The slots add up to 4 + 2 - 10 = -4, and only the value is held at 0. Taking the -10 back
  // therefore gives 6, not 10.
  speed.ApplyEffect(AbsoluteData(-10));
  EXPECT_EQ(speed.value, 0);
  speed.RemoveEffect(AbsoluteData(-10));
  EXPECT_EQ(speed.value, 6);
  speed.ApplyEffect(std::string("unknown"));
  EXPECT_EQ(speed.value, 6);
}

TEST(StatsTest, ExactValuesDoNotStack) {
  Power power(3);
  power.ApplyEffect(ExactData(5));
  power.ApplyEffect(ExactData(8));
  EXPECT_EQ(power.value, 8);
  // The value falls back to the origin 3, not to the 5 that was set before.
  power.RemoveEffect(ExactData(8));
  EXPECT_EQ(power.value, 3);
}

TEST(StatsTest, EachStatCombinesInItsWay) {
  CriticalMultiplier multiplier;
  EXPECT_EQ(multiplier.value, 1);
  multiplier.ApplyEffect(AbsoluteData(-5));
  EXPECT_EQ(multiplier.value, 1);

  Range range(5);
  range.ApplyEffect(ExactData(0));
  EXPECT_EQ(range.value, 5) << "0 is no range of its own";
  range.ApplyEffect(AbsoluteData(2));
  range.ApplyEffect(PercentData(50));
  // 5 + 2 + half of 5: the percentage counts on the range without the added 2.
  EXPECT_EQ(range.value, 9.5f);

  Armor armor(1.5f);
  EXPECT_EQ(armor.value, 1);

  Power broken(1);
  // fmax returns its other argument when one is no number, so the floor wins.
  broken.ApplyEffect(ExactData(std::nanf("")));
  EXPECT_EQ(broken.value, 0);
}

TEST(StatsTest, HealthKeepsItsShareOfAChangedTotal) {
  Health health(100, 0.5f);
  health.ApplyEffect(AbsoluteData(100));
  EXPECT_EQ(health.totalValue, 200);
  EXPECT_EQ(health.currentValue, 100);
  health.AddValue(150);
  EXPECT_EQ(health.currentValue, 200);
  health.AddValue(-300);
  EXPECT_EQ(health.currentValue, 0);

  Health none;
  none.ApplyEffect(AbsoluteData(40));
  EXPECT_EQ(none.currentValue, 40);
}

using StatComponentsTest = BattleTest;

TEST_F(StatComponentsTest, UpgradesReachWhatIsThere) {
  // The ratio comes before the speed here, and the speed must still end up at 4.
  const auto* data = Define<Blueprints::UnitBlueprintData>(R"({ "components": [
    { "type": "CriticalChance", "value": 0.1 }, { "type": "Armor", "value": 0.3 },
    { "type": "MovementSpeedMod", "ratio": 2 }, { "type": "MovementSpeed", "value": 4 }] })");
  Entity unit = AddUnit(*data, {}, kPlayer);
  auto& chance = unit.Get<CriticalChance>();
  chance.ApplyEffect(AbsoluteData(10));
  EXPECT_FLOAT_EQ(chance.value, 0.2f);
  chance.RemoveEffect(AbsoluteData(10));
  chance.ApplyEffect(PercentData(50));
  EXPECT_FLOAT_EQ(chance.value, 0.1f) << "its origin is 0";

  EXPECT_TRUE(data->components[1]->Apply(unit, 0.5f));
  EXPECT_EQ(unit.Get<Armor>().value, 0.5f);
  EXPECT_TRUE(data->components[1]->Remove(unit, 0.5f));
  // The written 0.3 was itself an exact effect, which 0.5 replaced, so removal leads to the origin
  // 0.
  EXPECT_EQ(unit.Get<Armor>().value, 0);
  data->components[2]->Apply(unit, 1.5f);
  EXPECT_EQ(unit.Get<MovementSpeed>().value, 7) << "by the ratio";
  data->components[2]->Remove(unit, 1.5f);
  EXPECT_EQ(unit.Get<MovementSpeed>().value, 4);

  Entity other = AddEntity();
  data->components[1]->Apply(other, 1);
  EXPECT_FALSE(other.Has<Armor>()) << "nothing is added";
}

}  // namespace
}  // namespace Tovaru::Game
