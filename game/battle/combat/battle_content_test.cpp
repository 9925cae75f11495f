/*
 * Tests the battle definitions that the game ships, and the checks that guard them. The fixture
 * gathers error lines of the log in problems while a test reads configs, builds units or looks for
 * faults, so a test can demand that none or exactly certain ones appeared. The first tests go
 * through the real content; the later ones define small broken pieces and expect them to be
 * reported, refused or left without effect.
 */
#include "engine/core/log.h"
#include "engine/data/content.h"
#include "engine/data/translations.h"
#include "game/api/player_status.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/stats/unit_factors.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/entity_blueprints.h"
#include "game/battle/testing/battle_world.h"
#include "game/battle/testing/content_rules.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;
using testing::IsEmpty;

// All definitions of battles, as the game reads them.
class BattleContentTest : public BattleTest {
 protected:
  template <class T>
  std::shared_ptr<const T> ReadConfig(const std::string& path) {
    using Config = std::shared_ptr<const Providers::Configs::BaseConfig>;
    // Records are read as their common base, so one of another type than T gives null here.
    return std::dynamic_pointer_cast<const T>(The<engine::Content>().ReadRecord<Config>(path));
  }

  std::vector<std::string> problems;  // lines of the log
  // The order of these members matters: problems must exist before a line can arrive, and
  // listening must begin before units is read, or errors from that reading would be missed.
  engine::Subscription listening = The<engine::Log>().OnLine().Subscribe([this](const engine::LogLine& line) {
    if (line.level == engine::LogLevel::Error) problems.push_back(line.text);
  });
  std::shared_ptr<const BlueprintsConfig> units = ReadConfig<BlueprintsConfig>("config/battle/units.json");
};

TEST_F(BattleContentTest, EveryDefinitionIsRightAndUsed) {
  std::set<std::string> used;
  The<BlueprintStore>().ForEach([&](const std::string& name, const BlueprintData& data) {
    // A definition without a name is checked as well and reported by its id, but it cannot count
    // as the use of a file.
    if (!name.empty()) used.insert(name);
    EXPECT_THAT(FindFaults(data), IsEmpty()) << (name.empty() ? data.id : name);
  });
  for (const std::string& path : The<engine::Content>().List("assets/battle", ".json")) {
    // "assets/battle/" has 14 characters and ".json" has 5, together 19. So
    // "assets/battle/skills/blow.json", 30 long, gives the 11 characters "skills/blow".
    const std::string name = path.substr(14, path.size() - 19);  // without the folder and the ending
    EXPECT_TRUE(used.contains(name)) << path << " is used by no unit of config/battle/units.json";
  }
  EXPECT_THAT(problems, IsEmpty());
}

// Sets up everything an override could act on, and only then asks each override whether it
// replaced something. One that never did names a wrong id or field.
TEST_F(BattleContentTest, EveryOverrideReplacesAField) {
  std::vector<const BlueprintData*> all;
  The<BlueprintStore>().ForEach([&](const std::string&, const BlueprintData& data) { all.push_back(&data); });
  for (const UnitBlueprintData* unit : units->unitBlueprints) AddUnit(*unit, {0, 0}, kPlayer);
  for (const BlueprintData* data : all) {
    if (data->overrides.empty()) continue;
    const OverridesContainer own(data->overrides);
    // The maker is not known here, so each set of overrides is tried on every projectile, fixed
    // point and DoT. With 3 such sets and 100 definitions that makes 300 rounds, each with a fresh
    // entity.
    for (const BlueprintData* made : all) {  // by a skill, later
      const Entity entity = AddEntity().Replace(Position{});
      if (const auto* shot = dynamic_cast<const ProjectileBlueprintData*>(made))
        ProjectileBlueprint(shot, own).SetupEntity(entity, world);
      if (const auto* point = dynamic_cast<const FixedPointBlueprintData*>(made))
        FixedPointBlueprint(point, own).SetupEntity(entity, world);
      if (const auto* lasting = dynamic_cast<const DoTBlueprintData*>(made))
        DoTBlueprint(lasting, own).SetupSkill(AddEntity(), entity, world);
    }
    for (const OverrideData& each : data->overrides) {
      EXPECT_TRUE(each.HasReplaced()) << data->id << " replaces \"" << each.field << "\" of \"" << each.id
                                      << "\", which no component allows";
    }
  }
}

TEST_F(BattleContentTest, WhatPlayersReadAboutHasItsWordsAndPictures) {
  const auto texts = engine::TextSource::Load("game");
  const auto pictures = The<engine::Content>().List("art", ".svg");
  auto check = [&](const auto& data) {
    const auto* component = data.template GetComponent<RecordComponent<Description>>();
    // Without a Description there is nothing to read, so the data passes.
    if (!component) return;
    const Description& about = component->record;
    SCOPED_TRACE(data.id);
    for (const LocalizeKey& key : {about.title, about.description})
      EXPECT_TRUE(key.IsEmpty() || texts.Terms().contains(key)) << "there is no text " << key.Text();
    for (const std::string& picture : {about.icon, about.portrait, about.bigPortrait}) {
      // Empty names are allowed. Others must match a whole path: "hero" needs "art/hero.svg".
      EXPECT_TRUE(picture.empty() || std::ranges::count(pictures, "art/" + picture + ".svg"))
          << "there is no picture " << picture;
    }
  };
  for (const UnitBlueprintData* unit : units->InGameUnits()) {
    check(*unit);
    for (const SkillBlueprintData* skill : unit->skills) {
      if (skill) check(*skill);
    }
  }
}

