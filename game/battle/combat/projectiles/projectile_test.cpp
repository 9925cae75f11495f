/*
 * Plays small battles tick by tick to check where projectiles begin, how they fly and when they
 * end, then checks the ballistic formulas by themselves. Many tests add an archer and goblins,
 * tick until the shots filter sees a projectile and count ticks from there; such a loop ends only
 * if the archer has a target to shoot at. The archer's speed of 10 sets the numbers: a tick of
 * 0.125 seconds carries a straight shot 1.25 units.
 */
#include "game/battle/combat/projectiles/projectile.h"

#include "engine/core/loop.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/ballistics.h"
#include "game/battle/combat/targeting/target_points.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/timer.h"
#include "game/battle/testing/battle_world.h"
#include "game/battle/testing/headless_unit.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class ProjectileTest : public BattleTest {
 protected:
  // An archer that shoots once, whose arrow flies as the move action says.
  Entity AddArcher(const std::string& flight, const std::string& more = "") {
    // An empty flight leaves actionsOnMove empty. The text in more is pasted between two actions,
    // so it must end in a comma, and it runs before CreateProjectile, as a spawn position needs.
    // Power 10 takes a goblin from 100 to 90, and the cooldown of 99 outlasts each test.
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
  // 5 units at 1.25 a tick take four ticks: the one that ended the loop, these two, and the next,
  // in which the damage lands.
  Tick(0.125f, 2);
  EXPECT_EQ(goblin.Get<Health>().currentValue, 100);
  Tick(0.125f);
  EXPECT_EQ(goblin.Get<Health>().currentValue, 90);
  EXPECT_EQ(CountShots(), 0);
}

TEST_F(ProjectileTest, AShotEndsInABody) {
  AddArcher(R"({ "type": "Linear" })");
  Entity goblin = AddGoblin({2, 0});
  while (CountShots() == 0) Tick(0.05f);
  // The goblin's entity stays, but it can take no more damage, so HitCheck has to end the shot by
  // its arrival. 2 units at 0.5 a tick are four ticks, within the six given.
  goblin.Get<Health>().SetValue(0);
  Tick(0.05f, 6);
  ASSERT_TRUE(goblin.IsAlive());
  EXPECT_EQ(CountShots(), 0);
}

TEST_F(ProjectileTest, EveryFlightEndsAtItsTarget) {
  for (const char* flight :
       {R"({ "type": "Ballistic", "launchAngle": 45 })", R"({ "type": "Ballistic", "launchAngle": -80 })",
        R"({ "type": "LinearSinLimit" })",
        R"({ "type": "LinearAcceleration", "accelerationMax": 5, "stepCountMax": 3 })"}) {
    for (Vec2 place : {Vec2{5, 1}, Vec2{0, 8}, Vec2{0, 0}, Vec2{-19, 0}}) {
      Entity archer = AddArcher(flight);
      Entity goblin = AddGoblin(place);
      // Five seconds are ample for 19 units at speed 10. Exactly 90 afterwards means one hit, not
      // one in each frame.
      Tick(0.125f, 40);
      EXPECT_EQ(goblin.Get<Health>().currentValue, 90) << flight << place.x;
      EXPECT_EQ(CountShots(), 0) << flight << place.x;
      archer.Add<Components::Destroy>();
      goblin.Add<Components::Destroy>();
      Tick(0.125f);
    }
  }
}

TEST_F(ProjectileTest, AStraightShotGoesWithItsTarget) {
  AddArcher(R"({ "type": "Linear" })");
  Entity goblin = AddGoblin({15, 0});
  while (CountShots() == 0) Tick(0.125f);
  Tick(0.125f, 2);
  // The arrow has covered about 3.75 of 15 units by now, so arrival cannot be what ends it.
  goblin.Add<Components::Destroy>();
  Tick(0.125f, 2);
  EXPECT_EQ(CountShots(), 0);
}

TEST_F(ProjectileTest, AnArcEndsWhereItsTargetWas) {
  AddArcher(R"({ "type": "Ballistic", "launchAngle": 45 })");
  Entity goblin = AddGoblin({15, 0});
  while (CountShots() == 0) Tick(0.125f);
  Tick(0.125f, 2);
  goblin.Add<Components::Destroy>();
  Tick(0.125f, 2);
  // Unlike the straight shot, the arc is still flying two ticks after its target went; HitCheck
  // waits until it has reached the place.
  EXPECT_EQ(CountShots(), 1);
  Tick(0.125f, 40);
  EXPECT_EQ(CountShots(), 0);
}

TEST_F(ProjectileTest, AShotWithoutMoveActionsStays) {
  AddArcher("");
  AddGoblin({5, 0});
  Tick(0.125f, 20);
  ASSERT_EQ(CountShots(), 1);
  EXPECT_EQ(GetPosition(shots.First()), Vec3());
}

