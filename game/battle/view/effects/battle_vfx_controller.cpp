#include "game/battle/view/effects/battle_vfx_controller.h"

#include "game/battle/view/preload/battle_preload.h"

namespace Tovaru::Game {

using engine::Object;
using engine::Ref;

void BattleVfxController::Init() { bag += DI::Offer<BattleVfxController>(this); }

engine::Task<Ref<Object>> BattleVfxController::Spawn(AddressableSceneObject asset,
                                                     engine::CancelToken token) {
  return Take(preload->Vfx().GetTemplate(asset.AssetGUID(), std::move(token)));
}

engine::Task<Ref<Object>> BattleVfxController::Spawn(VfxKey key, engine::CancelToken token) {
  return Take(preload->Vfx().GetTemplatesByKeys(std::move(key), std::move(token)));
}

engine::Task<Ref<Object>> BattleVfxController::Take(engine::Task<Ref<Object>> loading) {
  const Ref<BattleVfxController> self = this;
  const Ref<Object> pattern = co_await loading;
  co_return self&& pattern ? &pools->SpawnObject(*pattern, true) : nullptr;
}

void BattleVfxController::ReleaseInstance(Ref<Object> instance) {
  if (instance) pools->ReleaseObject(std::move(instance));
}

}  // namespace Tovaru::Game
