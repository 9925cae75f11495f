/*
 * Plays the lasting skills in a small battle world with blueprints given as JSON: the limit on
 * poisons, a fixed point that finds its own targets, upgrades, and a beam that rebounds. The
 * poison and point tests call Execute by hand with a bare entity as the skill. The beam test lets
 * a unit's own skill run through its cooldown, conditions and actions.
 */
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/entity_blueprints.h"
#include "game/battle/testing/battle_world.h"
#include "game/battle/testing/player.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;
using LastingSkillsTest = BattleTest;

constexpr const char* kGoblin = R"({ "components": [{ "type": "Health", "value": 100 }], "skills": [null] })";

TEST_F(LastingSkillsTest, TheNewestPoisonTakesThePlaceOfTheOneBefore) {
  Entity caster = AddUnit(R"({ "components": [{ "type": "Power", "value": 3 }] })", {0, 0}, kPlayer);
  Entity goblin = AddUnit(kGoblin, {1, 0}, kEnemy);
  // Differs from the caster's 3, so the 7 expected below shows that the skill's own power is used.
  Entity skill = AddEntity().Replace(Invoker{caster}).Replace(Power(7));
  auto poison = Create<ActionTask>(R"({ "type": "CreateSkillToTarget", "limitAdded": 2, "blueprintData": {
    "destroyConditions": [{ "type": "TimerCheckOrLimitCount", "time": 99 }],
    "skill": { "id": "poison", "activationTriggers": [], "executionConditions": [], "actionsOnCancel": [],
               "actionsOnExecute": [] } } })");
  std::vector<Entity> made;
  // The first round finds no poison. The second counts made[0] as 1, below the limit of 2, and
  // leaves it. The third counts made[0] as 1 and made[1] as 2, so made[1] is tagged and ends in
  // the next frame.
  for (int i = 0; i < 3; ++i) {
    skill.Replace(SelectedTargets{{goblin}});
    poison->Execute(caster, skill, world);
    // Skills::Add appends, so the last in the list is the one just made.
    made.push_back(goblin.Get<Skills>().Find(SkillType::Passive)->back());
  }
  EXPECT_EQ(made[0].Get<Power>().value, 7);
  Tick(0.25f);
  EXPECT_THAT((std::vector{made[0].IsAlive(), made[1].IsAlive(), made[2].IsAlive()}),
              ElementsAre(true, false, true));
  // The poison's time of 99 seconds is far from over, so only the goblin's end can explain that
  // its last poison goes too.
  goblin.Add<Components::Destroy>();
  Tick(0.25f);
  EXPECT_FALSE(made[2].IsAlive());
}

TEST_F(LastingSkillsTest, AFixedPointHurtsWhoStandsInIt) {
  // Stands about 12 away from the goblin, far outside the range of 2, so the range must be
  // measured from the point.
  Entity caster = AddUnit(R"({ "components": [{ "type": "Power", "value": 3 }] })", {9, 9}, kPlayer);
  Entity goblin = AddUnit(kGoblin, {1, 0}, kEnemy);
  Entity skill = AddEntity().Replace(Invoker{caster}).Replace(SelectedTargets{{goblin}});
  Create<ActionTask>(R"({ "type": "CreateFixedPoint", "fixedPoint": {
    "destroyConditions": [{ "type": "DontDestroy" }],
    "skill": {
      "components": [{ "type": "Range", "range": 2 },
                     { "type": "FindTarget", "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }] }],
      "activationTriggers": [{ "type": "Cooldown", "time": 1 }], "executionConditions": [],
      "actionsOnExecute": [{ "type": "SelectTargets" }, { "type": "ChangeHealth", "changeStatType": "Subtract" }],
      "actionsOnCancel": [] } } })")
      ->Execute(caster, skill, world);
  Filter<FixedPointTag> points(world);
  // The place is that of the selected target, not the caster's (9, 9).
  EXPECT_EQ(points.First().Get<Position>().value, Vec3(1, 0));
  // Twelve frames of a quarter second make three seconds, enough for a cooldown of one second to
  // pass.
  Tick(0.25f, 12);
  EXPECT_LT(goblin.Get<Health>().currentValue, 100);
}

