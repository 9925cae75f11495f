/*
 * Stages small battles and checks that effects, beams, projectiles, tints and sounds appear as
 * they should and give back what they took. A test usually places units with Dummy or Stage,
 * starts something through Run, SpawnEffectTask or CreateVfx, lets time pass with Play or Step,
 * and then looks at Shown or at the entities that are left. Since objects come from pools, several
 * tests use one again and look for traces of its earlier use. The last two tests check the game's
 * presets and content files instead.
 */
#include "engine/audio/clip.h"
#include "engine/core/clock.h"
#include "engine/data/content.h"
#include "game/api/music.h"
#include "game/api/sound.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/combat/units/warm_up.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/testing/staged_battle.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/effects/fx_containers.h"
#include "game/battle/view/effects/fx_controllers.h"
#include "game/battle/view/effects/spawn_effect.h"
#include "game/battle/view/projectiles/projectile_view.h"
#include "game/core/configs/upgrade_properties_config.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using engine::Json;
using engine::Object;
using testing::ElementsAre;
using testing::IsEmpty;

class EffectsTest : public StagedBattleTest {
 protected:
  // Somebody who only stands there.
  Entity Dummy(Vec2 position, Side side = kEnemy, const std::string& components = "") {
    // The extra components are put into the list right behind Health, so a caller's text has to
    // begin with a comma.
    const Entity unit =
        Stage(R"({ "id": "dummy", "components": [{ "type": "SkeletonAsset", "data": "goblin" },
      { "type": "Health", "value": 1000 })" +
                  components + "] }",
              position, side);
    Play(0.5f);  // until it has faded in
    return unit;
  }
  // Runs an action of a new skill of the invoker.
  Entity Run(std::string_view action, Entity invoker, std::vector<Entity> targets) {
    const Entity skill = AddSkill(invoker).Replace(SelectedTargets{std::move(targets)});
    Create<ActionTask>(action)->Execute(invoker, skill, world);
    return skill;
  }

  static BattleVfxController& Effects() { return The<BattleVfxController>(); }
  // The effects and looks that are out of their pools.
  std::vector<Object*> Shown() const {
    std::vector<Object*> shown;
    for (const auto& root : pools.Root()->GetScene()->Roots()) Collect(*root, shown);
    // The camera may look at another scene than the one that holds the pools. When they are the
    // same, going on would list each effect twice.
    if (camera->GetObject().GetScene() == pools.Root()->GetScene()) return shown;
    for (const auto& root : camera->GetObject().GetScene()->Roots()) Collect(*root, shown);
    return shown;
  }
  static void Collect(const Object& root, std::vector<Object*>& shown) {
    for (auto* effect : root.AllBelow<BaseFxController>(true)) {
      // A pool keeps its waiting objects in the scene too, so being switched on is what tells an
      // effect in use from one that waits.
      if (effect->GetObject().IsSwitchedOn()) shown.push_back(&effect->GetObject());
    }
  }
  size_t CountEntities() { return Filter<BattleEntity>(world).Count(); }
};

TEST_F(EffectsTest, HitsMoveWithTheirTargetsAndLeaveNothingBehind) {
  const Entity hero = Dummy({0, 0}, kPlayer), first = Dummy({3, 0}), second = Dummy({-3, 0});
  // It has a position, but neither a view nor an invoker to borrow one from, so the action warns
  // and passes over it.
  const Entity unseen = AddEntity().Add<Position>();
  const size_t entities = CountEntities();
  const Entity skill = Run(R"({ "type": "CreateHitFX", "attackFX": "blow" })", hero, {first, unseen, second});

  ASSERT_EQ(Shown().size(), 2u) << "one without a view costs the others nothing";
  EXPECT_TRUE(ViewOf(first).RenderRoot()->FindBelow<BaseFxController>());
  // The target stands at x = -3, so a hit placed by the invoker at 0 would fail here.
  EXPECT_NEAR(ViewOf(second).RenderRoot()->FindBelow<BaseFxController>()->GetObject().Position().x, -3, 0.3f);
  Play(1.1f);
  EXPECT_THAT(Shown(), IsEmpty());
  EXPECT_THAT(skill.Get<CreatedFx>().assets, IsEmpty());
  // The one entity more is the skill, which Run makes after the count. Both hits have to be gone.
  EXPECT_EQ(CountEntities(), entities + 1);
}

