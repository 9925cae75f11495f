/*
 * Plays small staged battles frame by frame and checks what the unit views show: dressing,
 * turning, attacks, deaths, bars, defenders and click targets. Units are described as JSON, put on
 * the stage, and then the clock is moved on with Step, Play or a wait for a condition before the
 * state of the view or the components is read. Results show up only after frames have run, so the
 * number and order of these calls are part of what is tested. Views go back to a pool when their
 * unit leaves, and some tests count on the next unit getting the same one. The last test runs a
 * whole fight twice and compares the two as text.
 */
#include "engine/core/clock.h"
#include "engine/render/window.h"
#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/testing/staged_battle.h"
#include "game/battle/view/animation/animation_events.h"
#include "game/battle/view/units/defenders.h"
#include "game/battle/view/units/unit_controller.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using namespace Animation;
using engine::Object;

// A goblin that does nothing by itself, with further components and members.
std::string Figure(const std::string& components = "", const std::string& members = "") {
  // The components land inside the open array, so the text has to begin with a comma; the members
  // follow the closed array and need their own leading comma too.
  return R"({ "id": "figure", "components": [{ "type": "SkeletonAsset", "data": "goblin" },
    { "type": "Health", "value": 1000 }, { "type": "Power", "value": 10 })" +
         components + "]" + members + "}";
}

// Its attack lasts 0.75 s and has its event at 0.3 s.
std::string Fighter(const std::string& skill, float cooldown) {
  // The cooldown gets in as an override of the field "time" of whatever in the skill has the id
  // "pace", so the skill given has to contain such an id for the cooldown to have effect.
  return R"({ "id": "fighter", "components": [{ "type": "SkeletonAsset", "data": "hero" },
    { "type": "Health", "value": 100 }, { "type": "Power", "value": 10 }], "actionsOnMove": "lists/approach",
    "skills": [")" +
         skill + R"("], "overrides": [{ "id": "pace", "field": "time", "value": )" +
         std::to_string(cooldown) + "}] }";
}

// Reaches from an entity to the scene object behind it, and from there to the picture. The static
// helpers read components without asking whether they are there, so the unit must already have its
// view.
class UnitViewsTest : public StagedBattleTest {
 protected:
  static Object& ObjectOf(Entity unit) { return *unit.Get<UnitController>().view->SceneObject(); }
  static const UnitViewState& StateOf(Entity unit) {
    return ObjectOf(unit).Get<UnitViewController>().ViewState();
  }
  // Gives the entry of track 0 on the skeleton shown now. Tests compare these entries by identity:
  // the same entry means that the animation went on, another one that it was started anew.
  static auto TrackOf(Entity unit) { return StateOf(unit).Shown().player->State().Current(0); }
  static float HealthOf(Entity unit) { return unit.Get<Health>().currentValue; }
  static Entity DefendersOf(Entity building) { return building.Get<GroupRigObject>().attachEntity; }
  static Vec2 ArmOf(Entity unit) { return unit.Get<SkeletonPointsData>().points->GetPosition("arm"); }

  // Returns as soon as the type is the current one, even if it began long ago. To catch the start
  // of a new attack, wait for Idle first and then for Attack.
  void WaitFor(Entity unit, AnimationType type) {
    driver.WaitUntil([&] { return ViewOf(unit).CurrentAnimationType() == type; }, "an animation");
  }
  // Measures in unscaled time, so a changed time scale does not stretch the result. Some tests
  // ignore the result and use it just to wait.
  float SecondsUntil(const std::function<bool()>& condition) {
    const double start = The<engine::Clock>().UnscaledTime();
    driver.WaitUntil(condition, "what the test waits for");
    return float(The<engine::Clock>().UnscaledTime() - start);
  }
  // The blow comes from a skill of the unit itself, and the damage is passed as a positive number
  // and negated here. The step lets the systems apply it, so callers may look at the outcome at
  // once.
  void Hurt(Entity unit, float damage) {
    AddSkill(unit).Replace(CreateChangeHealth{{{unit, -damage}}});
    Step();
  }

  Filter<ProjectileTag> shots{world};
};

// ---- Coming and going ----

