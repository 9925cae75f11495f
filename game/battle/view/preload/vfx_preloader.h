#pragma once
#include <set>

#include "foundation/base/di.h"
#include "foundation/base/pools.h"
#include "game/battle/view/preload/template_shelf.h"
#include "game/core/configs/battle_config.h"
#include "game/core/configs/fx_config.h"

namespace Tovaru::Game {

// The templates of projectiles and effects, with their pools filled. A battle goes on without those that
// cannot be loaded: they are logged, read as none, and are tried again by the next preload.
class VfxPreloader {
 public:
  VfxPreloader(TemplateShelf& shelf, const PrepoolConfig& prepoolConfig, const BattleConfig& battleConfig,
               const FXConfig& fxConfig)
      : shelf(shelf), prepoolConfig(prepoolConfig), battleConfig(battleConfig), fxConfig(fxConfig) {}

  engine::Task<> Preload();

  engine::Object* Projectile() const { return projectile.Get(); }  // what all projectiles are copies of
  engine::Task<engine::Ref<engine::Object>> GetTemplate(std::string asset, engine::CancelToken token = {});
  // One of those of the key, by chance.
  engine::Task<engine::Ref<engine::Object>> GetTemplatesByKeys(VfxKey key, engine::CancelToken token = {});

 private:
  engine::Task<engine::Ref<engine::Object>> WarmPool(std::string asset, int32_t count);

  TemplateShelf& shelf;
  const PrepoolConfig& prepoolConfig;
  const BattleConfig& battleConfig;
  const FXConfig& fxConfig;
  LazyInject<CustomPool::PoolManager> pools;
  engine::Ref<engine::Object> projectile;
  std::map<VfxKey, std::vector<std::string>> assetsByKeys;
  std::set<std::string> missing;  // since the last preload
};

}  // namespace Tovaru::Game
