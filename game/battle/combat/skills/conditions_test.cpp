#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/testing/player.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class ConditionsTest : public BattleTest {
 protected:
  bool Check(ConditionTask& condition) { return condition.Check(unit, skill, world); }
  Entity unit = AddEntity();
  Entity skill = AddEntity();
};

TEST_F(ConditionsTest, ATimerHoldsWhenItsTimeIsOverAndBeginsAnewInTheFrameAfterAReset) {
  auto timer = Create<ConditionTask>(R"({ "type": "TimerCheck", "time": 1.5 })");
  EXPECT_FALSE(Check(*timer));
  // The first check started the timer at 1.5. Five ticks leave 0.25, and the sixth ends it; steps
  // of 0.25 are exact in binary, so no rounding blurs the limit.
  Tick(0.25f, 5);
  EXPECT_FALSE(Check(*timer));
  Tick(0.25f);
  EXPECT_TRUE(Check(*timer));
  timer->Reset(unit, skill, world);
  // The old timer is only marked and still answers. The next tick removes it, and the check after
  // that starts a new one.
  EXPECT_TRUE(Check(*timer));
  Tick(0.25f);
  EXPECT_FALSE(Check(*timer));
}

TEST_F(ConditionsTest, FramesAreCountedFromTheReset) {
  auto frames = Create<ConditionTask>(R"({ "type": "FrameCheck", "frameCount": 2 })");
  for (int round = 0; round < 2; ++round) {
    // Without the reset, the second round would begin with the counter at 3 and pass at once.
    frames->Reset(unit, skill, world);
    EXPECT_FALSE(Check(*frames));
    EXPECT_FALSE(Check(*frames));
    EXPECT_TRUE(Check(*frames));
  }
}

struct TestClan final : IClans {
  std::optional<int32_t> UserCount() const override { return users; }
  std::optional<int32_t> users;
};

TEST_F(ConditionsTest, ABiggerClanHasToHitMoreOften) {
  TestClan clan;
  Offer<IClans>(clan);
  struct Case {
    std::optional<int32_t> users;
    int hits;
  };
  for (const Case& each : {Case{25, 2}, Case{9, 0}, Case{std::nullopt, 1}}) {
    clan.users = each.users;
    auto condition = Create<ConditionTask>(R"({ "type": "DamageCountByClanUsers" })");
    unit.Remove<HealthChanged>();
    for (int hit = 0; hit < each.hits; ++hit) {
      EXPECT_FALSE(Check(*condition)) << each.users.value_or(-1) << " members, hit " << hit;
      HealthChanged changed;
      // If the heal counted too, 25 members would be satisfied after the first record instead of
      // the second.
      changed.Add({}, 3, 1, 4);  // a heal is none
      changed.Add({}, -1, 4, 3);
      unit.Replace(changed);
    }
    EXPECT_TRUE(Check(*condition)) << each.users.value_or(-1) << " members";
  }
}

TEST_F(ConditionsTest, AChanceComesFromTheUpgradeOfItsProperty) {
  FakeBattlePlayer player;
  player.properties->all["luck"] = std::make_shared<TestProperty>(1);
  const std::string luck = R"({ "type": "Chance", "propertyKey": "luck" })";
  // Each check needs a new condition, as the chance is read at creation. A chance of 1 passes
  // whatever is drawn.
  EXPECT_FALSE(Check(*Create<ConditionTask>(luck))) << "not open yet";
  player.open = {"luck"};
  EXPECT_TRUE(Check(*Create<ConditionTask>(luck)));
}

TEST_F(ConditionsTest, AnUpgradeGivesAChanceToTheSkillsThatHaveIt) {
  const auto* data = Define<ConditionBlueprintData>(R"({ "components": [{ "type": "Chance" }] })");
  auto tasks = ConditionBlueprint(data, {}).CreateTasksContainer();
  skill.Get<Skill>().executionConditionTasks = tasks;
  EXPECT_FALSE(Check(tasks->Item(0)));
  // Applied to the task in the blueprint data, but the change must show in the skill's own task,
  // which the next line asks.
  data->components[0]->Apply(skill, 1);
  EXPECT_TRUE(Check(tasks->Item(0)));
}

}  // namespace
}  // namespace Tovaru::Game
