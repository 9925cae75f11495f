/*
 * Plays a short battle in which an archer shoots one arrow at a standing goblin, and checks when
 * the damage arrives. The fixture builds both units from JSON and counts the live shots with a
 * filter, so the test can wait for the launch and later see that the arrow is gone.
 */
#include "game/battle/combat/projectile.h"

#include "game/battle/combat/ballistics.h"
#include "game/battle/combat/movement.h"
#include "game/battle/combat/targets.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class ProjectileTest : public BattleTest {
 protected:
  // An archer that shoots once, whose arrow flies as the move action says.
  Entity AddArcher(const std::string& flight, const std::string& more = "") {
    // The 99 second cooldown starts full, so the first shot needs no wait and no second one
    // follows within the test. The flight text goes into actionsOnMove, and more goes in just
    // before the projectile is made.
    return AddUnit(R"({
      "components": [{ "type": "Health", "value": 100 }, { "type": "Power", "value": 10 }],
      "skills": [{
        "id": "shot",
        "components": [
          { "type": "Range", "range": 20 }, { "type": "MovementSpeed", "value": 10 },
          { "type": "FindTarget",
            "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }, { "type": "LivingStatus" }],
            "targetOrderings": [{ "type": "OrderByDistance" }] }],
        "activationTriggers": [{ "type": "Cooldown", "time": 99, "startPercent": 100 }],
        "executionConditions": [{ "type": "TargetsCount", "compareType": "Greater" }],
        "actionsOnExecute": [
          { "type": "SelectTargets" }, )" +
                       more + R"(
          { "type": "CreateProjectile", "projectile": {
              "actionsOnMove": [)" +
                       flight + R"(],
              "destroyConditions": [{ "type": "HitCheck" }],
              "skill": {
                "id": "arrow", "activationTriggers": [],
                "executionConditions": [{ "type": "ProjectileHasReached" }],
                "actionsOnExecute": [{ "type": "SelectTargets" },
                                     { "type": "ChangeHealth", "changeStatType": "Subtract" }],
                "actionsOnCancel": []
              } } }],
        "actionsOnCancel": []
      }] })",
                   {0, 0}, kPlayer);
  }
  Entity AddGoblin(Vec2 position) {
    return AddUnit(R"({ "components": [{ "type": "Health", "value": 100 }] })", position, kEnemy);
  }
  int CountShots() { return int(shots.Count()); }

  Filter<ProjectileTag> shots{world};
};

TEST_F(ProjectileTest, AnArrowHitsWhenItArrives) {
  AddArcher(R"({ "type": "Linear" })");
  Entity goblin = AddGoblin({5, 0});
  while (CountShots() == 0) Tick(0.125f);
  // At speed 10 a tick of 0.125 covers 1.25, so the 5 units take four steps. Two ticks after the
  // shot was first seen the goblin must still be unhurt.
  Tick(0.125f, 2);
  EXPECT_EQ(goblin.Get<Health>().currentValue, 100);
  Tick(0.125f);
  // The archer's Power of 10 is taken from 100.
  EXPECT_EQ(goblin.Get<Health>().currentValue, 90);
  EXPECT_EQ(CountShots(), 0);
}

}  // namespace
}  // namespace Tovaru::Game
