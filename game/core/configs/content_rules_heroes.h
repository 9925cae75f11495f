#pragma once
#include <set>

#include "game/core/configs/cards_config.h"
#include "game/core/configs/chests_config.h"
#include "game/core/configs/heroes_config.h"
#include "game/core/configs/prop_categories_config.h"
#include "game/core/configs/quests_config.h"
#include "game/core/configs/shop_config.h"
#include "game/core/configs/slots_config.h"
#include "game/core/configs/upgrade_heroes_config.h"
#include "game/core/configs/upgrade_properties_config.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {

// What the player owns, buys and wins, with those parts of the battles that it speaks of.
struct EconomyContent {
  HeroesConfig heroes;
  UpgradeHeroesConfig heroLevels;
  SlotsConfig slots;
  ChestsConfig chests;
  CardsConfig cards;
  QuestsConfig quests;
  ShopConfig shop;
  UpgradePropertiesConfig properties;
  UpgradeCategoriesConfig categories;
  MapsDataConfig maps;
  std::map<std::string, std::set<std::string>> unitSkills;  // the ids of all units, and those of their skills
  std::set<UnitPropertyKey> unitProperties;
};

// What does not fit together, as sentences that name the thing.
std::vector<std::string> FindFaults(const EconomyContent& content);

}  // namespace Tovaru::Game
