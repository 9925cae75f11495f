#include "game/app/remote_configs.h"

#include "engine/core/wait.h"
#include "game/core/configs/battle_reward_config.h"
#include "game/core/configs/camera_config.h"
#include "game/core/configs/cards_config.h"
#include "game/core/configs/chests_config.h"
#include "game/core/configs/clans_versus_config.h"
#include "game/core/configs/clans_warehouse_config.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/core/configs/hell_mode_config.h"
#include "game/core/configs/heroes_config.h"
#include "game/core/configs/hub_config.h"
#include "game/core/configs/prop_categories_config.h"
#include "game/core/configs/quests_config.h"
#include "game/core/configs/shop_config.h"
#include "game/core/configs/slots_config.h"
#include "game/core/configs/upgrade_heroes_config.h"
#include "game/core/configs/upgrade_properties_config.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {

MainConfig& LoadMainConfig(GameConfigs& configs) { return configs.LoadUnpatched<MainConfig>("main_config"); }

engine::Task<> LoadOtherConfigs(GameConfigs& configs) {
  std::vector<engine::Task<>> loads;
  loads.push_back(configs.Load<MapsDataConfig>("wave_config"));
  loads.push_back(configs.Load<UpgradePropertiesConfig>("upgrade_properties_config"));
  loads.push_back(configs.Load<UpgradeCategoriesConfig>("prop_categories_config"));
  loads.push_back(configs.Load<BattleRewardConfig>("battle_reward_config"));
  loads.push_back(configs.Load<HubConfig>("hub_config"));
  loads.push_back(configs.Load<CardsConfig>("cards_config"));
  loads.push_back(configs.Load<ShopConfig>("shop_config"));
  loads.push_back(configs.Load<HeroesConfig>("heroes_config"));
  loads.push_back(configs.Load<SlotsConfig>("slots_config"));
  loads.push_back(configs.Load<UpgradeHeroesConfig>("upgrade_heroes_config"));
  loads.push_back(configs.Load<ChestsConfig>("chests_config"));
  loads.push_back(configs.Load<QuestsConfig>("quests_config"));
  loads.push_back(configs.Load<CameraConfig>("camera_config"));
  loads.push_back(configs.Load<HellModeConfig>("hell_mode_config"));
  loads.push_back(configs.Load<HardModeConfig>("hard_mode_config"));
  loads.push_back(configs.Load<ClansVersusConfig>("clans_versus_config"));
  loads.push_back(configs.Load<ClansWarehouseConfig>("clans_warehouse_config"));
  return engine::All(std::move(loads));
}

}  // namespace Tovaru::Game
