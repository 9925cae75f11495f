/*
 * Checks single activation triggers against one unit and one skill and compares the answers with
 * Success, Skip or Reset. A trigger is built from JSON by its type name and checked; then the
 * entities, the player, the battle or the reward configuration change, and often the same object
 * is checked again. Many triggers remember earlier checks, so the order of the steps within a test
 * is part of what it proves. Where such memory would disturb, a new trigger is made for the check.
 */
#include "game/battle/combat/skills/triggers.h"

#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/player.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;

constexpr auto Success = TriggerTaskResult::Success;
constexpr auto Skip = TriggerTaskResult::Skip;
constexpr auto Reset = TriggerTaskResult::Reset;

// Googletest builds the fixture anew for each test, so changes to the player, the configuration or
// the entities don't leak. Tests alter config after it was offered and expect the triggers to
// notice, so Offer has to hand out this very object.
class TriggersTest : public BattleTest {
 protected:
  TriggersTest() {
    config.dogMops.emplace();
    Offer(config);
  }
  TriggerTaskResult Check(TriggerTask& trigger) { return trigger.Check(unit, skill, world); }
  // The trigger lives for this one check, so nothing remembered from an earlier one can sway the
  // result.
  TriggerTaskResult CheckNew(std::string_view json) { return Check(*Create<TriggerTask>(json)); }

  FakeBattlePlayer player;
  BattleRewardConfig config;
  Entity unit = AddEntity();
  Entity skill = AddEntity();
};

TEST_F(TriggersTest, AChanceFollowsThePercentOfTheSkill) {
  auto chance = Create<TriggerTask>(R"({ "type": "ChanceHero" })");
  // The skill has no Percent yet, which must count as no chance at all; otherwise this line would
  // pass or fail by luck.
  EXPECT_EQ(Check(*chance), Reset) << "a failed roll begins the whole wait anew";
  // 250 is above the whole, whether read as a share or as per cent, so the roll cannot fail.
  skill.Replace(Percent(250));
  EXPECT_EQ(Check(*chance), Success);
}

TEST_F(TriggersTest, AnUpgradeReplacesTheChance) {
  const auto* data = Define<TriggerBlueprintData>(R"({ "components": [{ "type": "Chance", "value": 0 }] })");
  auto tasks = TriggerBlueprint(data, {}).CreateTasksContainer();
  // Apply and Remove get just the skill and a number, so the task they are to change must be
  // reachable from the skill.
  skill.Get<Skill>().activationTriggerTasks = tasks;
  EXPECT_EQ(Check(tasks->Item(0)), Skip);
  data->components[0]->Apply(skill, 1);
  EXPECT_EQ(Check(tasks->Item(0)), Success);
  data->components[0]->Remove(skill, 1);
  EXPECT_EQ(Check(tasks->Item(0)), Skip);
}

TEST_F(TriggersTest, SomePassOnlyForATime) {
  auto counter = Create<TriggerTask>(R"({ "type": "Counter", "value": 2 })");
  auto instant = Create<TriggerTask>(R"({ "type": "Instant" })");
  std::vector<TriggerTaskResult> counted, once;
  for (int i = 0; i < 4; ++i) {
    counted.push_back(Check(*counter));
    once.push_back(Check(*instant));
    // A reset between checks must not give spent passes back: with a value of 2 the counter passes
    // in rounds 0 and 1 and skips in rounds 2 and 3.
    counter->Reset(unit, skill, world);
    instant->Reset(unit, skill, world);
  }
  EXPECT_THAT(counted, ElementsAre(Success, Success, Skip, Skip));
  EXPECT_THAT(once, ElementsAre(Success, Skip, Skip, Skip));
}

TEST_F(TriggersTest, OneOfThemPassesOnceInEveryBattle) {
  auto trigger = Create<TriggerTask>(R"({ "type": "InstantEveryBattle" })");
  EXPECT_EQ(Check(*trigger), Success);
  EXPECT_EQ(Check(*trigger), Skip);
  // The trigger outlives the first battle. That it passes again further down shows that it
  // remembers the battle it passed in, not merely that it has passed.
  systems->RemoveAllEntities<BattleEntity>();
  Tick(0.25f);
  EXPECT_EQ(Check(*trigger), Skip) << "no battle is on";
  // One new entity is enough for a battle to be on again.
  AddEntity();
  EXPECT_EQ(Check(*trigger), Success);
}

TEST_F(TriggersTest, EveryWaveStartsOnce) {
  auto trigger = Create<TriggerTask>(R"({ "type": "StartWave" })");
  EXPECT_EQ(Check(*trigger), Skip);
  BattleProgress& info = player.StartBattle();
  EXPECT_EQ(Check(*trigger), Success);
  EXPECT_EQ(Check(*trigger), Skip);
  // A jump straight to 3 counts as one start: the waves in between are not made up for, as the
  // skip after it shows.
  info.currentWave = 3;
  EXPECT_EQ(Check(*trigger), Success);
  EXPECT_EQ(Check(*trigger), Skip);
}