TEST_F(UnitViewsTest, AViewIsDressedInFourFramesAndThenFadesIn) {
  // The unit is added by AddUnit and not staged, so that the test can watch the frames in which
  // its view is still being made. Preloading first keeps loading time out of the count.
  const auto& kind = Kind(Figure());
  Preload(kind, kEnemy);
  const Entity unit = AddUnit(kind, {1, 2}, kEnemy);
  // Init and SetSkin take two frames each, and the root stays inactive during these four. It is
  // switched on in the fifth, together with Idle.
  for (FSMState state :
       {FSMState::Init, FSMState::Init, FSMState::SetSkin, FSMState::SetSkin, FSMState::Idle}) {
    Step();
    EXPECT_EQ(CurrentStateOf(unit)->FsmState(), state);
    EXPECT_EQ(ViewOf(unit).RenderRoot()->IsActive(), state == FSMState::Idle);
  }
  // The view has become active but is still nearly transparent: a figure must not pop up at full
  // strength.
  EXPECT_LT(ViewOf(unit).GetColor().a, 0.2f);
  Play(0.5f);
  EXPECT_EQ(ViewOf(unit).GetColor(), engine::kWhite);
  // The unit stands at y = 2, which gives a depth of 0.02.
  EXPECT_FLOAT_EQ(ViewOf(unit).RenderRoot()->Depth(), 0.02f);
}

TEST_F(UnitViewsTest, AViewComesBackFromItsPoolAsGoodAsNew) {
  const Entity first = Stage(Figure(), {0, 0}, kEnemy);
  // The address is kept to recognise the object later. It may be compared even after the first
  // unit has died, because the pool keeps the object.
  const Object* object = &ObjectOf(first);
  Hurt(first, 1000);
  SecondsUntil([&] { return !first.IsAlive(); });

  // Stands elsewhere than the first, so a position left over from the earlier use would be
  // noticed, as would the colour or the animation of its death.
  const Entity second = Stage(Figure(), {2, 0}, kEnemy);
  Play(0.5f);
  EXPECT_EQ(&ObjectOf(second), object);
  EXPECT_EQ(ViewOf(second).GetColor(), engine::kWhite);
  EXPECT_EQ(ViewOf(second).RenderRoot()->Position().Flat(), (Vec2{2, 0}));
  EXPECT_EQ(TrackOf(second)->animation->name, "idle_1");

  second.Destroy();  // without a word to the systems
  Step();
  EXPECT_FALSE(object->IsActive());
  // One view served both units, and it is still counted after the second one vanished.
  EXPECT_EQ(Preloaded().UnitsView().CountViews(), 1u);
}

TEST_F(UnitViewsTest, WhoGoesWhileHisLookLoadsTakesNoView) {
  // Holding the asset keeps the load open for as long as the test likes, so the unit is certain to
  // be leaving before its look arrives. When the load then ends, it must not make a view for a
  // unit that has gone.
  The<engine::AssetGate>().Hold("goblin");
  const Entity unit = AddUnit(Kind(Figure()), {0, 0}, kEnemy);
  Step(5);
  unit.Add<Destroy>();
  The<engine::AssetGate>().Release("goblin");
  Step(20);
  EXPECT_EQ(Preloaded().UnitsView().CountViews(), 0u);
}

TEST_F(UnitViewsTest, AViewIsTriedTwiceAndThenItsUnitLeaves) {
  log.AllowError("");
  // Fails a single load, so the second try for the lucky unit succeeds. The look of the other one
  // fails both times, and its unit is removed rather than left on the field without a picture.
  The<engine::AssetGate>().FailNext("goblin_back");
  const Entity lucky = AddUnit(Kind(Figure()), {0, 0}, kEnemy);
  const Entity lost =
      AddUnit(R"({ "components": [{ "type": "SkeletonAsset", "data": "ghost" }] })", {}, kEnemy);
  Play(1);
  EXPECT_TRUE(lucky.Has<UnitController>());
  EXPECT_FALSE(lost.IsAlive());
}

TEST_F(UnitViewsTest, EachSideWearsItsSkin) {
  const Entity own = Stage(Fighter("skills/blow", 1), {-20, 0}, kPlayer);
  EXPECT_EQ(StateOf(own).Shown().player->Skeleton().SkinName(), "");
  // The first unit has to be gone before the second is staged, or its view would not be free for
  // use again. The count of 1 below shows that the same view changed from one skin to the other.
  own.Add<Destroy>();
  Step();
  const Entity other = Stage(Fighter("skills/blow", 1), {0, 0}, kEnemy);
  EXPECT_EQ(StateOf(other).Shown().player->Skeleton().SkinName(), "red");
  EXPECT_EQ(Preloaded().UnitsView().CountViews(), 1u);
}

// ---- Walking and turning ----