TEST_F(EffectsTest, ALastingEffectIsReleasedOnEveryWayOut) {
  // The same action runs for each of the ways, so a timer kept in the action, and not in the
  // effect, would already be spent at the second use.
  const auto action = Create<ActionTask>(
      R"({ "type": "CreateVFXWithDestroy", "vfx": "shield", "conditions": [{ "type": "TimerCheck", "time": 1 }] })");
  Entity invoker, target, skill;
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"its time is up", [&] { Play(0.6f); }},
      {"the next one has a time of its own", [&] { Play(0.6f); }},
      {"the skill is cancelled", [&] { action->Cancel(invoker, skill, world); }},
      {"its target dies", [&] { target.Get<Health>().SetValue(0); }},
      {"it goes with its invoker", [&] { invoker.Add<Destroy>(); }},
      {"its target's view goes", [&] { target.Add<Destroy>(); }}};
  for (const auto& [name, end] : ways) {
    SCOPED_TRACE(name);
    invoker = Dummy({0, 0}, kPlayer);
    target = Dummy({3, 0}, kPlayer);
    skill = AddSkill(invoker).Replace(SelectedTargets{{target}});
    action->Execute(invoker, skill, world);
    // With the 0.6 s of the first two endings this makes 1.1 s, just past the timer's 1 s. The
    // other endings come at 0.5 s, when the timer cannot be what ends the effect.
    Play(0.5f);
    ASSERT_EQ(Shown().size(), 1u);
    end();
    Step(3);
    EXPECT_THAT(Shown(), IsEmpty());
    EXPECT_TRUE(Filter<SkillFx>(world).IsEmpty());
  }
}

