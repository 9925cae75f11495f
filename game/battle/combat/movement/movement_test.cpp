/*
 * Lets walkers loose in a battle world and checks where they halt, when their skills count as in
 * range and which tags they carry meanwhile. The fixture puts a walker of speed 2 at the origin,
 * with the skills that the test hands it, and an enemy that has neither speed nor skills. Tick
 * lets frames pass, after which places are read along x. The last test arms both sides instead.
 */
#include "game/battle/combat/movement/movement.h"

#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class MovementTest : public BattleTest {
 protected:
  // A skill that looks for enemies and waits for ever until it is used.
  static std::string Skill(float range) {
    return R"({ "components": [{ "type": "Range", "range": )" + std::to_string(range) + R"( },
                 { "type": "FindTarget", "permanentUpdate": true,
                   "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }] }],
               "activationTriggers": [], "executionConditions": [{ "type": "InRange" }],
               "actionsOnExecute": [], "actionsOnCancel": [] })";
  }
  Entity AddWalker(const std::string& skills) {
    return AddUnit(R"({ "components": [{ "type": "Health", "value": 10 },
                                       { "type": "MovementSpeed", "value": 2 }],
                        "actionsOnMove": [{ "type": "MoveToTarget" }], "skills": [)" +
                       skills + "] }",
                   {0, 0}, kPlayer);
  }
  Entity AddTarget(Vec2 position) {
    return AddUnit(R"({ "components": [{ "type": "Health", "value": 10 }] })", position, kEnemy);
  }
  static float PlaceOf(Entity unit) { return GetPosition(unit).x; }
};

TEST_F(MovementTest, WalksUntilItsSkillReaches) {
  Entity unit = AddWalker(Skill(2));
  Entity skill = GetSkill(unit);
  AddTarget({10, 0});
  // The skill reaches from 10 - 2 = 8. Ten ticks of 0.25 s at speed 2 make 5 units, so the unit is
  // still walking; twenty more would make 10, enough for the remaining 3.
  Tick(0.25f, 10);
  EXPECT_TRUE(unit.Has<MovingTag>());
  Tick(0.25f, 20);
  EXPECT_NEAR(PlaceOf(unit), 8, kDistanceError);
  EXPECT_TRUE(unit.Has<IdleTag>() && skill.Has<InRangeTag>() && skill.Has<StopMoveTag>());

  // From 3 the target is 7 away, more than 2 + 0.5, so the skill asks again; the 5 units back take
  // 2.5 of the 5 s.
  unit.Get<UnitController>().move->Place({3, 0});
  Tick(0.25f, 20);
  EXPECT_NEAR(PlaceOf(unit), 8, kDistanceError) << "and comes back when it was thrown out of range";
}

TEST_F(MovementTest, GoesAroundARockThatLiesWhereItWouldShootFrom) {
  // The rock covers x from 5 to 8 and y from -2 to 2. With range 7 the unit would shoot from 12 -
  // 7 = 5, which is blocked. Node 4 before the rock is 8 away, beyond 7 + 0.5, so the search goes
  // on along the line to node 9 behind it.
  location.ground.SetGround(engine::paths::Grid(
      61, 61, 1, {0, 0}, [](Vec2 node) { return node.x < 5 || node.x > 8 || std::abs(node.y) > 2; }));
  Entity unit = AddWalker(Skill(7));
  AddTarget({12, 0});
  Tick(0.25f, 60);
  EXPECT_TRUE(GetSkill(unit).Has<InRangeTag>());
}

TEST_F(MovementTest, MeasuresRangesBetweenNodes) {
  Entity near = AddWalker(Skill(2.4f));
  Entity far = AddWalker(Skill(2.6f));
  // The nearest node is (3, 0), so the distance is 3: 2.6 + 0.5 reaches it, 2.4 + 0.5 does not.
  // Measured to the point itself, about 3.31, both would be too far.
  AddTarget({3.3f, 0.2f});
  // Three ticks of 0.01 s move a walker by 0.06 at most, so it is still at its first node.
  Tick(0.01f, 3);
  EXPECT_TRUE(far.Has<IdleTag>() && GetSkill(far).Has<InRangeTag>());
  EXPECT_TRUE(near.Has<MovingTag>() && !GetSkill(near).Has<InRangeTag>());
  // 3 - 2.4 = 0.6 along the way belongs to node 1, and the plan names the center of the node.
  EXPECT_EQ(GetSkill(near).Get<MovePlan>().destination, Vec3(1, 0));
}

