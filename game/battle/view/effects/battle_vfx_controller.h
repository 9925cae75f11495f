#pragma once
#include "foundation/base/di.h"
#include "foundation/base/pools.h"
#include "game/api/battle.h"
#include "game/battle/view/base_controller.h"
#include "game/core/configs/fx_config.h"

namespace Tovaru::Game {

class BattlePreloadManager;
class ProjectileViewController;

// Hands out the objects of effects and projectiles, and takes them back. Found in "core".
class BattleVfxController final : public BaseController, public IBattleVfxController {
 public:
  void Init() override;
  const FXConfig& Presets() const { return Needed(presets); }

  // An instance out of its pool, switched on, at the origin. None when there is no such template.
  engine::Task<engine::Ref<engine::Object>> Spawn(std::string asset, engine::CancelToken token = {});
  engine::Task<engine::Ref<engine::Object>> Spawn(VfxKey key, engine::CancelToken token = {});
  void ReleaseInstance(engine::Ref<engine::Object> instance);

  // It appears in the next frame, with what the caller has put on the entity by then.
  Entity CreateVfx(const VfxKey& key, Vec3 position, World& world) override;
  void CancelKeyedEffects() { keyedLoads.Cancel(); }  // those that have not appeared yet

  // Give a projectile its ProjectileController. None when it is gone meanwhile.
  engine::Task<engine::Ref<ProjectileViewController>> CreateProjectile(Entity entity);
  // For one that its skill moves; its look does not wait for a start.
  engine::Task<engine::Ref<ProjectileViewController>> CreateProjectileController(Entity entity);

 private:
  engine::Task<engine::Ref<engine::Object>> Take(engine::Task<engine::Ref<engine::Object>> loading);
  engine::Task<engine::Ref<engine::Object>> SpawnInNextFrame(VfxKey key, engine::CancelToken token);
  engine::Object& ProjectilePattern();

  const FXConfig* presets = nullptr;
  engine::CancelSource keyedLoads;
  engine::Ref<engine::Object> bareProjectile;
  LazyInject<CustomPool::PoolManager> pools;
  LazyInject<BattlePreloadManager> preload;
};

}  // namespace Tovaru::Game