TEST_F(UnitViewsTest, AUnitRunsToItsTargetStrikesAndRests) {
  // The goblin starts 5 away from its victim, up and to the right of it, so it has to run and
  // looks left and down on its way.
  const Entity victim = Stage(Figure(), {0, 0}, kPlayer), goblin = Stage("units/goblin", {4, 3}, kEnemy);
  WaitFor(goblin, AnimationType::Run);
  Play(0.5f);
  EXPECT_EQ(StateOf(goblin).currentDirection, UnitDirection::LeftBottom);
  WaitFor(goblin, AnimationType::Attack);
  EXPECT_LT(ObjectOf(goblin).Position().Flat().Length(), 2);
  // The animation has begun but its event has not come yet, so no damage is done. By the time the
  // goblin rests again, the blow has landed.
  EXPECT_EQ(HealthOf(victim), 1000);
  WaitFor(goblin, AnimationType::Idle);
  EXPECT_LT(HealthOf(victim), 1000);
}

TEST_F(UnitViewsTest, ATurnMirrorsOrChangesTheSkeletonAndThenHolds) {
  const Entity unit = Stage(Figure(), {0, 0}, kEnemy), sight = AddEntity();
  // Moves one and the same target about by replacing its position, and gives the view a frame to
  // react.
  auto lookAt = [&](Vec2 point) {
    unit.Get<UnitController>().view->SetTarget(sight.Replace(Position{point}));
    Step();
  };
  lookAt({1, -1});
  const auto track = TrackOf(unit);
  EXPECT_EQ(StateOf(unit).Shown().player->Skeleton().scale.x, 1);
  lookAt({-1, -1});
  EXPECT_EQ(StateOf(unit).Shown().player->Skeleton().scale.x, -1);
  // Left and right share a skeleton and differ in the sign of its x scale, so the running
  // animation must not restart.
  EXPECT_EQ(TrackOf(unit), track) << "it goes on";

  lookAt({-1, 1});
  // Up and down need the other skeleton, and this turn comes about a second after the last one
  // rather than at once. Such a hold keeps a figure from flickering between two directions.
  EXPECT_NEAR(SecondsUntil([&] { return StateOf(unit).currentRender == RenderDirectionType::Back; }), 1,
              0.05);
  EXPECT_EQ(TrackOf(unit)->animation->name, "idle_2");
  EXPECT_FALSE(StateOf(unit).skeletons[0].player->IsActive());

  // Moves the camera 100 to the side, so the unit is no longer seen. Although two seconds are more
  // than the hold, the direction stays what it was.
  camera->GetObject().SetPosition({100, 0});
  lookAt({1, 1});
  Play(2);
  EXPECT_EQ(StateOf(unit).currentDirection, UnitDirection::LeftTop) << "out of view nobody turns";
}

TEST_F(UnitViewsTest, FrozenUnitsStandStillAndShiftedOnesKeepTheirOwnPace) {
  const Entity frozen = Stage(Figure(), {0, 0}, kEnemy), shifted = Stage(Figure(), {2, 0}, kEnemy);
  frozen.Add<IceBlock>().Add<SetColorTag>();  // the ice tints it, which takes one frame
  Play(0.1f);
  shifted.Replace(TimeScaleOffset{1, 2});
  // Both times are read after the components are in place, so what follows is the effect of ice
  // and offset alone. In one second the frozen track must not move at all, while the shifted one
  // advances by 0.25 s.
  const float frozenAt = TrackOf(frozen)->Time(), shiftedAt = TrackOf(shifted)->Time();
  Play(1);
  EXPECT_EQ(TrackOf(frozen)->Time(), frozenAt);
  EXPECT_NEAR(TrackOf(shifted)->Time() - shiftedAt, 0.25, 0.001);
}

TEST_F(UnitViewsTest, IceEndsTheFlashOfTheLastBlowAndKeepsItsTintUnderTheNext) {
  const Entity unit = Stage(Figure(), {0, 0}, kEnemy);
  Play(1);  // until it has faded in
  Hurt(unit, 1);
  // The flash takes nearly all green out of the picture, so a low green value is the sign of it
  // here and in the tests below.
  EXPECT_LT(StateOf(unit).GetColor().g, 0.1f);
  unit.Add<IceBlock>();
  Step();
  // The flash is ended by the ice within one frame and does not run out by itself, or the red
  // would stay on a unit that stands still.
  EXPECT_EQ(StateOf(unit).GetColor(), engine::kWhite);

  const Color tint{0.7f, 0.9f, 1, 1};
  ViewOf(unit).SetColor(tint);
  Hurt(unit, 1);
  // With the ice still on, a new blow leaves the given tint as it is.
  EXPECT_EQ(StateOf(unit).GetColor(), tint);
}

// ---- Striking ----

