/*
 * Turns loaded templates into pooled instances for effects and projectiles. Both forms of Spawn
 * wait for a template from the preload manager and then go through Take; CreateVfx returns an
 * entity at once and lets the picture follow. Projectiles get their move and view controllers
 * here, and their ProjectileController only when both are ready.
 */
#include "game/battle/view/effects/battle_vfx_controller.h"

#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/view/effects/spawn_effect.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/battle/view/projectiles/projectile_view.h"

namespace Tovaru::Game {

using engine::Object;
using engine::Ref;

void BattleVfxController::Init() {
  presets = The<Providers::Configs::IConfigsProvider>().GetConfig<FXConfig>();
  // Offered under both types, since the effect actions inject the class itself and other code can
  // ask for the interface.
  bag += DI::Offer<BattleVfxController>(this);
  bag += DI::Offer<IBattleVfxController>(this);
}

engine::Task<Ref<Object>> BattleVfxController::Spawn(std::string asset, engine::CancelToken token) {
  return Take(preload->Vfx().GetTemplate(std::move(asset), std::move(token)));
}

engine::Task<Ref<Object>> BattleVfxController::Spawn(VfxKey key, engine::CancelToken token) {
  return Take(preload->Vfx().GetTemplatesByKeys(std::move(key), std::move(token)));
}

engine::Task<Ref<Object>> BattleVfxController::Take(engine::Task<Ref<Object>> loading) {
  // This controller can go while the template loads. The Ref then turns empty, and pools must not
  // be touched any more.
  const Ref<BattleVfxController> self = this;
  const Ref<Object> pattern = co_await loading;
  co_return self&& pattern ? &pools->SpawnObject(*pattern, true) : nullptr;
}

void BattleVfxController::ReleaseInstance(Ref<Object> instance) {
  if (instance) pools->ReleaseObject(std::move(instance));
}

// ---- Effects by their keys ----

Entity BattleVfxController::CreateVfx(const VfxKey& key, Vec3 position, World& world) {
  const Entity effect = Components::CreateEntity(world, Components::EntityType::Battle);
  Components::ShowEffect(effect, SpawnInNextFrame(key, keyedLoads.Token()), position).Forget();
  return effect;
}

engine::Task<Ref<Object>> BattleVfxController::SpawnInNextFrame(VfxKey key, engine::CancelToken token) {
  const Ref<BattleVfxController> self = this;
  co_await engine::NextFrame(token);
  if (!self) co_return nullptr;
  co_return co_await Spawn(std::move(key), std::move(token));
}

// ---- Projectiles ----

engine::Task<Ref<ProjectileViewController>> BattleVfxController::CreateProjectile(Entity entity) {
  const Ref<ProjectileViewController> view = co_await CreateProjectileController(entity);
  if (!view) co_return nullptr;
  view->ShowFromFirstStep();
  view->StartPlayFxAfterDelay();
  co_return view;
}

engine::Task<Ref<ProjectileViewController>> BattleVfxController::CreateProjectileController(Entity entity) {
  if (!entity.IsAlive()) co_return nullptr;
  Object& instance = pools->SpawnObject(ProjectilePattern(), true);
  const Ref<ProjectileMoveController> move = &instance.Get<ProjectileMoveController>();
  const Ref<ProjectileViewController> view = &instance.Get<ProjectileViewController>();
  move->Init(entity.Get<Components::Position>().value);
  co_await view->Init(entity, this);
  // Both may have gone during the wait. If only the entity has, the instance is still out of its
  // pool and has to be released here, as no ProjectileController leads to it yet.
  if (!view) co_return nullptr;
  if (!entity.IsAlive()) {
    view->Release();
    co_return nullptr;
  }
  entity.Replace(Components::ProjectileController{move, view});
  co_return view;
}

// The picture is also what flies. So where its template is missing, shots are unseen but still hit.
Object& BattleVfxController::ProjectilePattern() {
  if (Object* loaded = preload->Vfx().Projectile()) return *loaded;
  if (!bareProjectile) {
    bareProjectile = &GetObject().AddChild("Projectile");
    // It serves only as a pattern, so it stays switched off. Both components are needed, because
    // CreateProjectileController gets them from each instance.
    bareProjectile->SetActive(false);
    bareProjectile->Add<ProjectileMoveController>();
    bareProjectile->Add<ProjectileViewController>();
  }
  return *bareProjectile;
}

}  // namespace Tovaru::Game