TEST_F(BattleContentTest, TheGameFindsWhatItAsksFor) {
  EXPECT_TRUE(units->GetUnitBlueprintDataById("5c565b1fcc5c4327a2f7d76ae0fca78a"))
      << "for things on the ground";
  const auto castle = std::find_if(units->defaultUnits.begin(), units->defaultUnits.end(),
                                   [](const auto* unit) { return unit->mainClass == ClassType::Castle; });
  // Has to stop the test, because the iterator is dereferenced next.
  ASSERT_NE(castle, units->defaultUnits.end());
  const Entity built = AddUnit(**castle, {0, 0}, kPlayer);
  EXPECT_GT(GetSkill(built).Get<Range>().value, 0) << "shots that circle around the castle need it";

  const auto factors = ReadConfig<FactorUnits::UnitsFactorsConfig>("config/battle/unit_factors.json");
  for (const UnitBlueprintData* unit : units->InGameUnits()) {
    // These two classes need no factors. Any other class must have all four below, and a missing
    // one shows as an exception.
    if (unit->mainClass == ClassType::None || unit->mainClass == ClassType::Castle) continue;
    for (const UnitPropertyKey& key : {UnitPropertyKeys::health, UnitPropertyKeys::damage,
                                       UnitPropertyKeys::moveSpeed, UnitPropertyKeys::attackSpeed}) {
      EXPECT_NO_THROW(factors->GetFactor(unit->mainClass, key)) << unit->id << " " << key.Text();
    }
  }
  const auto status = ReadConfig<PlayerStatus::PlayerStatusViewConfig>("config/battle/player_status.json");
  EXPECT_TRUE(status->Find(PlayerStatus::StatusType::Diamond));
  EXPECT_THAT(problems, IsEmpty());
}

TEST_F(BattleContentTest, MistakesInSkillsAreToldBeforeTheyAreFought) {
  // Puts each argument into its own list of an otherwise valid skill and returns the number of
  // faults found.
  auto faultsOf = [&](const std::string& triggers, const std::string& conditions,
                      const std::string& actions) {
    return FindFaults(*Define<SkillBlueprintData>(R"({ "components": [{ "type": "Percent", "value": 50 }],
      "activationTriggers": [)" + triggers + R"(], "executionConditions": [)" +
                                                  conditions + R"(], "actionsOnExecute": [)" + actions +
                                                  R"(], "actionsOnCancel": [] })"))
        .size();
  };
  // The bare skill has no fault, so each 1 below comes from the single entry that was added.
  EXPECT_EQ(faultsOf("", "", ""), 0u);
  EXPECT_EQ(faultsOf(R"({ "type": "HasTargets" })", "", ""), 1u);
  EXPECT_EQ(faultsOf("", R"({ "type": "InRange" })", ""), 1u);
  EXPECT_EQ(faultsOf("", "", R"({ "type": "SummonUnit" })"), 1u);
  // The fault lies in the effect inside the container, so nested entries must be looked at too.
  EXPECT_EQ(faultsOf("", "", R"({ "type": "CreateEffectsContainer", "effects": [{ "type": "Shield" }] })"),
            1u);
}

TEST_F(BattleContentTest, OverridesAndRangesAreCheckedToo) {
  // The action itself says Subtract, and only the override turns it into Add, that is, into
  // healing. The expected fault therefore proves that overrides are applied before the check.
  const auto* healer = Define<UnitBlueprintData>(R"({ "components": [{ "type": "Health", "value": 1 }],
    "overrides": [{ "id": "change", "field": "changeStatType", "value": "Add" }],
    "skills": [{ "activationTriggers": [], "executionConditions": [], "actionsOnCancel": [],
                 "actionsOnExecute": [{ "type": "ChangeHealth", "id": "change", "changeStatType": "Subtract" }] }] })");
  EXPECT_THAT(FindFaults(*healer), ElementsAre("It heals nobody without IgnoreArmorTag"));
  // Each value lies outside what its component accepts, so building the unit must throw. In the
  // last one the 30 comes only from the override, which shows that replaced values are checked as
  // well.
  for (
      const char* unit :
      {R"({ "components": [{ "type": "ReboundChance", "chance": 30 }] })",
       R"({ "components": [{ "type": "Armor", "value": 25 }] })",
       R"({ "components": [{ "type": "CriticalChance", "value": 25 }] })",
       R"({ "components": [{ "type": "ReboundCount", "count": 2.5 }] })",
       R"({ "components": [{ "type": "ReboundChance", "id": "a" }], "overrides": [{ "id": "a", "field": "chance", "value": 30 }] })"}) {
    EXPECT_THROW(AddUnit(unit, {}, kPlayer), std::exception) << unit;
  }
}

TEST_F(BattleContentTest, WhatCannotBeFoundIsToldAndChangesNoStat) {
  // The property does not exist, so the Power of 1 must not reach the shot, which keeps its 7.
  const UpgradesEcsBlueprint upgrade(
      Define<UpgradesEcsBlueprintData>(R"({ "skill": "skills/blow", "propertyKey": "nothing",
    "components": [{ "type": "Power", "value": 1 }] })"),
      {});
  Entity shot = AddEntity().Replace(Power(7));
  upgrade.SetupEntity(shot, world);
  EXPECT_EQ(shot.Get<Power>().value, 7);
  // Names a skill but no unit. That is told in the log and does not throw.
  FixedPointBlueprint(Define<FixedPointBlueprintData>(R"({ "destroyConditions": [],
    "skill": { "activationTriggers": [], "executionConditions": [], "actionsOnExecute": [], "actionsOnCancel": [] } })"),
                      {})
      .SetupEntity(AddEntity().Replace(Position{}), world);
  // Exactly two lines, in the order of the two setups above; any further error fails the test.
  EXPECT_THAT(problems,
              ElementsAre(testing::HasSubstr("unknown property nothing"), testing::HasSubstr("empty unit")));
}

}  // namespace
}  // namespace Tovaru::Game