TEST_F(MovementTest, GoesOnForASkillThatHasToComeNearer) {
  // The null leaves a slot empty, which makes the second skill the Passive one. The first is
  // content at 10 - 6 = 4; the other leads on to 9.
  Entity unit = AddWalker(Skill(6) + ", null, " + Skill(1));
  AddTarget({10, 0});
  Tick(0.25f, 30);
  EXPECT_NEAR(PlaceOf(unit), 9, kDistanceError);
  EXPECT_TRUE(GetSkill(unit, Blueprints::SkillType::Passive).Has<InRangeTag>());
}

TEST_F(MovementTest, WhoIsHeldSetsOffLater) {
  Entity unit = AddWalker(Skill(2)).Add<MoveDisabledTag>();
  AddTarget({10, 0});
  Tick(0.25f, 8);
  // The wish is there, but toStart leaves out who has MoveDisabledTag.
  EXPECT_TRUE(unit.Has<IdleTag>() && unit.Has<StartMoveTag>());
  EXPECT_EQ(PlaceOf(unit), 0);
  unit.Remove<MoveDisabledTag>();
  Tick(0.25f, 4);
  const float before = PlaceOf(unit);
  EXPECT_GT(before, 1);
  unit.Get<MovementSpeed>().ApplyEffect(PercentData(-50));
  Tick(0.25f, 4);
  // One second at the halved speed makes 1 unit; at the old speed it would be 2.
  EXPECT_NEAR(PlaceOf(unit) - before, 1, 0.3f) << "slowed on its way";
}

TEST_F(MovementTest, TwoArmiesMeetAndFightToTheEnd) {
  constexpr const char* kSoldier = R"({
    "components": [{ "type": "Health", "value": 30 }, { "type": "Power", "value": 10 },
                   { "type": "MovementSpeed", "value": 2 }],
    "actionsOnMove": [{ "type": "MoveToTarget" }],
    "skills": [{
      "components": [{ "type": "Range", "range": 1 }, { "type": "FindTarget",
        "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }, { "type": "LivingStatus" }],
        "targetOrderings": [{ "type": "OrderByDistance" }] }],
      "activationTriggers": [{ "type": "Cooldown", "time": 1, "startPercent": 100 }],
      "executionConditions": [{ "type": "TargetsCount", "compareType": "Greater" }, { "type": "InRange" }],
      "actionsOnExecute": [{ "type": "SelectTargets" }, { "type": "ChangeHealth", "changeStatType": "Subtract" }],
      "actionsOnCancel": [] }] })";
  for (int i = 0; i < 24; ++i) {
    // Odd numbers are enemies. Each side gets twelve soldiers in two lines, at 8 and 9 from the
    // middle, with rows 0 to 5.
    const float row = float(i / 2 % 6), line = 8 + float(i / 12);
    AddUnit(kSoldier, {i % 2 ? line : -line, row}, i % 2 ? kEnemy : kPlayer);
  }
  Filter<UnitTag, PlayerTag> players(world, Exclude<DeadTag>());
  Filter<UnitTag, AITag> enemies(world, Exclude<DeadTag>());
  for (int second = 0; second < 60 && !players.IsEmpty() && !enemies.IsEmpty(); ++second) Tick(1 / 30.0f, 30);
  // Just one side must be empty. Armies that still stand after 60 s, or that fall together, fail
  // the test.
  EXPECT_NE(players.IsEmpty(), enemies.IsEmpty()) << players.Count() << " against " << enemies.Count();
}

}  // namespace
}  // namespace Tovaru::Game
