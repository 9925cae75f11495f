/*
 * Puts visual effects into a battle. A task turns its preset into the address of a template, asks
 * the effects controller for an instance, and hands the entity and the pending object to a
 * coroutine that joins them when the object arrives. The entity or the parent can be gone by then,
 * so both are looked at again after the wait. An entity for which nothing can be shown is marked
 * with Destroy, not removed on the spot.
 */
#include "game/battle/view/effects/spawn_effect.h"

#include "foundation/base/logger.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/effects/declare.h"

namespace Tovaru::Game::Components {

namespace {

struct EffectServices {
  LazyInject<BattleVfxController> effects;
  LazyInject<ICamerasController> cameras;
};

bool IsInView(Vec3 position) {
  constexpr Vec3 kHalfSize{1.5f, 1.5f, 0.5f};
  // Without a cameras controller every place counts as in view.
  const auto& cameras = The<EffectServices>().cameras;
  return !cameras || cameras->IsVisible(position, kHalfSize);
}

}  // namespace

engine::Task<> ShowEffect(Entity effect, engine::Task<engine::Ref<engine::Object>> spawning, Vec3 position,
                          std::optional<engine::Ref<engine::Object>> parent) {
  engine::Ref<engine::Object> instance;
  try {
    instance = co_await spawning;
  } catch (const engine::Cancelled&) {  // then there is no object, and the entity ends
  }
  auto* controller = instance ? instance->Find<IProjectileFxController>() : nullptr;
  if (instance && !controller) DebugUtils::Error("SpawnEffectTask", instance->Name() + " Not provided");

  // No parent at all means a fixed place, which is fine. A parent that was given but is gone or
  // switched off leaves nothing to follow, so the effect is dropped.
  const bool hasPlace = !parent || (*parent && (*parent)->IsActive());
  if (!controller || !hasPlace || !effect.IsAlive() || effect.Has<Destroy>()) {
    if (const auto& effects = The<EffectServices>().effects) effects->ReleaseInstance(instance);
    if (effect.IsAlive()) effect.Add<Destroy>();
    co_return;
  }
  if (parent) instance->SetParent(parent->Get());
  instance->SetPosition(position);
  effect.Replace(FxView{controller});
  if (!parent) effect.Add<FxSimpleViewController>();
  // Playing comes last, when the object has its parent and position and the entity its FxView.
  controller->InjectPlay(effect);
}

bool ShowEffectAt(Entity effect, const std::string& asset, Vec3 position) {
  if (!effect.IsAlive()) return false;
  const auto& effects = The<EffectServices>().effects;
  if (!effects || asset.empty() || !IsInView(position)) {
    effect.Add<Destroy>();
    return false;
  }
  // The coroutine goes on by itself, so true means that spawning has begun, not that the effect is
  // visible.
  ShowEffect(effect, effects->Spawn(asset), position).Forget();
  return true;
}

Entity SpawnEffectTask::Execute(Vec3 position, World& world) const {
  const Entity effect = CreateEntity(world, EntityType::Battle);
  // When this fails the new entity is already marked with Destroy, so the caller has nothing to
  // clean up.
  return Execute(effect, position) ? effect : Entity();
}

bool SpawnEffectTask::Execute(Entity effect, Vec3 position) const {
  const auto& effects = The<EffectServices>().effects;
  const auto* preset = effects ? effects->Presets().Find<VFXPreset>(vfx.Text()) : nullptr;
  return ShowEffectAt(effect, preset ? preset->asset.Pick() : "", position);
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareFxRecords() {
  using namespace Components;
  // The names are the keys of the records and need not match the types: "SpawnEffectTask" stands
  // for UnitSpawnEffect.
  Blueprints::AddRecord<UnitSpawnEffect>("SpawnEffectTask");
  Blueprints::AddRecord<UpgradeEffect>("UpgradeFX");
  Blueprints::AddRecord<ChangeSkinFX>("ChangeSkinFX");
  Blueprints::AddRecord<DeathFXAsset>("DeathFXAsset");
  Blueprints::AddRecord<DeathSfxAsset>("DeathSfxAsset");
}

}  // namespace Tovaru::Game