TEST_F(TriggersTest, WavesAreListedInTheFileOrInTheConfiguration) {
  config.dogMops->waves = {2, 8};
  struct Case {
    std::string settings;
    std::vector<int32_t> waves;
  };
  // Without "isFromJson" a single value gives way to the configured waves, so 4 is ignored and 2
  // and 8 pass. An interval holds either way, includes both its ends, and is empty when it starts
  // after its end.
  const Case cases[] = {
      {R"("isFromJson": false, "value": 4)", {4}},
      {R"("isFromJson": false, "isInterval": true, "startInterval": 3, "endInterval": 5)", {3, 4, 5}},
      {R"("isFromJson": false, "isInterval": true, "startInterval": 5, "endInterval": 3)", {}},
      {R"("value": 4)", {2, 8}},
      {R"("isInterval": true, "startInterval": 3, "endInterval": 5)", {3, 4, 5}},
  };
  BattleProgress& info = player.StartBattle();
  for (const Case& each : cases) {
    auto trigger = Create<TriggerTask>(R"({ "type": "Wave", )" + each.settings + " }");
    std::vector<int32_t> passed;
    // The battle's own wave is the loop counter, because that is where the trigger reads it. One
    // trigger sees waves 0 to 9 in turn, so an earlier answer must not stick.
    for (info.currentWave = 0; info.currentWave < 10; ++info.currentWave) {
      if (Check(*trigger) == Success) passed.push_back(info.currentWave);
    }
    EXPECT_EQ(passed, each.waves) << each.settings;
  }
  config.dogMops.reset();
  EXPECT_EQ(CheckNew(R"({ "type": "Wave" })"), Skip);
}

TEST_F(TriggersTest, TheLocationOfTheFirstCheckDecides) {
  player.lastPassedLocation = 6;
  auto trigger = Create<TriggerTask>(R"({ "type": "Location", "isFromJson": false, "value": 7 })");
  EXPECT_EQ(Check(*trigger), Success) << "the next one of the story";
  // The first check found location 7, the one after 6, and its answer stays although the battle is
  // at location 1. A trigger made now sees 1 and skips.
  player.StartBattle().currentLocation = 1;
  EXPECT_EQ(Check(*trigger), Success);
  EXPECT_EQ(CheckNew(R"({ "type": "Location", "isFromJson": false, "value": 7 })"), Skip);
}

TEST_F(TriggersTest, DamageIsNoticedByThoseWhoDealItAndByThoseWhoTakeIt) {
  Entity enemy = AddEntity();
  Entity healer = AddEntity();
  // A chance of 1 takes luck out of the test.
  auto taken = Create<TriggerTask>(R"({ "type": "TakenDamage", "chance": 1 })");
  HealthChanged changed;
  // The numbers are the change, the health before and the health after. Going from 5 to 10 is a
  // heal, so it neither passes the trigger nor makes the healer a target.
  changed.Add(healer, 5, 5, 10);
  unit.Replace(changed);
  EXPECT_EQ(Check(*taken), Skip);
  changed.Add(enemy, -2, 10, 8);
  EXPECT_EQ(Check(*taken), Success);
  EXPECT_THAT(unit.Get<TakenDamageTargets>().entities, ElementsAre(enemy));

  auto dealt = Create<TriggerTask>(R"({ "type": "DealingDamage", "skillType": "Ultimate", "chance": 1 })");
  // The trigger finds the skill by its type among the unit's skills, so it must be listed there
  // before its health changes can be noticed.
  unit.Get<Skills>().Add(SkillType::Ultimate, skill);
  EXPECT_EQ(Check(*dealt), Skip);
  HealthChangeInvoker changes;
  changes.Add(enemy, -2);
  skill.Replace(changes);
  EXPECT_EQ(Check(*dealt), Success);
}

TEST_F(TriggersTest, OnlyBaseAndUltimateSkillsAreWatched) {
  const auto json = engine::Json::ParseContent(R"({ "type": "DealingDamage", "skillType": 2 })");
  engine::Reading strict(true), lenient;
  std::shared_ptr<const TriggerComponent> component;
  ReadInto(json, component, strict);
  EXPECT_EQ(strict.faults.size(), 1u) << "the file says so";
  // The lenient reading still yields a component, so the refusal has to come from the check
  // itself: it throws instead of quietly skipping for good.
  ReadInto(json, component, lenient);
  const std::shared_ptr<TriggerTask> trigger = component->Create({});
  EXPECT_THROW(Check(*trigger), std::logic_error);
}

