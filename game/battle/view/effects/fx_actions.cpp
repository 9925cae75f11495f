/*
 * Holds the blueprint actions that show effects, ask for sounds, hide projectiles and tint units.
 * Effects that move with a picture share one path: Execute goes over the skill's selected targets,
 * FXAsset finds the template in the presets, and Show makes an entity, notes it on the invoker and
 * the skill and passes it to ShowEffect. Cancel uses the note on the skill to find what it has to
 * end. Effects that stay in place go through SpawnEffectTask instead.
 */
#include "foundation/base/logger.h"
#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/targeting/target_points.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/effects/declare.h"
#include "game/battle/view/effects/spawn_effect.h"

namespace Tovaru::Game::Components {
namespace {

// ---- Effects that move with the pictures of the selected targets ----

class BaseFXActionTask : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("targetPoint", self.targetPoint);
    field("pointFollower", self.pointFollower);
  }

  bool Execute(Entity invoker, Entity skill, World& world) final {
    // Where no BattleVfxController is offered, nothing is shown, yet the action still reports that
    // it is done.
    if (!effects) return true;
    skill.Get<SelectedTargets>().ForEach([&](Entity target) { Show(invoker, target, skill, world); });
    return true;
  }

  // Hits and shots play on.
  void Cancel(Entity, Entity skill, World&) final {
    const auto* created = skill.TryGet<CreatedFx>();
    if (!created) return;
    // The loop runs over a copy, so it stays valid if ending an effect takes it off the skill's
    // list. An effect whose template still loads may have no view yet; it only gets its Destroy.
    for (Entity effect : std::vector(created->assets)) {
      const auto* fx = effect.TryGet<SkillFx>();
      if (!fx || fx->type != SkillFxType::VFX) continue;
      effect.Add<Destroy>();
      const auto* view = effect.TryGet<FxView>();
      if (view && view->controller) view->controller->ReleaseAsset();
    }
  }

 protected:
  BaseFXActionTask(SkillFxType type, TargetPointType point) : type(type), targetPoint(point) {}
  // An empty address means that there is nothing to show. Show then returns before it has made an
  // entity.
  virtual std::string FXAsset(const FXConfig& presets) const = 0;
  // Called before the effect is shown, when it already has its Invoker, Position and SkillFx.
  virtual void Prepare(Entity /*effect*/, Entity /*invoker*/, Entity /*target*/, Entity /*skill*/) const {}

 private:
  void Show(Entity invoker, Entity target, Entity skill, World& world) const {
    const std::string asset = FXAsset(effects->Presets());
    if (asset.empty()) return;
    const Entity source = type == SkillFxType::Hit ? target : invoker;
    // Looked up before the entity is made, so a target without a picture costs a warning and
    // leaves nothing behind, and the other targets still get their effects.
    engine::Object* picture = PictureOf(target);
    if (!picture || !source.Has<Position>())
      return DebugUtils::Warning("BaseFXActionTask",
                                 ShortEntityName(target) + " has no picture yet to show " + asset + " on");

    const Vec3 position = PointOf(source);
    Entity effect = CreateEntity(world, EntityType::Battle);
    effect.Replace(Invoker{invoker}).Replace(Position{position}).Replace(SkillFx{type, asset});
    Prepare(effect, invoker, target, skill);
    // Noted before the template has to be there, so that Cancel also finds an effect that cannot
    // be seen yet.
    invoker.Get<RelatedEntities>().Add(effect);
    skill.Get<CreatedFx>().assets.push_back(effect);
    ShowEffect(effect, effects->Spawn(asset), position, picture).Forget();
  }

  static engine::Object* PictureOf(Entity target) {
    if (const auto* unit = target.TryGet<UnitController>())
      return unit->animation ? unit->animation->RenderRoot() : nullptr;
    // What is no unit, such as a projectile, borrows the picture of its maker, and so on up to the
    // first unit. An entity that is its own maker ends the search, which would otherwise never
    // stop.
    const auto* maker = target.TryGet<Invoker>();
    return maker && maker->entity != target ? PictureOf(maker->entity) : nullptr;
  }

