/*
 * Follows a single walker to its target and records the places that its skill asks for on the way.
 * The fixture builds walker and enemy from battle data, and Watch listens while the time passes,
 * so a test sees the requests as well as the outcome.
 */
#include "game/battle/combat/movement.h"

#include "game/battle/combat/positions.h"
#include "game/battle/combat/targets.h"
#include "game/battle/combat/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class MovementTest : public BattleTest {
 protected:
  static std::string Skill(float range) {
    return R"({ "components": [
      { "type": "Range", "range": )" +
           std::to_string(range) + R"( },
      { "type": "FindTarget", "permanentUpdate": true, "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }],
        "targetOrderings": [{ "type": "OrderByDistance" }] }],
      "activationTriggers": [], "executionConditions": [{ "type": "InRange" }], "actionsOnExecute": [],
      "actionsOnCancel": [] })";
  }
  Entity AddWalker(const std::string& skills) {
    return AddUnit(R"({ "components": [{ "type": "Health", "value": 10 }, { "type": "MovementSpeed", "value": 2 }],
      "actionsOnMove": [{ "type": "MoveToTarget" }], "skills": [)" +
                       skills + "] }",
                   {0, 0}, kPlayer);
  }
  Entity AddTarget(Vec2 position) {
    return AddUnit(R"({ "components": [{ "type": "Health", "value": 10 }] })", position, kEnemy);
  }
  // The places that the first skill asks to go to.
  std::vector<Vec3> Watch(Entity skill) {
    std::vector<Vec3> places;
    // Components:: is needed, since the fixture's own Skill function hides the component's name
    // here.
    Filter<SkillMovePosition, Components::Skill> asking(world);
    // Has to be there before the ticks, or the first request would be missed. It ends with this
    // function, as it writes to the local list.
    engine::Subscription listening = asking.OnAdded().Subscribe([&](Entity entity) {
      if (entity == skill) places.push_back(entity.Get<SkillMovePosition>().targetPosition);
    });
    // 10 s at speed 2 are enough for 20 units.
    Tick(0.25f, 40);
    return places;
  }
};

TEST_F(MovementTest, WalksUntilItsSkillReaches) {
  Entity unit = AddWalker(Skill(2));
  AddTarget({10, 0});
  Entity skill = GetSkill(unit);
  // Exactly one request, for 10 - 2 = 8; a second one on the way would fail the test.
  EXPECT_THAT(Watch(skill), testing::ElementsAre(Vec3(8, 0)));
  EXPECT_TRUE(skill.Has<InRangeTag>() && skill.Has<StopMoveTag>() && unit.Has<IdleTag>());
  EXPECT_NEAR(GetPosition(unit).x, 8, kDistanceError);
}

}  // namespace
}  // namespace Tovaru::Game
