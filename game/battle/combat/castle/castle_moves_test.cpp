#include "game/battle/combat/castle/castle_moves.h"

#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class CastleMovesTest : public BattleTest {
 protected:
  void AddCastle() { AddEntity().Add<MainCastleTag>().Replace(Position{}); }
  Entity AddUnitAt(Vec2 position, Side side) {
    Entity unit = AddUnit(R"({ "components": [{ "type": "Health", "value": 10 }] })", position, side);
    Tick(0);
    return unit;
  }
  TargetMoveData Ask(ActionTask& task, Entity unit) {
    EXPECT_TRUE(task.Execute(unit, skill, world));
    return skill.Get<TargetMoveData>();
  }
  Entity skill = AddEntity().Replace(Range(2));
};

TEST_F(CastleMovesTest, UnitsSlideOutOfTheCastleByRealTime) {
  AddCastle();
  Entity unit = AddUnit(R"({
    "components": [{ "type": "Health", "value": 10 }],
    "actionsOnMove": [{ "type": "MoveFromCastle", "radius": 3, "otherMove": [{ "type": "MoveToTarget" }] }],
    "skills": [{ "components": [], "activationTriggers": [], "executionConditions": [{ "type": "InRange" }],
                 "actionsOnExecute": [], "actionsOnCancel": [] }] })",
                        {}, kPlayer);
  Tick(0);
  time.scale = 2;
  Tick(0.25f, 2);
  EXPECT_EQ(GetPosition(unit), Vec3(0, -1.5f));
  time.scale = 0;
  Tick(0.25f, 2);
  EXPECT_EQ(GetPosition(unit), Vec3(0, -1.5f)) << "not in a pause";
  time.scale = 1;
  Tick(0.25f, 4);
  EXPECT_EQ(GetPosition(unit), Vec3(0, -3));
  EXPECT_FALSE(GetSkill(unit).Get<TargetMoveData>().movePosition) << "now the other actions lead it";
}

TEST_F(CastleMovesTest, WalkersGoAroundTheCastle) {
  AddCastle();
  Entity unit = AddUnitAt({6, 0}, kPlayer);
  auto task = Create<ActionTask>(
      R"({ "type": "MoveRandomPointsByCastle", "minRadius": 5, "maxRadius": 8, "angleStep": 90 })");
  const Vec3 next = *Ask(*task, unit).movePosition;
  EXPECT_NEAR(next.x, 0, 1e-4f);
  EXPECT_GE(next.y, 5);
  EXPECT_LE(next.y, 8);
  EXPECT_EQ(*Ask(*task, unit).movePosition, next) << "until it is there";
}

TEST_F(CastleMovesTest, WanderersStayNearWhomThePlayerSees) {
  struct Cameras : ICamerasController {
    bool IsVisible(Vec3 center, Vec3) const override { return center.x < edge; }
    float edge = 0;
  } cameras;
  Offer<ICamerasController>(cameras);
  Entity unit = AddUnitAt({0, 0}, kPlayer);
  Entity enemy = AddUnitAt({20, 0}, kEnemy);
  skill.Get<Targets>().SetTargets({enemy});
  for (int i = 0; i < 20; ++i) {
    cameras.edge = 0;
    const float away =
        Ask(*Create<ActionTask>(R"({ "type": "MoveRandomPoints" })"), unit).movePosition->Length();
    EXPECT_TRUE(away > 1.99f && away < 5.01f) << away;
    cameras.edge = 30;
    const TargetMoveData near = Ask(*Create<ActionTask>(R"({ "type": "MoveRandomPoints" })"), unit);
    EXPECT_EQ(near.entity, enemy);
    EXPECT_LE(std::abs(near.movePosition->x - 20), 3);
  }
}

TEST_F(CastleMovesTest, WanderersWhoseShotsReachFarGoOnWalking) {
  Entity unit = AddUnit(R"({
    "components": [{ "type": "Health", "value": 10 }, { "type": "MovementSpeed", "value": 2 }],
    "actionsOnMove": [{ "type": "MoveRandomPoints" }],
    "skills": [{ "components": [{ "type": "Range", "range": 10 }], "activationTriggers": [],
                 "executionConditions": [{ "type": "InRange" }], "actionsOnExecute": [], "actionsOnCancel": [] }] })",
                        {}, kPlayer);
  float farthest = 0;
  for (int i = 0; i < 40; ++i) {
    Tick(0.25f);
    farthest = std::max(farthest, GetPosition(unit).Length());
  }
  EXPECT_GT(farthest, 1);
}

constexpr const char* kEngaging = R"({ "type": "MoveToTargetLimitRadiusByCastle", "radius": 5 })";
constexpr const char* kHolding = R"({ "type": "MoveToTargetByRangeLimitRadiusByCastle", "radius": 5 })";

TEST_F(CastleMovesTest, GuardsStayNearTheCastleAndFallBackWhenHurt) {
  AddCastle();
  Entity guard = AddUnitAt({1, 0}, kPlayer);
  Entity enemy = AddUnitAt({10, 0}, kEnemy);
  skill.Get<Targets>().SetFixedTarget(enemy);
  time.delta = 0.25f;
  for (auto [kind, limit] : {std::pair(kEngaging, 3.0f), std::pair(kHolding, 5.0f)}) {
    auto task = Create<ActionTask>(kind);
    EXPECT_EQ(*Ask(*task, guard).movePosition, Vec3(limit, 0));
    guard.Get<Health>().AddValue(-1);
    for (int i = 0; i < 12; ++i) EXPECT_EQ(*Ask(*task, guard).movePosition, Vec3(2, 0)) << "to its wall";
    EXPECT_EQ(*Ask(*task, guard).movePosition, Vec3(limit, 0)) << "after three seconds";
  }

  // Inside the radius only the engaging one goes after its target.
  enemy.Get<Position>().value = {4, 0};
  EXPECT_FALSE(Ask(*Create<ActionTask>(kEngaging), guard).movePosition);
  EXPECT_EQ(*Ask(*Create<ActionTask>(kHolding), guard).movePosition, Vec3(2, 0)) << "not into the castle";
}

