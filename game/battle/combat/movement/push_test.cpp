/*
 * Puts units on the ground, runs a push task on them by hand and looks where they are after some
 * ticks. The task leaves only requests, so nothing moves before the next Tick. Both push tasks are
 * covered, the way outwards from the invoker and the way back against a walk, along with those
 * whom a push must leave alone.
 */
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class PushTest : public BattleTest {
 protected:
  Entity AddUnitAt(Vec2 position, Side side, const std::string& component = R"({ "type": "BossTag" })") {
    // A comma follows the health, so there must be a component after it; the default fills that
    // place.
    Entity unit = AddUnit(R"({ "components": [{ "type": "Health", "value": 10 }, )" + component + "] }",
                          position, side);
    // Lets the systems take in the new unit without any time passing.
    Tick(0);
    return unit;
  }
  // With the first unit's skill, of range 5, on the others.
  void Push(const std::string& task, Entity invoker, std::vector<Entity> targets) {
    Entity skill = AddEntity().Replace(Range(5)).Replace(SelectedTargets{std::move(targets)});
    EXPECT_TRUE(Create<ActionTask>(task)->Execute(invoker, skill, world));
  }
  static Vec2 PlaceOf(Entity unit) { return unit.Get<UnitController>().move->Position().Flat(); }
  static constexpr const char* kPush = R"({ "type": "Push", "speed": 3 })";
};

TEST_F(PushTest, EndsAtTheEdgeOfTheSkillsRange) {
  Entity giant = AddUnitAt({0, 0}, kPlayer);
  Entity light = AddUnitAt({2, 0}, kEnemy);
  Entity heavy = AddUnitAt({0, 1}, kEnemy, R"({ "type": "PushResist", "percent": 0.5 })");
  Entity far = AddUnitAt({-6, 0}, kEnemy);
  Push(kPush, giant, {light, heavy, far});
  // The light one has 5 - 2 = 3 to go at speed 3. After 0.5 s its share is 0.5, eased to 0.75, so
  // it is at 2 + 2.25.
  Tick(0.5f);
  EXPECT_EQ(PlaceOf(light), Vec2(4.25f, 0)) << "quickly at first";
  Push(kPush, giant, {light});
  Tick(0.5f);
  EXPECT_EQ(PlaceOf(light), Vec2(5, 0)) << "and only once at a time";
  // From 1 it would go 4 units; the resistance halves them, and 1 + 2 = 3.
  EXPECT_EQ(PlaceOf(heavy), Vec2(0, 3));
  EXPECT_EQ(PlaceOf(far), Vec2(-6, 0));
  EXPECT_FALSE(light.Has<Pushed>() || heavy.Has<Pushed>());
}

TEST_F(PushTest, WithoutSpeedHoldsNobody) {
  Entity giant = AddUnitAt({0, 0}, kPlayer);
  Entity target = AddUnitAt({2, 0}, kEnemy);
  // The speed stays 0 here, so the request is used up without a Pushed.
  Push(R"({ "type": "Push" })", giant, {target});
  Tick(0.5f);
  EXPECT_FALSE(target.Has<Pushed>() || target.Has<PushToApply>());
}

TEST_F(PushTest, ThrowsWalkersBack) {
  constexpr const char* kSpeed = R"({ "type": "MovementSpeed", "value": 2 })";
  Entity giant = AddUnitAt({0, 0}, kPlayer);
  Entity walker = AddUnitAt({10, 0}, kEnemy, kSpeed);
  Entity still = AddUnitAt({10, 5}, kEnemy);
  IUnitMoveController& legs = *walker.Get<UnitController>().move;
  legs.SetSpeed(2);
  legs.SetTargetPosition(Vec3(0, 0));
  Tick(0.25f, 4);
  const Vec2 before = PlaceOf(walker);
  // Halted, so that its own steps do not blur the result; its rotation from the walk remains.
  legs.SetMoveState(false);
  Push(R"({ "type": "PushDirection", "speed": 100 })", giant, {walker, still});
  Tick(0.25f);
  // 100 * 0.25 = 25 is more than the 5 units of the range, so one tick ends the push.
  EXPECT_NEAR(PlaceOf(walker).x, before.x + 5, 0.1f);
  EXPECT_EQ(PlaceOf(still), Vec2(10, 5));
}

}  // namespace
}  // namespace Tovaru::Game