TEST_F(UnitViewsTest, AnAttackIsFittedToAShortCooldown) {
  Stage(Figure(), {1, 0}, kEnemy);
  // With a cooldown of 0.5 s the attack of 0.75 s runs at speed 3 and takes 0.25 s, half of the
  // cooldown. With 2 s it fits as it is and keeps its speed of 1: a long cooldown does not slow it
  // down.
  for (const auto& [cooldown, speed] : {std::pair(0.5f, 3.0f), std::pair(2.0f, 1.0f)}) {
    const Entity fighter = Stage(Fighter("skills/blow", cooldown), {0, 0}, kPlayer);
    WaitFor(fighter, AnimationType::Attack);
    EXPECT_FLOAT_EQ(StateOf(fighter).Shown().player->State().timeScale, speed);
    fighter.Add<Destroy>();
  }
}

TEST_F(UnitViewsTest, AShotLeavesTheArmAFrameAfterItsEventUnlessTheShooterDies) {
  Stage(Figure(), {4, -1}, kEnemy);
  const Entity archer = Stage(Fighter("skills/bow_shot", 2), {0, 0}, kPlayer);
  WaitFor(archer, AnimationType::Attack);
  SecondsUntil([&] { return TrackOf(archer)->Time() >= 0.3f; });
  // The arm is read in the frame of the event, since the shot appears one frame later but has to
  // start from this very point.
  const Vec2 arm = ArmOf(archer);
  EXPECT_TRUE(shots.IsEmpty());
  Step();
  ASSERT_EQ(shots.Count(), 1u);
  EXPECT_EQ(shots.First().Get<Position>().value.Flat(), arm);
  EXPECT_GT(arm.x, 0.3f) << "towards its target";

  WaitFor(archer, AnimationType::Idle);
  WaitFor(archer, AnimationType::Attack);
  // Waits until the shots of the first attack have gone, so that any shot seen afterwards could
  // only come from the second. The archer then loses all of his 100 health before the event of
  // that attack.
  SecondsUntil([&] { return shots.IsEmpty(); });
  Hurt(archer, 100);
  SecondsUntil([&] { return !archer.IsAlive() || !shots.IsEmpty(); });
  EXPECT_TRUE(shots.IsEmpty());
}

TEST_F(UnitViewsTest, NoBlowIsLostOrDoubledOnSlowFrames) {
  const Entity victim = Stage(Figure(), {1, 0}, kEnemy);
  const Entity fighter = Stage(Fighter("skills/blow", 2), {0, 0}, kPlayer);
  // A step of 0.3 s becomes 0.9 s of battle, longer than the whole attack of 0.75 s, so the event
  // and the end of the animation are met together.
  The<engine::Clock>().SetTimeScale(3);
  int attacks = 0;
  std::shared_ptr<engine::skeletal::TrackEntry> last;
  while (attacks < 5) {
    program.Step(0.3f);  // event and end come in one frame
    // Counts an attack when its track entry differs from the one seen last. Because last shares
    // ownership of the old entry, a new one cannot turn up at the same address and be missed.
    if (CurrentAnimationOf(fighter) == AnimationType::Attack &&
        std::exchange(last, TrackOf(fighter)) != TrackOf(fighter))
      ++attacks;
  }
  // One more frame lets the fifth blow land. Five blows of power 10 take 1000 down to 950; a lost
  // or doubled one would show as 960 or 940.
  program.Step(0.3f);
  EXPECT_EQ(HealthOf(victim), 950);
}

TEST_F(UnitViewsTest, ASkillDoesNotWaitForAnEventThatCannotCome) {
  const Entity unit = Stage(Figure(), {0, 0}, kEnemy), skill = AddSkill(unit);
  // In the first case the animation has no event of that name; in the second the event exists, but
  // the animation is played as a sub-animation with a repeat count of 0. Either would block the
  // skill for good if it waited for the event alone.
  for (
      const char* animation : {
          R"("animationEvents": [{ "type": "AnimationEvent", "eventKey": "no such event" }])",
          R"("subAnimation": true, "repeatCount": 0, "animationEvents": [{ "type": "AnimationEvent", "eventKey": "hit" }])",
      }) {
    const auto task = Create<ActionTask>(R"({ "type": "PlayAnimation", "aniType": "Attack", )" +
                                         std::string(animation) + "}");
    // Execute is asked again each frame until it says that it is done, as a running skill would
    // do. Afterwards no wait may be left in the listener.
    EXPECT_LT(SecondsUntil([&] { return task->Execute(unit, skill, world); }), 1.5f);
    EXPECT_FALSE(unit.Get<EventTaskListener>().IsWaitEvent());
  }
}

