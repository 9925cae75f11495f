#pragma once
#include <set>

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

// All files that tune the game, and the names from other content that they speak of.
struct GameContent {
  MainConfig main;
  MapsDataConfig maps;
  HardModeConfig hardMode;
  HellModeConfig hellMode;
  BattleRewardConfig battleRewards;
  CameraConfig camera;
  HubConfig hub;
  HeroesConfig heroes;
  UpgradeHeroesConfig heroLevels;
  SlotsConfig slots;
  ChestsConfig chests;
  CardsConfig cards;
  QuestsConfig quests;
  ShopConfig shop;
  UpgradePropertiesConfig properties;
  UpgradeCategoriesConfig categories;
  ClansVersusConfig clansVersus;
  ClansWarehouseConfig clansWarehouse;

  struct Unit {
    ClassType mainClass{};
    std::set<std::string> skills;
  };
  std::map<std::string, Unit> units;  // those of the game, by id
  std::set<UnitPropertyKey> unitProperties;
  std::set<std::string> unitLooks;
  std::set<std::string> locationLooks;

  template <class Self, class Visitor>
  static void Files(Self& self, Visitor&& file) {
    file("main_config", self.main);
    file("wave_config", self.maps);
    file("hard_mode_config", self.hardMode);
    file("hell_mode_config", self.hellMode);
    file("battle_reward_config", self.battleRewards);
    file("camera_config", self.camera);
    file("hub_config", self.hub);
    file("heroes_config", self.heroes);
    file("upgrade_heroes_config", self.heroLevels);
    file("slots_config", self.slots);
    file("chests_config", self.chests);
    file("cards_config", self.cards);
    file("quests_config", self.quests);
    file("shop_config", self.shop);
    file("upgrade_properties_config", self.properties);
    file("prop_categories_config", self.categories);
    file("clans_versus_config", self.clansVersus);
    file("clans_warehouse_config", self.clansWarehouse);
  }
};

// What does not fit together, as sentences that name the thing.
std::vector<std::string> FindFaults(const GameContent& content);

}  // namespace Tovaru::Game