TEST_F(EffectsTest, WhatCannotBeShownLeavesNoEntity) {
  log.AllowError("is left out");
  const size_t entities = CountEntities();
  EXPECT_FALSE(SpawnEffectTask{"hero_spawn"}.Execute({200, 0}, world).IsAlive());
  EXPECT_FALSE(SpawnEffectTask{"unknown"}.Execute({}, world).IsAlive());
  Effects().CreateVfx("unknown", {}, world);
  ShowEffectAt(AddEntity(), "battle/effects/missing", {});
  Effects().CreateVfx("rainbow", {}, world);
  // CreateVfx waits for the next frame before it asks for a template, so the cancel comes before
  // any keyed effect has got that far.
  Effects().CancelKeyedEffects();
  SpawnEffectTask{"hero_spawn"}.Execute({}, world).Add<Destroy>();  // while its template still loads
  Step(10);
  EXPECT_EQ(CountEntities(), entities);
  EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(EffectsTest, IceTintsAllItsTargetsForTheDurationOfThatUseAlone) {
  const Entity first = Dummy({0, 0}), second = Dummy({3, 0});
  Targets both;
  both.SetTargets({first, second});
  // The duration and the targets are put on after CreateVfx has returned. They still count,
  // because the effect appears in the next frame.
  Effects().CreateVfx(VfxKeys::iceBlock, {}, world).Replace(Duration(1)).Replace(both);
  Play(0.9f);
  for (Entity unit : {first, second}) EXPECT_LT(ViewOf(unit).GetColor().r, 1);
  Play(0.2f);
  for (Entity unit : {first, second}) EXPECT_EQ(ViewOf(unit).GetColor(), engine::kWhite);

  // More than were in the pool.
  for (int i = 0; i < 8; ++i) Effects().CreateVfx(VfxKeys::iceBlock, {}, world);
  // None of these eight was given a Duration. Had the 1 s of the first use stayed on its pooled
  // object, that one would be gone after 2 s.
  Play(2);
  EXPECT_EQ(Shown().size(), 8u);
}

TEST_F(EffectsTest, WhoDiesInItsTintFadesAndStaysGoneWhenThatEnds) {
  const Entity unit = Dummy({0, 0});
  Targets targets;
  targets.SetTargets({unit});
  Effects().CreateVfx(VfxKeys::iceBlock, {}, world).Replace(Duration(2)).Replace(targets);
  Play(0.5f);
  unit.Get<Health>().SetValue(0);
  // This is 1.8 s into a tint of 2 s, so the fading has to show while the tint still runs.
  Play(1.3f);
  EXPECT_EQ(ViewOf(unit).GetColor().a, 0);
  Play(0.4f);
  ASSERT_TRUE(unit.IsAlive());
  // The end of the tint gives back the colour but not the opacity, or the dead unit would be seen
  // again.
  EXPECT_EQ(ViewOf(unit).GetColor(), engine::kWhite.WithAlpha(0));
}

TEST_F(EffectsTest, SpeedsMultiplyAndEndWithTheUse) {
  Dummy({0, 0});
  const Entity effect = SpawnEffectTask{"fire_patch"}.Execute({}, world);
  const auto controller = effect.Get<FxView>().controller;
  for (int i = 0; i < 2; ++i) {
    // The factors multiply, so 2 and 2 make a speed of 4. The step lets the first one take effect
    // before the next Replace would overwrite it.
    effect.Replace(ChangeFxSpeed{2});
    Step();
  }
  EXPECT_EQ(controller->Particles()[0]->Speed(), 4);

  // Used again before the first entity has gone.
  controller->ReleaseAsset();
  // Eight at once are more than the pool holds, so the object released above is among them. Its
  // speed has to be 1 again.
  for (int i = 0; i < 8; ++i) SpawnEffectTask{"fire_patch"}.Execute({}, world);
  Step(2);
  EXPECT_EQ(Shown().size(), 8u);
  EXPECT_EQ(controller->Particles()[0]->Speed(), 1);
}

TEST_F(EffectsTest, ABeamReachesItsTargetAndHasATimerForEachUse) {
  const Entity target = Dummy({3, 4});
  const Entity beam = AddEntity().Add<Position>().Replace(BeamComponent{target});
  const char* shot = R"({ "type": "CreateShotFX", "attackFX": "beam" })";
  Run(shot, beam, {target});
  ASSERT_EQ(Shown().size(), 1u);
  const auto& line = Shown()[0]->Child("Line")->Get<engine::SpriteRenderer>();
  // From the origin to (3, 4) it is 5 units, and the line is 0.5 longer. Its middle lies at (1.5,
  // 2), and atan(4/3) is 53.13 degrees.
  EXPECT_NEAR(line.Size().x, 5.5f, 1e-4f);
  EXPECT_LT(engine::Distance(line.GetObject().Position().Flat(), {1.5f, 2}), 1e-4f);
  EXPECT_NEAR(line.GetObject().Rotation().z, 53.13f, 0.01f);

  Play(0.1f);
  Shown()[0]->Get<BaseFxController>().ReleaseAsset();
  Play(0.1f);
  for (int i = 0; i < 8; ++i) Run(shot, beam, {target});
  Play(0.3f);
  // A beam lasts more than 0.3 s and at most 0.5 s. The first use began 0.2 s before these eight,
  // so a timer left over from it would have ended one of them by now.
  EXPECT_EQ(Shown().size(), 8u);
  Play(0.2f);
  EXPECT_THAT(Shown(), IsEmpty());

  beam.Replace(BeamComponent{});
  Run(shot, beam, {target});
  EXPECT_THAT(Shown(), IsEmpty()) << "it has nowhere to go";
}

TEST_F(EffectsTest, ArrowsPointAlongTheirArcAndGoBackWhenTheyHit) {
  const Entity target = Dummy({-4, 0});
  Stage(R"({ "components": [{ "type": "SkeletonAsset", "data": "archer" }, { "type": "Health", "value": 10 },
    { "type": "Power", "value": 5 }], "skills": ["skills/bow_shot"], "actionsOnMove": "lists/approach" })",
        {0, 0}, kPlayer);
  Filter<ProjectileController> flying(world);
  driver.WaitUntil([&] { return !flying.IsEmpty(); }, "a shot");
  const Entity arrow = flying.Last();
  const Object& look =
      *dynamic_cast<ProjectileViewController&>(*arrow.Get<ProjectileController>().view).Look();

  std::vector<Vec2> ways;  // that are seen
  for (; arrow.IsAlive(); Step()) {
    if (look.IsActive()) ways.push_back(look.ToWorld().ApplyDirection({1, 0}));
  }
  ASSERT_GT(ways.size(), 5u);
  // The target is on the left, so x is negative at both ends, while y goes from positive on the
  // way up to negative on the way down.
  EXPECT_TRUE(ways.front().x < 0 && ways.front().y > 0);
  EXPECT_TRUE(ways.back().x < 0 && ways.back().y < 0);
  EXPECT_LT(target.Get<Health>().currentValue, 1000);
  EXPECT_EQ(look.Parent(), pools.Root());
  EXPECT_FALSE(look.IsSwitchedOn());
}