TEST_F(CastleMovesTest, GuardsPatrolWhenNobodyIsLeft) {
  AddCastle();
  Entity guard = AddUnitAt({3, 0}, kPlayer);
  Entity enemy = AddUnitAt({20, 0}, kEnemy);
  auto task = Create<ActionTask>(kHolding);
  EXPECT_EQ(*Ask(*task, guard).movePosition, Vec3(3, 0)) << "somebody may still come";
  enemy.Add<DeadTag>();
  const Vec3 post = *Ask(*task, guard).movePosition;
  EXPECT_GT(post.Length(), 1.99f);
  EXPECT_LT(post.Length(), 5.01f);
  guard.Get<Position>().value = post;
  EXPECT_EQ(*Ask(*task, guard).movePosition, post) << "and there it rests";
}

// The game's own units at its castle, of which only the wall is there. Nobody falls.
class OwnUnits final : public BattleTest {
 public:
  using BattleTest::kEnemy, BattleTest::kPlayer;

  OwnUnits() {
    wall.isLocked = true;
    Add("castle", {0, 0}, kPlayer).Add<MainCastleTag>();
  }
  Entity Add(const std::string& kind, Vec2 place, Side side) {
    return AddUnit(*The<BlueprintStore>().Load<UnitBlueprintData>("units/" + kind), place, side)
        .Replace(Health(1e6f));
  }
  // For how long it runs and gets nowhere, at most, while these seconds pass.
  float WatchRunningOnTheSpot(Entity unit, float seconds) {
    float longest = 0, current = 0;
    for (; seconds > 0; seconds -= kFrame) {
      const Vec3 before = GetPosition(unit);
      Tick(kFrame);
      const bool walks = Distance(before, GetPosition(unit)) > 0.2f * kFrame * ValueOf<MovementSpeed>(unit);
      current = unit.Has<MovingTag>() && !walks ? current + kFrame : 0;
      longest = std::max(longest, current);
    }
    return longest;
  }

 private:
  void TestBody() override {}
  static constexpr float kFrame = 1.0f / 30;
  engine::paths::Agent wall{location.ground, {}, {.radius = 1.1f}};
};

TEST(OwnUnitsTest, BossesStandBeforeTheCastleThatTheyStrike) {
  for (const char* kind : {"fire_priest", "glutton", "ice_king", "mirror_yeti", "mummy", "ogre", "pharaoh",
                           "wolf_lord", "yeti"}) {
    OwnUnits field;
    const Entity boss = field.Add(kind, {5, 0}, OwnUnits::kEnemy);
    for (Vec2 place : {Vec2{7, 3}, Vec2{8, -2}, Vec2{-6, 1}}) field.Add("goblin", place, OwnUnits::kEnemy);
    field.WatchRunningOnTheSpot(boss, 8);
    const Vec3 place = GetPosition(boss);
    EXPECT_EQ(field.WatchRunningOnTheSpot(boss, 12), 0) << kind;
    EXPECT_EQ(GetPosition(boss), place) << kind;
  }
}

TEST(OwnUnitsTest, GuardsWhoAwaitTheSameEnemyStandBesideEachOther) {
  OwnUnits field;
  field.Add("tower", {10, 0}, OwnUnits::kEnemy);
  std::vector<Entity> squires;
  for (Vec2 place : {Vec2{0, 3}, Vec2{0, -3}, Vec2{1, 4}, Vec2{1, -4}})
    squires.push_back(field.Add("squire", place, OwnUnits::kPlayer));
  field.WatchRunningOnTheSpot(squires[0], 6);
  for (Entity squire : squires) {
    EXPECT_EQ(field.WatchRunningOnTheSpot(squire, 2), 0);
    EXPECT_TRUE(squire.Has<IdleTag>());
    EXPECT_GT(GetPosition(squire).x, 1);
  }
}

TEST(OwnUnitsTest, ShootingHeroesWalkBetweenTwoWavesAndThenStand) {
  for (const char* kind : {"archer", "bomber", "healer", "wizard"}) {
    OwnUnits field;
    const Entity hero = field.Add(kind, {0, 0}, OwnUnits::kPlayer);
    for (int wave = 0; wave < 10; ++wave) {
      const Entity goblin = field.Add("goblin", {6, 0}, OwnUnits::kEnemy);
      field.WatchRunningOnTheSpot(hero, 4);
      hero.Get<Health>().AddValue(-1);
      EXPECT_LT(field.WatchRunningOnTheSpot(hero, 3), 0.2f) << kind << " hurt in wave " << wave;
      goblin.Add<Destroy>();
      EXPECT_LT(field.WatchRunningOnTheSpot(hero, 7), 0.2f) << kind << " after wave " << wave;
      EXPECT_TRUE(hero.Has<IdleTag>()) << kind << " still walks after wave " << wave;
    }
  }
}

}  // namespace
}  // namespace Tovaru::Game
