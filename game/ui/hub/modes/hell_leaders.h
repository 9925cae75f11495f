#pragma once
#include "game/core/configs/hell_mode_config.h"

namespace Tovaru::Game {

// The player among his rivals in hell mode, the furthest first and each with his place.
struct HellModeLeaders {
  HellModeLeaders(const HellModeConfig& config, FakePlayer me);
  const FakePlayer& Me() const { return rows[own]; }

  std::vector<FakePlayer> rows;
  size_t own = 0;
};

}  // namespace Tovaru::Game