TEST_F(TriggersTest, ABattleAsksWhetherItsUnitHasTheUpgrade) {
  const char* json = R"({ "type": "UnitProperty", "propertyKey": "luck" })";
  EXPECT_EQ(CheckNew(json), Skip);
  player.open = {"luck"};
  EXPECT_EQ(CheckNew(json), Success);

  const auto* data = Define<UnitBlueprintData>(R"({ "components": [] })");
  // The test keeps a share of the info, so an upgrade put into it after the setup reaches the
  // unit.
  auto info = std::make_shared<UnitInfo>(data, true);
  SetupUnit(unit.Replace(Position()), info, world);
  player.StartBattle().openMetaProperties = {"luck"};
  auto trigger = Create<TriggerTask>(json);
  // That the battle lists the property as open is not enough: the unit's info has no upgrade yet.
  EXPECT_EQ(Check(*trigger), Skip);
  struct Lucky final : IUpgradeInfo {
    bool Has(const UnitPropertyKey& key) const override { return key == "luck"; }
    void Apply(Entity) const override {}
  };
  info->upgrade = std::make_shared<Lucky>();
  EXPECT_EQ(Check(*trigger), Success);
  player.battle->openMetaProperties.reset();
  EXPECT_EQ(Check(*trigger), Success) << "once it has passed it always does";
}

TEST_F(TriggersTest, ADogComesWhileItHasLevelsToGiveOrTheCastleIsWeak) {
  player.StartBattle();
  auto& properties = player.battleProperties->all;
  properties["full"] = std::make_shared<TestProperty>(1.0f, 5, 5);
  properties["last"] = std::make_shared<TestProperty>(1.0f, 4, 5);
  properties["new"] = std::make_shared<TestProperty>(1.0f, 0, 5);
  using Lists = std::vector<std::vector<IntervalPropertyData>>;
  struct Case {
    Lists lists;
    TriggerTaskResult result;
  };
  // "last" stands at 4 of 5, so one level is left. Alone it skips, but it passes beside a full
  // property or when a second list has one too. A list with nothing to give, its properties full
  // or unknown, makes the whole check skip, even next to a list with a new one.
  const Case cases[] = {
      {{}, Skip},
      {{{{"new"}}}, Success},
      {{{{"last"}}}, Skip},  // is left to the player
      {{{{"last"}, {"full"}}}, Success},
      {{{{"last"}}, {{"last"}}}, Success},
      {{{{"new"}}, {{"full"}, {"unknown"}}}, Skip},
  };
  for (const Case& each : cases) {
    unit.Replace(MopsUpgradesData{each.lists});
    // The difference of the addresses is the index of the case, printed on failure. It works
    // because each is a reference into the array; a copy would give nonsense.
    EXPECT_EQ(CheckNew(R"({ "type": "CheckMopsUpgrades" })"), each.result) << &each - cases;
  }
  // The unit still carries the lists of the last case, which skip, so the pass below can come only
  // from health: 0.4 is under the threshold of 0.5, and a chance of 1 makes it certain.
  config.dogMops->castleHealthThreshold = 0.5f;
  config.dogMops->castleHealthAddChance = 1;
  unit.Replace(Health(100, 0.4f));
  EXPECT_EQ(CheckNew(R"({ "type": "CheckMopsUpgrades" })"), Success);
}

TEST_F(TriggersTest, AStateOfTheUnitOrTheWorldIsEnoughForOthers) {
  struct Case {
    const char* trigger;
    std::function<void()> change;  // after which it passes
  };
  const Case cases[] = {
      {R"({ "type": "HealthValue", "percent": 0.5 })", [&] { unit.Replace(Health(10, 0.4f)); }},
      {R"({ "type": "CheckHealthCastle", "percent": 0.5 })",
       [&] { AddEntity().Add<MainCastleTag>().Replace(Health(10, 0.4f)); }},
      {R"({ "type": "HasTargets" })", [&] { skill.Get<Targets>().SetTargets({unit}); }},
      {R"({ "type": "HasClickTag", "isHasCheck": true })", [&] { skill.Add<ClickTag>(); }},
      {R"({ "type": "CheckTutorialTag" })", [&] { unit.Add<ExecuteTutorialTriggerTag>(); }},
      {R"({ "type": "CompletePrepareBattle" })", [&] { AddEntity().Add<SpawnPlayerCycleTag>(); }},
      {R"({ "type": "CheckMopsCount", "checkCount": 1 })", [&] { AddEntity().Add<DogMopsTag>(); }},
      {R"({ "type": "BattleStatus", "inBattle": true })", [&] { player.StartBattle(); }},
      {R"({ "type": "LivingStatus", "statusType": "OnlyDead" })", [&] { unit.Add<DeadTag>(); }},
  };
  // Changes are not undone between cases. A new case whose condition an earlier change already
  // meets would fail its first expectation, so its place in the list matters.
  for (const Case& each : cases) {
    auto trigger = Create<TriggerTask>(each.trigger);
    EXPECT_EQ(Check(*trigger), Skip) << each.trigger;
    each.change();
    EXPECT_EQ(Check(*trigger), Success) << each.trigger;
  }
}

}  // namespace
}  // namespace Tovaru::Game
