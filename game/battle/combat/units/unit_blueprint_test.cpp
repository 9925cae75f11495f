/*
 * Tests how units come out of their blueprint data: which kind a skill slot gets, who starts
 * ultimates, how far overrides reach and which units can be found by id. The data is written as
 * JSON in place. Most tests put a unit into the test world and read its components back, while the
 * last one asks a BlueprintsConfig directly.
 */
#include "game/battle/combat/units/unit_blueprint.h"

#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Blueprints;

// All four lists are required fields, so even a skill that does nothing has to name them.
constexpr const char* kNoLists =
    R"("activationTriggers": [], "executionConditions": [], "actionsOnExecute": [], "actionsOnCancel": [])";

std::string Skill(const std::string& id) { return "{ \"id\": \"" + id + "\", " + kNoLists + " }"; }

using UnitBlueprintTest = BattleTest;

TEST_F(UnitBlueprintTest, ThePlaceOfASkillDecidesItsKind) {
  std::string skills = Skill("0") + ", null";
  // Together with the null at 1 this fills slots 0 to 16: Base at 0, fourteen Passive ones at 2 to
  // 15 and one Hidden at 16.
  for (int i = 2; i < 17; ++i) skills += ", " + Skill(std::to_string(i));
  const auto* data = Define<UnitBlueprintData>("{ \"skills\": [" + skills + "] }");
  Entity unit = AddUnit(*data, {}, kPlayer);
  const auto& list = unit.Get<Components::Skills>();
  EXPECT_EQ(list.Find(SkillType::Base)->size(), 1u);
  EXPECT_EQ(list.Find(SkillType::Ultimate), nullptr) << "its slot is empty";
  EXPECT_EQ(list.Find(SkillType::Passive)->size(), 14u);
  EXPECT_EQ(list.Find(SkillType::Hidden)->size(), 1u);
  // The data has no actionsOnMove, so the setup doesn't ask for Move.
  EXPECT_FALSE(unit.Has<Components::Move>());
}

TEST_F(UnitBlueprintTest, PlayersStartTheirUltimatesThemselves) {
  const auto* data = Define<UnitBlueprintData>("{ \"skills\": [" + Skill("a") + ", " + Skill("b") + "] }");
  // Both units come from the same data, with "b" in slot 1 as the ultimate; only their side
  // differs.
  Entity hero = AddUnit(*data, {}, kPlayer), enemy = AddUnit(*data, {}, kEnemy);
  EXPECT_TRUE(GetSkill(hero).Has<AutoActivateTag>());
  EXPECT_FALSE(GetSkill(hero, SkillType::Ultimate).Has<AutoActivateTag>());
  EXPECT_TRUE(GetSkill(enemy, SkillType::Ultimate).Has<AutoActivateTag>());
  // Shared data must still give each unit skill entities of its own.
  EXPECT_NE(GetSkill(hero), GetSkill(enemy));
}

// Four values compete for the time of "c": 1 as written, 2 from the trigger list, 3 from the skill
// and 4 from the unit. The outermost override that matches wins.
TEST_F(UnitBlueprintTest, OverridesReachFromTheUnitDownToItsTasks) {
  auto make = [&](const char* unitOverrides) {
    const std::string json = R"({ "overrides": [)" + std::string(unitOverrides) + R"(], "skills": [{
      "activationTriggers": {
        "components": [{ "type": "Cooldown", "id": "c", "time": 1 }],
        "overrides": [{ "id": "c", "field": "time", "value": 2 }]
      },
      "overrides": [{ "id": "c", "field": "time", "value": 3 }],
      "executionConditions": [], "actionsOnExecute": [], "actionsOnCancel": [] }] })";
    return GetSkill(AddUnit(json, {}, kEnemy)).Get<CooldownTrigger>().value;
  };
  EXPECT_EQ(make(R"({ "id": "c", "field": "time", "value": 4 })"), 4);
  // Field names are case-sensitive. "Time" matches nothing, so the skill's 3 holds.
  EXPECT_EQ(make(R"({ "id": "c", "field": "Time", "value": 4 })"), 3);
}

TEST_F(UnitBlueprintTest, OnlyUnitsInTheGameAreFound) {
  BlueprintsConfig config;
  config.unitBlueprints = {Define<UnitBlueprintData>(R"({ "id": "knight", "inGame": true,
        "components": [{ "type": "Description", "id": "d", "titleKey": "KNIGHT", "asset": "icons/knight" }],
        "overrides": [{ "id": "d", "field": "titleKey", "value": "SIR" }] })"),
                           Define<UnitBlueprintData>(R"({ "id": "draft" })")};
  EXPECT_EQ(config.GetUnitBlueprintDataById("knight"), config.unitBlueprints[0]);
  EXPECT_EQ(config.GetUnitBlueprintDataById("draft"), nullptr);
  // The description is read with the unit's overrides applied: SIR replaces KNIGHT, while the
  // icon, which no override names, stays as written.
  EXPECT_EQ(config.GetUnitDescriptionById("knight").title.Text(), "SIR");
  EXPECT_EQ(config.GetUnitDescriptionById("knight").icon, "icons/knight");
  // A unit that can't be found gives an empty description, not an exception.
  EXPECT_TRUE(config.GetUnitDescriptionById("draft").title.IsEmpty());

  BlueprintsConfig twice;
  twice.unitBlueprints = {config.unitBlueprints[0], config.unitBlueprints[0]};
  // The lookup is what throws. Two entries with one id are refused even though both point to the
  // same data.
  EXPECT_THROW(twice.GetUnitBlueprintDataById("knight"), std::invalid_argument);
}

}  // namespace
}  // namespace Tovaru::Game
