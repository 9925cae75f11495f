#pragma once
#include <set>

#include "game/core/configs/all_configs.h"

namespace Tovaru::Game {

// The files, and the names from other content that they speak of.
struct GameContent : AllConfigs {
  std::map<std::string, std::set<std::string>> units;  // the skills of each unit of the game
  std::map<ClassType, std::string> enemies;            // what waves send: the first unit of each class
  std::set<UnitPropertyKey> unitProperties;
  struct Category {
    std::string key;
    std::set<std::string> groups;
  };
  std::vector<Category> propertyCategories;  // in their order
  std::vector<std::string> castleTabs;       // the category of each; empty for a tab of something else
  std::set<std::string> unitLooks;
  std::set<std::string> locationLooks;
  std::set<std::string> texts;  // their keys
};

// What does not fit together, as sentences that name the thing.
std::vector<std::string> FindFaults(const GameContent& content);

}  // namespace Tovaru::Game