TEST_F(UnitViewsTest, AllNumberedEventsOfAFrameReachTheirSkill) {
  const Entity unit = Stage(Figure(), {0, 0}, kEnemy), skill = AddSkill(unit);
  const auto task = Create<ActionTask>(R"({ "type": "PlayAnimation", "aniType": "Idle", "animationEvents": [
    { "type": "AnimationEvent", "eventKey": "shot", "count": 2,
      "actionsOnEvent": [{ "type": "SummonUnitTutorial", "unit": "units/wolf" }] }] })");
  EXPECT_FALSE(task->Execute(unit, skill, world));
  const AnimationType idle = AnimationType::Idle;
  // With a count of 2 the task waits for "shot-0" and "shot-1". The repeated "shot-0" must not
  // summon a further wolf and "step" is none of its events, so two wolves and the unit itself make
  // 3.
  unit.Replace(AnimationEvent{{{idle, "shot-0"}, {idle, "shot-0"}, {idle, "shot-1"}, {idle, "step"}}});
  Step();
  EXPECT_TRUE(task->Execute(unit, skill, world));
  EXPECT_EQ(Filter<UnitTag>(world).Count(), 3u);
}

// ---- The machine ----

TEST_F(UnitViewsTest, TheMachineHoldsReturnsAndResets) {
  const Entity unit = Stage(Figure(), {0, 0}, kEnemy);
  unit.Remove<NotPerfectAvoidanceTag>();  // so that standing does not end its run
  const FSMSwitchService machine(unit);
  // While the machine is held, a switch asked for is kept and not dropped: the unit idles through
  // five frames and starts to run only after Continue.
  machine.Hold();
  machine.SwitchStateStack(FSMState::X, FSMState::Run);
  Step(5);
  EXPECT_EQ(CurrentAnimationOf(unit), AnimationType::Idle);
  machine.Continue();
  Step(2);
  EXPECT_EQ(CurrentAnimationOf(unit), AnimationType::Run);
  // Goes back to the state from before the run, which the stacked switch had remembered.
  machine.Return();
  Step(2);
  EXPECT_EQ(CurrentAnimationOf(unit), AnimationType::Idle);

  ViewOf(unit).PlayAnimation(AnimationType::Attack, 3, -1, false, true, false);
  // Put into the listener by hand, so that there is surely a wait for Reset to cancel. Without
  // that, whoever waits for the event would go on waiting for an animation that has been dropped.
  const auto waiting = std::make_shared<EventTask>(0, AnimationType::Attack, "hit");
  unit.Get<EventTaskListener>().eventsTasks = {waiting};
  Step(5);
  machine.Reset();
  EXPECT_TRUE(waiting->isCanceled);
  EXPECT_FALSE(machine.HasFSMAutoNext());
  EXPECT_EQ(unit.Get<FSMStateComponent>().currentState, FSMState::X);
}

// ---- Falling ----

TEST_F(UnitViewsTest, EachKindOfDeathHasItsFallAndItsEnd) {
  // What is added to the figure, whose side it is on, and the outcome: whether the fall throws it
  // away from its place, whether it can still be seen after 0.4 s, and whether its end waits for
  // the death animation.
  struct Case {
    std::string components;
    Side side;
    bool isThrown, isSeenAtFirst, waitsForAnimation;
  };
  // Left open on purpose: each case adds the name of its fall and the closing brace.
  const std::string atOnce = R"(, { "type": "DeathEffectData", "isPlayDeadAnimation": false, "typeDeath": )";
  for (const Case& each : std::vector<Case>{
           {"", kEnemy, true, true, true},
           {"", kPlayer, false, true, true},
           {R"(, { "type": "BossTag" })", kEnemy, false, true, true},
           {atOnce + R"("BoomToDeadState" })", kEnemy, false, false, false},
           {atOnce + R"("NoSuchFall" })", kPlayer, false, true, false},
       }) {
    SCOPED_TRACE(each.components);
    const Entity unit = Stage(Figure(each.components), {0, 0}, each.side);
    Play(0.5f);
    // Asked while the unit is alive, because its view is gone by the time the number is needed.
    const float animation = ViewOf(unit).GetAnimationDuration(AnimationType::Death);
    Hurt(unit, 1000);
    Play(0.4f);
    EXPECT_EQ(ViewOf(unit).RenderRoot()->Position().Flat().Length() > 0.3f, each.isThrown);
    EXPECT_EQ(ViewOf(unit).GetColor().a > 0, each.isSeenAtFirst);
    // The 0.4 s already played count as well. A death that waits for its animation ends 2 s after
    // it, so one of 1 s would take 3 s in all; the others end after 1 s whatever the length of the
    // animation.
    EXPECT_NEAR(0.4f + SecondsUntil([&] { return !unit.IsAlive(); }),
                each.waitsForAnimation ? animation + 2 : 1, 0.1);
  }
}

// ---- Bars ----

