/*
 * Plays one small fight from blueprints written in place and checks how many blows fall, whom they
 * hit first and when the body goes.
 */
#include "game/battle/testing/battle_world.h"

#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

// Its 25 health against a power of 10 gives 15, then 5, and the third blow kills.
constexpr const char* kGoblin = R"({
  "id": "goblin", "mainClass": "Meele",
  "components": [{ "type": "Health", "value": 25 }]
})";

// With a range of 2 and targets ordered by distance, the goblin at 1 comes before the one at 3.
constexpr const char* kKnight = R"({
  "id": "knight",
  "components": [{ "type": "Health", "value": 100 }, { "type": "Power", "value": 10 }],
  "skills": [{
    "id": "blow",
    "components": [
      { "type": "Range", "range": 2 },
      { "type": "FindTarget",
        "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }, { "type": "LivingStatus" }],
        "targetOrderings": [{ "type": "OrderByDistance" }] }
    ],
    "activationTriggers": [{ "type": "Cooldown", "time": 1, "startPercent": 100 }],
    "executionConditions": [{ "type": "TargetsCount", "compareType": "Greater" }],
    "actionsOnExecute": [
      { "type": "SelectTargets" },
      { "type": "ChangeHealth", "changeStatType": "Subtract", "damageInfoKey": "" }
    ],
    "actionsOnCancel": []
  }]
})";

TEST_F(BattleTest, AKnightKillsAGoblinWithThreeBlows) {
  Entity knight = AddUnit(kKnight, {0, 0}, kPlayer);
  Entity near = AddUnit(kGoblin, {1, 0}, kEnemy);
  Entity far = AddUnit(kGoblin, {3, 0}, kEnemy);
  // Half a second is less than the cooldown of 1, yet one blow has fallen, because startPercent
  // 100 lets the first come without a wait.
  Tick(0.25f, 2);
  EXPECT_EQ(near.Get<Health>().currentValue, 15);
  // Three more seconds leave room for the second and third blow.
  Tick(0.25f, 12);
  EXPECT_TRUE(IsDead(near));
  EXPECT_FALSE(IsDead(far));
  Tick(0.25f, 12);
  EXPECT_FALSE(near.IsAlive()) << "its body goes";
  EXPECT_LT(far.Get<Health>().currentValue, 25);
  EXPECT_EQ(knight.Get<Health>().currentValue, 100);
}

}  // namespace
}  // namespace Tovaru::Game