  // What has no skeleton, a beam for example, shows it where it is itself, and not at its owner.
  Vec2 PointOf(Entity entity) const {
    if (!entity.Has<SkeletonPointsData>()) return entity.Get<Position>().value.Flat();
    return TargetPointExtensions::GetTargetPosition(entity, targetPoint);
  }

  SkillFxType type;
  TargetPointType targetPoint;
  bool pointFollower = false;
  LazyInject<BattleVfxController> effects;
};

class AttackFXActionTask : public BaseFXActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    BaseFXActionTask::Fields(self, field);
    field("attackFX", self.attackFX, {.required = true});
  }

 protected:
  using BaseFXActionTask::BaseFXActionTask;
  std::string attackFX;
};

// Plays the hit of an attack on each target.
class CreateHitFXActionTask final : public AttackFXActionTask {
 public:
  CreateHitFXActionTask() : AttackFXActionTask(SkillFxType::Hit, TargetPointType::Hit) {}

 private:
  std::string FXAsset(const FXConfig& presets) const override {
    const auto* preset = presets.Find<AttackFXPreset>(attackFX);
    return preset ? preset->Hit().asset : "";
  }
};

// Plays the shot of an attack at the invoker, once for each target.
class CreateShotFXActionTask final : public AttackFXActionTask {
 public:
  CreateShotFXActionTask() : AttackFXActionTask(SkillFxType::Shot, TargetPointType::Shot) {}

 private:
  std::string FXAsset(const FXConfig& presets) const override {
    const auto* preset = presets.Find<AttackFXPreset>(attackFX);
    return preset ? preset->Shot().asset : "";
  }
};

// Plays an effect at the selected targets, which ends when the skill is cancelled.
class CreateVFXActionTask : public BaseFXActionTask {
 public:
  CreateVFXActionTask() : BaseFXActionTask(SkillFxType::VFX, TargetPointType::Root) {}

  static void Fields(auto& self, auto& field) {
    BaseFXActionTask::Fields(self, field);
    field("vfx", self.vfx, {.required = true});
  }

 private:
  std::string FXAsset(const FXConfig& presets) const override {
    const auto* preset = presets.Find<VFXPreset>(vfx.Text());
    // Show asks anew for each target, so Pick is called once per target and not once per use.
    return preset ? preset->asset.Pick() : "";
  }
  VfxKey vfx;
};

// Plays an effect at the selected targets until its conditions hold.
class CreateVFXWithDestroyConditionTask final : public CreateVFXActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    CreateVFXActionTask::Fields(self, field);
    field("conditions", self.conditions);
  }
  void OnCreated(const OverridesContainer& overrides) {
    // Built once, with the overrides worked in; Prepare then takes new tasks from it for each
    // effect. Without conditions the effect gets no tasks.
    if (conditions) blueprint = std::make_shared<ConditionBlueprint>(conditions, overrides);
  }

 private:
  // Each effect has conditions of its own: a timer that has ended one must not end the next at once.
  void Prepare(Entity effect, Entity invoker, Entity target, Entity skill) const override {
    effect.Replace(FxConditionDestroyContainer{blueprint ? blueprint->CreateTasksContainer() : nullptr,
                                               target, invoker, skill});
  }
  const ConditionBlueprintData* conditions = nullptr;
  std::shared_ptr<const ConditionBlueprint> blueprint;
};

// ---- Effects that stay where the selected targets stand ----

