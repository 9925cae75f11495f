#pragma once
#include "game/api/upgrades.h"

namespace Tovaru::Game {

// It has its turn in the start, and nothing to do yet.
struct LabsUpgradeManager final : ILabsUpgradeManager {
  float GetUnitPropertyUpgradePercent(const UnitPropertyKey&) const override { return 0; }
  bool IsAvailableLabButton() const override { return false; }
  bool HasOpenAnyLab() const override { return false; }
  int32_t GetUpgradeAvailableCount() const override { return 0; }
};

}  // namespace Tovaru::Game
