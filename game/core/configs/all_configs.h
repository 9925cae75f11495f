/*
 * Gathers the game's tuning configurations in one record and pairs them with the names of their
 * files. Code that loads or checks them passes a visitor to `Files()`, so it needs no list of its
 * own. A file that the visitor passes over leaves its member as it was.
 */
#pragma once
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
#include "game/core/configs/main_config.h"
#include "game/core/configs/prop_categories_config.h"
#include "game/core/configs/quests_config.h"
#include "game/core/configs/shop_config.h"
#include "game/core/configs/slots_config.h"
#include "game/core/configs/upgrade_heroes_config.h"
#include "game/core/configs/upgrade_properties_config.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {

// All files that tune the game, and what they are read into.
struct AllConfigs {
  MainConfig main;
  MapsDataConfig maps;
  UpgradePropertiesConfig properties;
  UpgradeCategoriesConfig categories;
  BattleRewardConfig battleRewards;
  HubConfig hub;
  CardsConfig cards;
  ShopConfig shop;
  HeroesConfig heroes;
  SlotsConfig slots;
  UpgradeHeroesConfig heroLevels;
  ChestsConfig chests;
  QuestsConfig quests;
  CameraConfig camera;
  HellModeConfig hellMode;
  HardModeConfig hardMode;
  ClansVersusConfig clansVersus;
  ClansWarehouseConfig clansWarehouse;

  // `file` gets a different type of record from call to call, so it has to be generic, such as a
  // lambda with an `auto&` parameter. `self` may be const, for a visitor that just reads. The
  // names have neither folder nor extension, which the caller adds. A configuration without a line
  // here is not reached by a visitor.
  static void Files(auto& self, auto&& file) {
    file("main_config", self.main);
    file("wave_config", self.maps);
    file("upgrade_properties_config", self.properties);
    file("prop_categories_config", self.categories);
    file("battle_reward_config", self.battleRewards);
    file("hub_config", self.hub);
    file("cards_config", self.cards);
    file("shop_config", self.shop);
    file("heroes_config", self.heroes);
    file("slots_config", self.slots);
    file("upgrade_heroes_config", self.heroLevels);
    file("chests_config", self.chests);
    file("quests_config", self.quests);
    file("camera_config", self.camera);
    file("hell_mode_config", self.hellMode);
    file("hard_mode_config", self.hardMode);
    file("clans_versus_config", self.clansVersus);
    file("clans_warehouse_config", self.clansWarehouse);
  }
};

}  // namespace Tovaru::Game