// Plays an effect where the selected targets stand; it does not follow them.
class CreateVFXOnlyPositionAction : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("vfx", self.spawnEffectTask.vfx, {.required = true}); }
  bool Execute(Entity, Entity skill, World& world) final {
    const auto* selected = skill.TryGet<SelectedTargets>();
    if (!selected) return true;
    selected->ForEach([&](Entity target) {
      if (!target.Has<Position>()) return;
      // Each target gets an entity of its own. It is described before Execute shows it, so the
      // effect finds its target and its range in place.
      Entity effect = CreateEntity(world, EntityType::Battle);
      effect.Get<Targets>().SetFixedTarget(target);
      Describe(effect, skill, target);
      spawnEffectTask.Execute(effect, target.Get<Position>().value);
    });
    return true;
  }

 private:
  virtual void Describe(Entity /*effect*/, Entity /*skill*/, Entity /*target*/) const {}
  SpawnEffectTask spawnEffectTask;
};

// The effect also learns how far the skill reaches.
class CreateVFXOnlyPositionWithParamsAction final : public CreateVFXOnlyPositionAction {
  void Describe(Entity effect, Entity skill, Entity target) const override {
    // The upgrades are worked in here for this skill and target, so the effect gets a finished
    // number.
    if (const auto* range = skill.TryGet<Range>())
      effect.Replace(Range(PositionUtils::GetUpgradeRange(*range, skill, target).value));
  }
};

// ---- Others ----

// Plays a sound.
class CreateSfxTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("sfxPreset", self.preset, {.required = true}); }
  bool Execute(Entity, Entity, World& world) override {
    // Nothing is played here: the new entity carries the request. The targets are not read, so
    // there is one sound however many are selected.
    CreateEntity(world, EntityType::Battle).Replace(CreateSfx{preset});
    return true;
  }

 private:
  SfxKey preset;
};

// Shows or hides the projectile whose skill it stands in.
class SetActiveProjectileActionTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("isActive", self.isActive); }
  bool Execute(Entity invoker, Entity, World&) override {
    // The invoker is the projectile itself. It gets its ProjectileController only after its view
    // has been set up; until then this does nothing.
    const auto* projectile = invoker.TryGet<ProjectileController>();
    if (projectile && projectile->view) projectile->view->SetActiveRender(isActive);
    return true;
  }

 private:
  bool isActive = false;
};

// Tints the selected targets.
class SetColorTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("color", self.color); }
  bool Execute(Entity, Entity skill, World&) override {
    skill.Get<SelectedTargets>().ForEach([&](Entity target) {
      const auto* unit = target.TryGet<UnitController>();
      if (!unit) return;
      if (unit->animation) unit->animation->SetColor(color);
      // The tag is set even where a unit has no animation to colour. Targets without a
      // UnitController get neither.
      target.Add<SetColorTag>();
    });
    return true;
  }

 private:
  Color color{0, 0, 0, 0};
};

}  // namespace

// Plays only the hit effects of a skill, on one unit that is both invoker and target. The unit
// replaces the targets the skill had, and they are not put back, so the caller must not need that
// selection afterwards.
void ShowHitEffects(Entity unit, Entity skill, World& world) {
  const auto actions = skill.Get<Skill>().actionsOnExecuteTasks;
  if (!actions) return;
  skill.Replace(SelectedTargets{{unit}});
  for (const auto& action : *actions) {
    if (dynamic_cast<CreateHitFXActionTask*>(action.get())) action->Execute(unit, skill, world);
  }
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

// Blueprints write these strings as the "type" of an action, so changing one breaks the content
// that uses it.
void DeclareFxActions() {
  using namespace Components;
  AddTask<CreateHitFXActionTask>("CreateHitFX");
  AddTask<CreateShotFXActionTask>("CreateShotFX");
  AddTask<CreateVFXActionTask>("CreateVFX");
  AddTask<CreateVFXWithDestroyConditionTask>("CreateVFXWithDestroy");
  AddTask<CreateVFXOnlyPositionAction>("CreateVFXOnlyPosition");
  AddTask<CreateVFXOnlyPositionWithParamsAction>("CreateVFXOnlyPositionWithParams");
  AddTask<CreateSfxTask>("CreateSfx");
  AddTask<SetActiveProjectileActionTask>("SetActiveProjectile");
  AddTask<SetColorTask>("SetColor");
}

}  // namespace Tovaru::Game