TEST_F(ProjectileTest, AShotMayBeginBesideItsUnit) {
  AddArcher("", R"({ "type": "CreateProjectileSpawnPosition", "fallAngle": 90, "offset": [0, 2] },)");
  AddGoblin({5, 0});
  while (CountShots() == 0) Tick(0.125f);
  EXPECT_LT(Distance(GetPosition(shots.First()), Vec3(-1, 2)), 1e-4f);
}

TEST_F(ProjectileTest, AShotBeginsOnTheSideThatThePictureFaces) {
  Entity archer = AddArcher("", R"({ "type": "CreateProjectileSpawnPosition" },)");
  Tick(0.125f);  // its view comes
  dynamic_cast<HeadlessUnit&>(*archer.Get<UnitController>().move).viewRotation = 90;
  // Added only now, because the skill does not execute without a target: no shot can leave before
  // the rotation is set.
  AddGoblin({5, 0});
  while (CountShots() == 0) Tick(0.125f);
  EXPECT_LT(Distance(GetPosition(shots.First()), Vec3(-1, 0)), 1e-4f);
}

TEST_F(ProjectileTest, LuckyArchersShootAtASecondTarget) {
  AddArcher("").Replace(BonusMultiShot{2});
  AddGoblin({5, 0});
  AddGoblin({6, 0});
  while (CountShots() == 0) Tick(0.125f);
  EXPECT_EQ(CountShots(), 2);
}

TEST_F(ProjectileTest, EachOfTwoShotsAtOnceMayBecomeABeam) {
  Entity archer = AddArcher("", R"({
    "type": "CreateBeam",
    "actions": [{ "type": "SelectTargets" }, { "type": "ChangeHealth", "changeStatType": "Subtract" }],
    "projectile": { "destroyConditions": [], "actionsOnMove": [{ "type": "Beam" }],
                    "skill": { "activationTriggers": [], "executionConditions": [], "actionsOnExecute": [],
                               "actionsOnCancel": [] } } },)");
  // Both the main and the bonus shot become beams in one frame. If the second target replaced the
  // first in CreateRebound, one goblin would stay at 100.
  archer.Replace(BonusMultiShot{2}).Get<Rebound>().ApplyEffect(Chance{1});
  const std::array goblins{AddGoblin({5, 0}), AddGoblin({6, 0})};
  Tick(0.125f, 10);
  for (Entity goblin : goblins) EXPECT_EQ(goblin.Get<Health>().currentValue, 90);
}

TEST_F(ProjectileTest, ADoubleAttackFollowsAfterItsMilliseconds) {
  Entity archer = AddArcher("").Replace(BonusDoubleAttack{.delay = 500, .percent = 1});
  archer.Replace(AniEventInfo{.point = {0, 3}});
  AddGoblin({5, 0});
  while (CountShots() == 0) Tick(0.125f);
  // ShootLater holds its own copy of the event, so the second shot must start from the bow even
  // though the archer has lost the component.
  archer.Remove<AniEventInfo>();
  for (int frame = 1; frame <= 6; ++frame) {
    The<engine::Loop>().Step(0.125f);
    Tick(0.125f);
    // 500 milliseconds are four steps of 0.125. Frames 4 and 5, at the boundary, are left open;
    // before them there is one shot, after them two.
    if (frame != 4 && frame != 5) EXPECT_EQ(CountShots(), frame < 4 ? 1 : 2) << frame;
  }
  for (Entity shot : shots) EXPECT_EQ(GetPosition(shot), Vec3(0, 3));  // from the bow, both of them
}

TEST_F(ProjectileTest, CirclingShotsSpreadEvenlyAroundTheCastle) {
  Entity castle = AddUnit(R"({
    "components": [{ "type": "Health", "value": 100 }, { "type": "Power", "value": 1 }],
    "skills": [{
      "components": [{ "type": "Range", "range": 5 }, { "type": "MovementSpeed", "value": 90 }],
      "activationTriggers": [], "executionConditions": [], "actionsOnCancel": [],
      "actionsOnExecute": [{ "type": "CreateCircleProjectile", "projectile": {
        "actionsOnMove": [{ "type": "Circle" }], "destroyConditions": [{ "type": "DontDestroy" }],
        "skill": { "activationTriggers": [], "executionConditions": [], "actionsOnExecute": [],
                   "actionsOnCancel": [] } } }]
    }] })",
                          {1, 0}, kPlayer);
  castle.Add<MainCastleTag>();
  Filter<CircleMoveComponent> circling(world);
  Tick(0.25f, 4);
  ASSERT_EQ(circling.Count(), 1u);
  const Entity skill = GetSkill(castle);
  // The upgrade reaches ApplyEffect, where 3.5 rounds to 4, so three join the first.
  skill.Get<Skill>().blueprint->actionsOnExecute->components[0]->Apply(skill, 3.5f);
  Tick(0, 3);
  ASSERT_EQ(circling.Count(), 4u);
  auto distanceTo = [&](float degrees) {
    const Vec2 place = BallisticUtils::GetRadiusPoint({1, 0}, 5, degrees * engine::kDegrees);
    return Distance(GetPosition(circling.First()).Flat(), place);
  };
  EXPECT_LT(distanceTo(90), 1e-4f);
  Tick(0.25f);
  // A quarter of a second at 90 degrees a second adds 22.5.
  EXPECT_LT(distanceTo(112.5f), 1e-4f);
  castle.Get<Health>().SetValue(0);
  Tick(0.25f, 3);
  EXPECT_EQ(circling.Count(), 0u);
}