TEST_F(LastingSkillsTest, UpgradesRaiseWhatASkillMakes) {
  FakeBattlePlayer player;
  // The absolute part is added before the percentage is applied: (10 + 2) * 1.1 = 13.2. A
  // percentage of the bare 10 would give 13.
  auto fire = player.properties->all["fire"] = std::make_shared<TestProperty>(10);
  fire->absolute = 2;
  fire->percent = 0.1f;
  Define<SkillBlueprintData>(R"({ "id": "burn", "activationTriggers": [], "executionConditions": [],
                                  "actionsOnExecute": [], "actionsOnCancel": [] })",
                             "burn");
  const auto* data = Define<UpgradesEcsBlueprintData>(
      R"({ "skill": "burn", "propertyKey": "fire", "components": [{ "type": "Power" }] })");
  UpgradesEcsContainer upgrades{{std::make_shared<UpgradesEcsBlueprint>(data, OverridesContainer())}};
  Entity burning = AddEntity(), other = AddEntity();
  upgrades.SetupEntity("burn", burning, world);
  // No upgrade in the container names this skill, so the entity is left without a Power.
  upgrades.SetupEntity("freeze", other, world);
  EXPECT_NEAR(burning.Get<Power>().value, 13.2f, 1e-4f);
  EXPECT_FALSE(other.Has<Power>());
}

TEST_F(LastingSkillsTest, ABeamGoesFromEnemyToEnemy) {
  // The chance of 1 takes luck out of the rebounds. The cooldown starts at 100 per cent and is
  // over at once, while its 99 seconds rule out a second shot during the test.
  Entity mage = AddUnit(R"({
    "components": [{ "type": "Power", "value": 10 }, { "type": "ReboundChance", "chance": 1 },
                   { "type": "ReboundCount", "count": 3 }, { "type": "ReboundRange", "range": 2.5 }],
    "skills": [{
      "components": [{ "type": "Range", "range": 20 },
                     { "type": "FindTarget", "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }],
                       "targetOrderings": [{ "type": "OrderByDistance" }] }],
      "activationTriggers": [{ "type": "Cooldown", "time": 99, "startPercent": 100 }],
      "executionConditions": [{ "type": "TargetsCount", "compareType": "Greater" }], "actionsOnCancel": [],
      "actionsOnExecute": [
        { "type": "SelectTargets" },
        { "type": "CreateBeam",
          "actions": [{ "type": "SelectTargets" }, { "type": "ChangeHealth", "changeStatType": "Subtract" }],
          "projectile": { "destroyConditions": [{ "type": "DontDestroy" }], "actionsOnMove": [{ "type": "Beam" }],
                          "skill": { "activationTriggers": [], "executionConditions": [], "actionsOnExecute": [],
                                     "actionsOnCancel": [] } } },
        { "type": "CreateRebound" }]
    }] })",
                        {0, 0}, kPlayer);
  std::vector<Entity> goblins;
  // Neighbours stand 2 apart and the rebound range is 2.5, so from one goblin the beam reaches the
  // next but not the one after it, 4 away.
  for (float x : {2.0f, 4.0f, 6.0f, 8.0f}) goblins.push_back(AddUnit(kGoblin, {x, 0}, kEnemy));
  auto hurt = [&] {
    // The mage's power of 10 takes 100 down to 90. A goblin hit twice would have 80 and not be
    // counted.
    return std::count_if(goblins.begin(), goblins.end(),
                         [](Entity goblin) { return goblin.Get<Health>().currentValue == 90; });
  };
  while (hurt() == 0) Tick(0.125f);
  Tick(0.125f);
  EXPECT_EQ(hurt(), 2);
  // Over a second more brings just one further goblin: with a count of 3 the fourth stays unhurt,
  // though it stands within range of the third.
  Tick(0.125f, 9);
  EXPECT_EQ(hurt(), 3);
  EXPECT_EQ(goblins[3].Get<Health>().currentValue, 100);
  // The rebounds do not use up the mage's own count.
  EXPECT_EQ(mage.Get<Rebound>().originCount, 3);
}

}  // namespace
}  // namespace Tovaru::Game