TEST_F(UnitViewsTest, TheHealthBarFollowsAHitAndItsBackTrails) {
  const Entity unit = Stage(Figure(), {0, 0}, kEnemy);
  // The bar is hidden until the first hit, so the search has to take in inactive objects.
  Object& health = ObjectOf(unit).FindBelow<UnitHealthController>(true)->GetObject();
  // The share of the full width of 2.4 that a bar takes up now.
  auto share = [&](const char* bar) {
    return health.Child(bar)->Get<engine::SpriteRenderer>().Size().x / 2.4f;
  };
  EXPECT_FALSE(health.IsActive());
  Hurt(unit, 400);
  Play(0.22f);
  EXPECT_TRUE(health.IsActive());
  EXPECT_FLOAT_EQ(share("Bar"), 0.6f);
  // The bar is placed by its centre, so it has to move left as it shrinks. At 0.6 it is 1.44 wide,
  // 0.96 less than when full, and half of that is 0.48; its left end stays at -1.2.
  EXPECT_FLOAT_EQ(health.Child("Bar")->LocalPosition().x, -0.48f);
  Play(0.55f);
  // At 0.77 s after the hit the back bar is still full, although the front one has long arrived.
  // By 1.13 s it has caught up.
  EXPECT_FLOAT_EQ(share("BackBar"), 1);
  Play(0.36f);
  EXPECT_FLOAT_EQ(share("BackBar"), 0.6f);
  player.isBattle = false;
  Step();
  EXPECT_FALSE(health.IsActive());
}

TEST_F(UnitViewsTest, TheLifetimeBarRunsDown) {
  const Entity unit = AddUnit(Kind(Figure()), {0, 0}, kEnemy).Replace(Lifetime{4});
  unit.Get<Lifetime>().CreateTimer(unit, world);
  Play(2);
  const Object& slider = *ObjectOf(unit).FindBelow<UnitLifetimeController>()->GetObject().Child("Slider");
  // Half of the 4 s have passed. The slider shrinks to 0.5 and moves left by half of what it lost,
  // 0.25, which keeps its left end in place.
  EXPECT_NEAR(slider.Scale().x, 0.5, 0.03);
  EXPECT_NEAR(slider.LocalPosition().x, -0.25, 0.02);
  Play(2.2f);
  EXPECT_FALSE(slider.IsActive());
}

// ---- Defenders ----

// Shoots at whatever stands near.
std::string Building(const std::string& look, const std::string& slot) {
  // The look picks the skeleton and the slot decides how the defenders are attached; everything
  // else is the same for castle and tower.
  return R"({ "id": "building", "skills": ["skills/bow_shot"], "actionsOnMove": "lists/approach", "components": [
    { "type": "SkeletonAsset", "data": ")" +
         look + R"(" }, { "type": "Health", "value": 100 },
    { "type": "Power", "value": 1 }, { "type": ")" +
         slot + R"(", "idRig": "defenders", "rigData": "units/defender" }] })";
}
const std::string kCastle = Building("castle", "CastleEquipSlotUnitRig");

TEST_F(UnitViewsTest, DefendersShootForTheirBuildingFlashWithItAndFallWithIt) {
  Stage(Figure(), {5, -3}, kEnemy);
  for (const std::string& kind : {kCastle, Building("tower", "TowerEquipSlotUnitRig")}) {
    const Entity building = Stage(kind, {0, 0}, kPlayer), defenders = DefendersOf(building);
    EXPECT_LT(SecondsUntil([&] { return !shots.IsEmpty(); }), 1);
    // The building owns the skill, yet the shot has to start at the arm of the defenders, who are
    // a unit of their own with their own skeleton.
    EXPECT_LT(Distance(shots.First().Get<Position>().value.Flat(), ArmOf(defenders)), 0.2f);
    EXPECT_GT(ObjectOf(defenders).Position().y, ViewOf(building).RenderRoot()->Position().y + 0.9f);

    const auto parts = StateOf(building).Shown().player->GetObject().AllBelow<engine::SkeletonRenderer>();
    ASSERT_EQ(parts.size(), 3u) << "the whole, and its two parts";
    // The building is drawn in two parts with the defenders sorted between them, so its depth
    // values have to enclose theirs.
    EXPECT_GT(parts[1]->GetObject().Depth(), ViewOf(defenders).RenderRoot()->Depth());
    EXPECT_LT(parts[2]->GetObject().Depth(), ViewOf(defenders).RenderRoot()->Depth());

    Play(0.5f);
    Hurt(building, 100);
    // Only the building was hit, but both flash.
    for (Entity each : {building, defenders}) EXPECT_LT(StateOf(each).GetColor().g, 0.1f);
    Play(1.5f);
    EXPECT_EQ(StateOf(building).GetColor(), engine::kWhite) << "its ruins stay to be seen";
    SecondsUntil([&] { return !building.IsAlive(); });
    EXPECT_FALSE(defenders.IsAlive());
  }
}