TEST_F(ProjectileTest, WaitsBeginAnewOnceTheyAreOverOrCancelled) {
  Entity caster = AddEntity(), skill = AddSkill(caster);
  Filter<Timer> timers(world);
  const size_t before = timers.Count();
  auto wait = Create<ActionTask>(R"({ "type": "Delay", "time": 1 })");
  auto frames = Create<ActionTask>(R"({ "type": "DelayFrame", "frameCount": 2 })");
  std::string seconds, counted;
  for (int frame = 0; frame < 12; ++frame) {
    // Uncancelled, the wait begun at frame 0 would end at frame 4. The new one begins at frame 3
    // and ends at 7, after four ticks of 0.25.
    if (frame == 3) wait->Cancel(caster, skill, world);
    // Frame 6 had already been counted; the cancel forgets it, so the next end comes at frame 9
    // and not at 8.
    if (frame == 7) frames->Cancel(caster, skill, world);
    seconds += wait->Execute(caster, skill, world) ? '!' : '.';
    counted += frames->Execute(caster, skill, world) ? '!' : '.';
    Tick(0.25f);
  }
  EXPECT_EQ(seconds, ".......!....");
  EXPECT_EQ(counted, "..!..!...!..");
  // The wait begun at frame 8 is still open, and its timer goes with the caster.
  EXPECT_EQ(timers.Count(), before + 1);
  caster.Add<Components::Destroy>();
  Tick(0.25f);
  EXPECT_EQ(timers.Count(), before);
}

TEST_F(ProjectileTest, ComponentsComeToTheTargetsAndGo) {
  Entity goblin = AddGoblin({5, 0}), skill = AddSkill(goblin);
  for (auto [operation, stops] : {std::pair("Create", true), {"Delete", false}}) {
    // The empty entity stands first to check that ForEach passes over it and still reaches the
    // goblin.
    skill.Replace(SelectedTargets{{Entity(), goblin}});
    Create<ActionTask>(
        engine::Format(
            R"({{ "type": "ChangeComponents", "operation": "{0}", "components": [{{ "type": "CannotMove" }}] }})",
            operation))
        ->Execute(goblin, skill, world);
    EXPECT_EQ(goblin.Has<StopMoveTag>(), stops);
  }
}

TEST_F(ProjectileTest, SkillsAreShownWhereTheirUnitIs) {
  using namespace TargetPointExtensions;
  Entity goblin = AddGoblin({5, 0});
  Tick(0.25f);
  Entity skill = AddEntity().Replace(Invoker{goblin});
  EXPECT_EQ(GetUnitView(skill), goblin.Get<UnitController>().view);
  EXPECT_EQ(GetTargetPosition(skill, TargetPointType::Hit), Vec2(5, 0));
  EXPECT_THROW(GetUnitView(AddEntity()), std::logic_error);
}

TEST(BallisticsTest, ArcsReachWhatTheirSpeedAllows) {
  using namespace BallisticUtils;
  const Vec3 here, there{10, 0, 0};
  // The sine of twice the angle is 9.81 * 10 / (10 * 10) = 0.981, which gives 39.41 degrees; the
  // high arc is 90 minus that.
  EXPECT_NEAR(CalculateBallisticFireAngle(here, there, 10, BallisticArcHeight::UseLow), 39.41f, 0.01f);
  EXPECT_NEAR(CalculateBallisticFireAngle(here, there, 10, BallisticArcHeight::UseHigh), 50.59f, 0.01f);
  EXPECT_NEAR(CalculateBallisticFlightTime(here, there, 10, 39.41f), 1.294f, 0.001f);
  // At speed 5 that sine would have to be 3.92, so no arc reaches the target: the angle is NaN and
  // the fire vector zero.
  EXPECT_TRUE(std::isnan(CalculateBallisticFireAngle(here, there, 5, BallisticArcHeight::UseLow)));
  EXPECT_EQ(CalculateBallisticFireVectorFromVelocity(BallisticArcHeight::UseLow, here, there, 5), Vec3());
  EXPECT_EQ(CalculateBallisticFireAngle(here, {0, -3, 0}, 5, BallisticArcHeight::UseLow), -90);
  EXPECT_EQ(CalculateLinearFlightTime(here, there, 5, 0), 2);
  EXPECT_EQ(GetVectorsAngle({}, {0, -1}), -90);
}

}  // namespace
}  // namespace Tovaru::Game
