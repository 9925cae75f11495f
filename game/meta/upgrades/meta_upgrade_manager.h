#pragma once
#include "game/api/upgrades.h"

namespace Tovaru::Game {

// It has its turn in the start, and nothing to do yet.
struct MetaUpgradeManager final : IMetaUpgradeManager {
  bool IsAvailableUnitPropertyInCategory(const UnitPropertyKey&) const override { return false; }
};

}  // namespace Tovaru::Game
