#pragma once
#include <set>

#include "game/core/configs/all_configs.h"

namespace Tovaru::Game {

// The files, and the names from other content that they speak of.
struct GameContent : AllConfigs {
  struct Unit {
    ClassType mainClass{};
    std::set<std::string> skills;
  };
  std::map<std::string, Unit> units;  // those of the game, by id
  std::set<UnitPropertyKey> unitProperties;
  std::set<std::string> unitLooks;
  std::set<std::string> locationLooks;
};

// What does not fit together, as sentences that name the thing.
std::vector<std::string> FindFaults(const GameContent& content);

}  // namespace Tovaru::Game