TEST_F(EffectsTest, AnArrowDoesNotFollowTheNextUnitWithTheViewOfItsTarget) {
  const Entity target = Dummy({-7, 3});
  Stage(R"({ "components": [{ "type": "SkeletonAsset", "data": "archer" }, { "type": "Health", "value": 10 },
    { "type": "Power", "value": 5 }], "skills": ["skills/bow_shot"], "actionsOnMove": "lists/approach" })",
        {0, 0}, kPlayer);
  Filter<ProjectileController> flying(world);
  driver.WaitUntil([&] { return !flying.IsEmpty(); }, "a shot");
  const Entity arrow = flying.Last();
  const engine::Ref<IUnitController> view = target.Get<UnitController>().view;
  target.Add<Destroy>();
  Step(2);
  const Entity next = Dummy({7, -3});
  // The test proves something only if the next unit has received the pooled view of the destroyed
  // target, hence the assert.
  ASSERT_EQ(next.Get<UnitController>().view.Get(), view.Get());
  ASSERT_TRUE(arrow.IsAlive());
  Vec3 last;
  for (; arrow.IsAlive(); Step()) last = arrow.Get<Position>().value;
  EXPECT_LT(engine::Distance(last.Flat(), {-7, 3}), 1);
}

TEST_F(EffectsTest, AProjectileThatGoesWhileItsLookLoadsGivesAllBack) {
  Dummy({0, 0});
  auto flying = [&] { return pools.Root()->AllBelow<ProjectileViewController>().size(); };
  // Holds the template back, so that the look is still loading when the projectile is destroyed.
  The<engine::AssetGate>().Hold("battle/effects/timed");
  const Entity shot = AddEntity().Add<Position>().Add<SkillProjectile>().Replace(
      ProjectileViewAsset{{"battle/effects/timed"}});
  Step(3);
  EXPECT_EQ(flying(), 1u);
  shot.Add<Destroy>();
  Step(3);
  The<engine::AssetGate>().Release("battle/effects/timed");
  Step(5);
  EXPECT_EQ(flying(), 0u);
  EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(EffectsTest, AGroupFadesOutBeforeItIsHiddenAndComesBackAsItWasMade) {
  const engine::Template source{"group", Json::Parse(R"({
    "components": [{ "type": "VfxViewContainer", "param": [{ "container": "#Part", "fadeDuration": 0.5 }] }],
    "children": [{ "name": "Part", "scale": 2, "drawing": "effects/glow" }] })")};
  Object& made = engine::Instantiate(source);
  auto& group = made.Get<VfxViewContainer>();
  const auto& part = made.Child("Part")->Get<engine::SpriteRenderer>();
  group.SetScale(5);
  group.SwitchState(VfxViewContainer::State::InVisible);
  Play(0.25f);
  EXPECT_TRUE(part.IsActive() && part.Opacity() < 1);
  Play(0.3f);
  EXPECT_FALSE(part.IsActive());

  // Off and on again is what a pooled object goes through between two uses. The part then has to
  // be visible without another SwitchState, and at its own scale of 2, not at the 5 set above.
  made.SetActive(false);
  made.SetActive(true);
  Play(0.6f);
  EXPECT_TRUE(part.IsActive() && part.Opacity() == 1);
  EXPECT_EQ(part.GetObject().Scale().x, 2);
}

struct HeardSounds final : ISfxManager {
  engine::Task<> PlayAsync(SfxKey key, SfxSource) override {
    keys.push_back(key.Text());
    return {};
  }
  engine::Task<> PlayAsync(SfxSource, std::string) override { return {}; }
  void Play(SfxSource, engine::Asset<engine::audio::Clip>) override {}
  bool IsSfxSourcePlaying(SfxSource) const override { return false; }
  void Vibration() override {}

  std::vector<std::string> keys;
  engine::Subscription offered = DI::Offer<ISfxManager>(this);
};

TEST_F(EffectsTest, BlowsAndDeathsAreHeardOnceButNotWhileWarmingUp) {
  HeardSounds heard;
  auto strikeDown = [&] {
    const Entity unit = Dummy({0, 0}, kEnemy, R"(, { "type": "DeathSfxAsset", "deathPreset": "death" },
      { "type": "DeathFXAsset", "deathFX": "death" })");
    Run(R"({ "type": "CreateSfx", "sfxPreset": "blow" })", unit, {});
    unit.Get<Health>().SetValue(0);
    Step(5);
  };
  strikeDown();
  EXPECT_THAT(heard.keys, ElementsAre("blow", "death"));
  EXPECT_EQ(Shown().size(), 1u);

  // With this tag in the world, the second blow and death must add no keys, so the number stays at
  // 2.
  AddEntity().Add<PrepareBattleTag>();
  strikeDown();
  EXPECT_EQ(heard.keys.size(), 2u);
}

// ---- What follows properties ----

TEST_F(EffectsTest, TheRangeCircleGrowsWithARippleAndIsNotSeenInTheHub) {
  const auto range = player.battleProperties->all["range"] = std::make_shared<TestProperty>(5);
  const Entity castle = Stage("units/castle", {0, 0}, kPlayer);
  const Object& view = *castle.Get<UnitController>().view->SceneObject()->Child("RangeView");
  auto radius = [&] { return view.Child("Circle")->Get<engine::SpriteRenderer>().Bounds().width / 2; };
  auto ripples = [&] {
    const auto all = view.AllBelow<engine::SpriteRenderer>();
    // The circle is itself one of the visible sprites, so it is taken off, and what remains are
    // the ripples.
    return std::count_if(all.begin(), all.end(), [](const auto* each) { return each->Opacity() > 0; }) - 1;
  };
  Play(0.4f);
  EXPECT_NEAR(radius(), 5, 0.3f);
  EXPECT_EQ(ripples(), 0);

  // 40 percent on top of 5 makes a radius of 7. The event then tells the view that the value has
  // changed.
  range->percent = 0.4f;
  range->upgraded.Raise();
  Play(0.4f);
  EXPECT_NEAR(radius(), 7, 0.3f);
  EXPECT_EQ(ripples(), 1);
  Play(0.6f);
  EXPECT_EQ(ripples(), 0);

  castle.Add<Destroy>();
  Step(2);
  player.isBattle = false;
  Stage("units/castle", {0, 0}, kPlayer);
  EXPECT_FALSE(view.IsActive());
}

TEST_F(EffectsTest, ParticlesFollowAProperty) {
  struct Levelled final : TestProperty {
    using TestProperty::TestProperty;
    const UpgradePropertyLevelData* GetLevel(int32_t) const override { return &first; }
    UpgradePropertyLevelData first{.value = 10};
  };
  const auto power = std::make_shared<Levelled>(10);
  player.properties->all["power"] = power;
  const engine::Template source{"trail", Json::Parse(R"({
    "effect": { "effect": { "perDistance": 8, "lifetime": [1, 2] } },
    "components": [
      { "type": "VfxScaleEmissionSizeContainer", "particleSystems": ["#"], "propertyKey": "power" },
      { "type": "VfxScaleLifeTimeContainer", "particleSystems": ["#"], "propertyKey": "power" }] })")};
  const auto& emitter = engine::Instantiate(source).Get<engine::ParticleEmitter>();

  // The results follow from 10 / value, where 10 is the first level. At 20 this is a half:
  // perDistance is 8 * (1 - 0.5) = 4, and the longest lifetime 2 * 0.5 = 1. At 40 they are 6 and
  // 0.5. At 10 and below, 0 included, the ratio stays at 1, which gives 0 and 2. As the values go
  // up and down, a result based on the previous one and not on the template would show.
  const struct {
    float value, perDistance, lifetime;
  } cases[] = {{20, 4, 1}, {10, 0, 2}, {40, 6, 0.5f}, {5, 0, 2}, {0, 0, 2}};
  for (const auto& each : cases) {
    power->value = each.value;
    power->upgraded.Raise();
    EXPECT_FLOAT_EQ(emitter.PerDistance(), each.perDistance) << each.value;
    EXPECT_FLOAT_EQ(emitter.Lifetime().to, each.lifetime) << each.value;
  }
}

// ---- The game's own presets ----

TEST_F(EffectsTest, EveryPresetOfTheContentHasItsTemplatesAndSounds) {
  std::set<std::pair<std::type_index, std::string>> ids;
  for (const auto& preset : Effects().Presets().presets) {
    const FXPreset& each = *preset;
    // Ids are unique only within one type of preset: "death", for example, is both a sound and a
    // death effect.
    EXPECT_TRUE(ids.emplace(typeid(each), each.id).second) << each.id << " is there twice";
    for (const std::string& address : each.Templates())
      EXPECT_TRUE(engine::Instantiate(address).Find<IProjectileFxController>()) << address;
    std::vector<std::string> sounds;
    if (const auto* music = dynamic_cast<const MusicPreset*>(&each)) sounds = music->asset.assets;
    if (const auto* sound = dynamic_cast<const SFXPreset*>(&each)) sounds = sound->asset.assets;
    EXPECT_FALSE(sounds.empty() && each.Templates().empty()) << each.id << " is empty";
    for (const std::string& name : sounds)
      EXPECT_TRUE(The<engine::Assets<engine::audio::Clip>>().Exists(name)) << name;
  }
}

TEST_F(EffectsTest, EveryPresetThatTheContentNamesExists) {
  const FXConfig& config = Effects().Presets();
  for (const MusicKey& key : {MusicKeys::mainScreen, MusicKeys::battleCommon, config.defaultMusicKey})
    EXPECT_TRUE(config.Find<MusicPreset>(key.Text())) << key.Text();
  for (const SfxKey& key : {SfxKeys::tap, SfxKeys::toCastlePage, SfxKeys::toMine, SfxKeys::toShop})
    EXPECT_TRUE(config.Find<SFXPreset>(key.Text())) << key.Text();
  for (const VfxKey& key : {VfxKeys::iceBlock, VfxKeys::iceExplosion, VfxKey("rainbow")}) {
    const auto* preset = config.Find<VFXPreset>(key.Text());
    EXPECT_TRUE(preset && preset->generateKey) << key.Text();
  }

  // The declared return type turns the pointers that are found into yes or no; without it the
  // returns would differ in type. A field that is not listed here names no preset and passes.
  auto exists = [&](const std::string& field, const std::string& id) -> bool {
    if (field == "attackFX") return config.Find<AttackFXPreset>(id);
    if (field == "deathFX") return config.Find<DeathFXPreset>(id);
    if (field == "sfxPreset" || field == "deathPreset") return config.Find<SFXPreset>(id);
    static const std::set<std::string> kEffects{"vfx", "vfxPreset", "fxContainer", "propertyEffect",
                                                "categoryEffect"};
    return !kEffects.contains(field) || config.Find<VFXPreset>(id);
  };
  std::function<void(const Json&)> check = [&](const Json& json) {
    // Some entries hold the name of a field and its value side by side, so the value is checked as
    // if it stood in that field.
    if (json["value"].IsText())
      EXPECT_TRUE(exists(json["field"].Text(), json["value"].Text())) << json.Write();
    for (const Json& item : json.AsList()) check(item);
    for (const auto& [name, member] : json.AsObject()) {
      if (member.IsText()) EXPECT_TRUE(exists(name, member.Text())) << name << " " << member.Text();
      check(member);
    }
  };
  auto& content = The<engine::Content>();
  for (const char* folder : {"assets/battle", "config"}) {
    for (const std::string& path : content.List(folder, ".json")) {
      SCOPED_TRACE(path);
      check(content.ReadJson(path));
    }
  }
}

}  // namespace
}  // namespace Tovaru::Game