TEST_F(UnitViewsTest, AHitPushesOnlyThePictureBackAndNoBuilding) {
  // The attacker stands at smaller x than the victim, so the push goes towards greater x.
  const Entity victim = Stage(Figure(), {30, 0}, kEnemy), castle = Stage(kCastle, {0, 0}, kPlayer);
  const Entity attacker = Stage(Figure(), {20, 0}, kPlayer);
  const auto recoilOf = [](Entity unit) { return StateOf(unit).Shown().player->DrawOffset(); };
  const Vec2 seenAt = ViewOf(victim).GetSize().Center();
  AddSkill(attacker).Replace(CreateChangeHealth{{{victim, -1}, {castle, -1}}});
  Step();
  EXPECT_GT(recoilOf(victim).x, 0.05f);
  // The recoil is a mere offset in drawing. Whatever relies on the size of the view, such as
  // things placed by it, must not shake with each hit.
  EXPECT_EQ(ViewOf(victim).GetSize().Center(), seenAt);
  EXPECT_EQ(recoilOf(castle), Vec2());
  Play(0.3f);
  EXPECT_EQ(recoilOf(victim), Vec2());

  Hurt(victim, 1);
  EXPECT_EQ(recoilOf(victim), Vec2()) << "by himself, as by poison";
}

TEST_F(UnitViewsTest, WhoIsHitLastDoesNotStayRedAndPushedBackAfterTheBattle) {
  const Entity victim = Stage(Figure(), {3, 0}, kEnemy), attacker = Stage(Figure(), {0, 0}, kPlayer);
  Play(1);  // until they have faded in
  AddSkill(attacker).Replace(CreateChangeHealth{{{victim, -1}}});
  Step();
  // Both groups of systems stop one frame after the hit, in the middle of flash and recoil. These
  // have to run out without them, or the victim would stay red and out of place.
  systems->SetBattleSystemsState(false);
  systems->SetPreBattleSystemsState(false);
  Play(1);
  EXPECT_EQ(StateOf(victim).GetColor(), engine::kWhite);
  EXPECT_EQ(StateOf(victim).Shown().player->DrawOffset(), Vec2());
}

TEST_F(UnitViewsTest, DefendersFaceTheirTargetBetweenShotsAndThePlayerOnceItHasGone) {
  const Entity victim = Stage(Figure(), {-2, 3}, kEnemy);
  const Entity defenders = DefendersOf(Stage(kCastle, {0, 0}, kPlayer));
  WaitFor(defenders, AnimationType::Attack);
  // 200 frames reach over the pauses between shots, and checking each one would catch even a
  // single frame in which they look away.
  for (int frame = 0; frame < 200; ++frame) {
    ASSERT_EQ(StateOf(defenders).currentDirection, UnitDirection::LeftTop) << frame;
    Step();
  }
  victim.Add<Destroy>();
  Play(3);
  EXPECT_EQ(StateOf(defenders).currentDirection, UnitDirection::RightBottom);
  // About 12 away, up and to the left. If the defenders took notice of it they would turn to
  // LeftTop again.
  Stage(Figure(), {-8, 9}, kEnemy);
  Play(3);
  EXPECT_EQ(StateOf(defenders).currentDirection, UnitDirection::RightBottom) << "that one is far off";
}

TEST_F(UnitViewsTest, ACastleGoesOnShootingWheneverItOrItsDefendersChangeTheirLook) {
  const Entity victim = Stage(Figure(), {3, -3}, kEnemy), castle = Stage(kCastle, {0, 0}, kPlayer);
  // The change of look comes this many frames after an attack has begun, to hit it at different
  // stages, and once for the building and once for its defenders.
  for (int frames : {0, 1, 2, 3, 10}) {
    for (bool isOwn : {true, false}) {
      WaitFor(castle, AnimationType::Idle);
      WaitFor(castle, AnimationType::Attack);
      Step(frames);
      // Even and odd counts take turns, so no round asks for the look that is already worn: the
      // castle goes gold, plain, gold, plain, gold.
      const std::string look = isOwn        ? frames % 2 ? "castle" : "castle_gold"
                               : frames % 2 ? "archer"
                                            : "healer";
      if (isOwn) {
        // Nobody waits for the result here; the 1.5 s played below give the change time to finish
        // while the battle goes on.
        Units().ChangeLook(castle, look, nullptr).Forget();
      } else {
        player.battle->castleUnitRigId = look;
        Units().ChangeDefenders(castle, nullptr, {}).Forget();
      }
      Play(1.5f);
      EXPECT_EQ(StateOf(isOwn ? castle : DefendersOf(castle)).lastRigId, look);
      EXPECT_TRUE(ViewOf(castle).IsAllInit());
      const float before = HealthOf(victim);
      EXPECT_LT(SecondsUntil([&] { return HealthOf(victim) < before; }), 2.5f);
    }
  }
  // The victim, the castle and one set of defenders. More would mean that a change of look had
  // left old defenders behind.
  EXPECT_EQ(Filter<UnitTag>(world).Count(), 3u);
  EXPECT_FALSE(Units().ChangeLook(castle, "no such look", nullptr).Result());
  // The callback is asked whether the change is still wanted; by saying no it makes the call fail
  // even though the look exists.
  EXPECT_FALSE(Units().ChangeLook(castle, "castle", [] { return false; }).Result());
}

