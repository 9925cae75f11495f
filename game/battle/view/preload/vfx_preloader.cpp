/*
 * Loads the templates of effects and fills their pools ahead of a battle. An effect that cannot be
 * loaded is logged, remembered as missing and answered with null, so it does not fail the whole
 * preload. Requests by key leave out the assets known to be missing and pick among the rest.
 */
#include "game/battle/view/preload/vfx_preloader.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

using engine::Object;
using engine::Ref;

engine::Task<> VfxPreloader::Preload() {
  // Gives assets that failed in an earlier preload another chance.
  missing.clear();
  std::vector<engine::Task<Ref<Object>>> loading;
  for (const auto& preset : fxConfig.presets) {
    if (!preset) continue;  // of an unknown type
    const std::vector<std::string> assets = preset->Templates();
    if (preset->generateKey) assetsByKeys[preset->id] = assets;
    // The task gets its own copy of the name, since this list is gone before the task is awaited.
    for (const std::string& asset : assets) loading.push_back(WarmPool(asset, prepoolConfig.vfxCount));
  }
  projectile = co_await WarmPool(battleConfig.projectileAsset, prepoolConfig.projectilesCount);
  for (const auto& each : loading) co_await each;
}

engine::Task<Ref<Object>> VfxPreloader::WarmPool(std::string asset, int32_t count) {
  const Ref<Object> pattern = co_await GetTemplate(std::move(asset));
  // A configured count above kMost is cut down to it.
  if (pattern) pools->WarmPool(*pattern, std::min(count, PrepoolConfig::kMost));
  co_return pattern;
}

engine::Task<Ref<Object>> VfxPreloader::GetTemplate(std::string asset, engine::CancelToken token) {
  if (asset.empty() || missing.contains(asset)) co_return nullptr;
  try {
    co_return co_await engine::OrCancelled(shelf.Load(asset), std::move(token));
  } catch (const engine::Cancelled&) {
    // Being cancelled says nothing about the asset, so it must not end up among the missing.
    throw;
  } catch (const std::exception& error) {
    // Several callers can wait for the same failing load; only the first to get here writes to the
    // log.
    if (missing.insert(asset).second)
      DebugUtils::Error("VfxPreloader", "The effect " + asset + " is left out: " + error.what());
    co_return nullptr;
  }
}

engine::Task<Ref<Object>> VfxPreloader::GetTemplatesByKeys(VfxKey key, engine::CancelToken token) {
  const auto known = assetsByKeys.find(key);
  if (known == assetsByKeys.end()) return {};
  // A copy, so that leaving out the missing ones does not change the list kept for the key.
  FXContainer loaded{known->second};
  std::erase_if(loaded.assets, [&](const std::string& asset) { return missing.contains(asset); });
  return GetTemplate(loaded.Pick(), std::move(token));
}

}  // namespace Tovaru::Game
