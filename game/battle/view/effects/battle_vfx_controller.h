#pragma once
#include "foundation/assets/addressable_asset.h"
#include "foundation/base/di.h"
#include "foundation/base/pools.h"
#include "game/api/keys.h"
#include "game/battle/view/base_controller.h"

namespace Tovaru::Game {

class BattlePreloadManager;

// Hands out the objects of effects and projectiles, and takes them back. Found in "core".
class BattleVfxController final : public BaseController {
 public:
  void Init() override;

  // An instance out of its pool, switched on, at the origin. None when there is no such template.
  engine::Task<engine::Ref<engine::Object>> Spawn(AddressableSceneObject asset,
                                                  engine::CancelToken token = {});
  engine::Task<engine::Ref<engine::Object>> Spawn(VfxKey key, engine::CancelToken token = {});
  void ReleaseInstance(engine::Ref<engine::Object> instance);

 private:
  engine::Task<engine::Ref<engine::Object>> Take(engine::Task<engine::Ref<engine::Object>> loading);

  LazyInject<CustomPool::PoolManager> pools;
  LazyInject<BattlePreloadManager> preload;
};

}  // namespace Tovaru::Game