// ---- Tapping ----

struct Button final : engine::Component, IClickTarget, IClickTargetContainer {
  engine::Component& SceneComponent() override { return *this; }
  const engine::Event<>& OnClick() const override { return clicks; }
  void UpdateCanvasPosition(Vec3 point) override { over = point; }
  void InjectPlay(Entity entity) override { bound = entity; }
  void ReleaseAsset() override { bound = {}; }
  // The button is its own container and hands out itself, so it can serve one entity at a time.
  // Its binding is undone by ReleaseItem through ReleaseAsset.
  IClickTarget* CreateClickTarget(Entity entity) override { return InjectPlay(entity), this; }
  void ReleaseItem(IClickTarget& target) override { target.ReleaseAsset(); }

  engine::EventSource<> clicks;
  Entity bound;
  Vec3 over;
};

TEST_F(UnitViewsTest, AButtonWaitsForItsScreenFollowsItsUnitAndGoesWithIt) {
  const Entity owner = Stage(Figure(), {0, 0}, kPlayer), dog = Stage(Figure(), {2, 0}, kPlayer);
  const auto action = Create<ActionTask>(R"({ "type": "CreateUnitClickTarget" })");
  action->Execute(owner, AddSkill(owner).Replace(SelectedTargets{{dog}}), world);
  // There is no container yet, so the request has to outlast these frames and be served once one
  // is offered.
  Step(3);
  Button& button = engine::CreateObject("Button").Add<Button>();
  Offer<IClickTargetContainer>(button);
  dog.Get<UnitController>().move->Warp(Vec3{3, 1});
  Step();
  // The button is bound to an entity of the click, which names the owner of the skill as its
  // invoker, while its place on the screen follows the dog.
  EXPECT_EQ(button.bound.Get<Invoker>().entity, owner);
  EXPECT_EQ(button.over, (Vec3{3, 1}));
  dog.Add<Destroy>();
  Step(2);
  EXPECT_EQ(button.bound, Entity());
}

// ---- A whole fight ----

class Skirmish final : public StagedBattleTest {
 public:
  // Writes down position and animation of whatever has a position, in each of 400 frames. A single
  // difference early in the fight would spread, so comparing the whole text is a strict test that
  // drawing has no influence on the battle.
  std::string Fight(bool isPainted) {
    Stage("units/castle", {0, 0}, kPlayer).Add<MainCastleTag>();
    for (const char* hero : {"units/knight", "units/archer"}) Stage(hero, {0, 0}, kPlayer);
    float angle = 0;
    for (const char* enemy : {"units/goblin", "units/runner", "units/thrower", "units/brute", "units/ogre"})
      Stage(enemy, Vec2{std::cos(angle += 1.3f), std::sin(angle)} * 7, kEnemy);
    // The window has the same size in both runs, so drawing is the only thing that differs.
    The<engine::Window>().Resize(90, 160);
    The<engine::Window>().SetDrawing(isPainted);
    std::string story;
    for (int frame = 0; frame < 400; ++frame) {
      Step();
      for (auto each : Filter<Position>(world)) {
        const Vec3 at = each.Get<Position>().value;
        story += engine::Format("{0} {1} {2};", at.x, at.y, int(CurrentAnimationOf(each)));
      }
    }
    return story;
  }
  // The test base class leaves this abstract, and the class is created by hand instead of by the
  // test runner, so it needs a body even though nothing calls it.
  void TestBody() override {}
};

TEST(UnitViews, AFightIsTheSamePaintedOrNot) {
  // The temporary battle is torn down at the end of this statement, before the painted one is
  // built, so the two never exist side by side.
  const std::string unpainted = Skirmish().Fight(false);
  // Compared with == inside EXPECT_TRUE, so that a failure does not print both long stories.
  EXPECT_TRUE(Skirmish().Fight(true) == unpainted);
}

}  // namespace
}  // namespace Tovaru::Game
