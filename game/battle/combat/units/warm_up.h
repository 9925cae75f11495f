#pragma once
#include "game/api/names.h"

namespace Tovaru::Game::Components {

// On the field from when a location is shown until it is cleared for the player's army.
struct PrepareBattleTag {};

// Whoever fights and falls meanwhile only warms the views up: nothing is earned, heard or felt.
inline bool IsWarmingUp(World& world) {
  struct Preparations {
    Filter<PrepareBattleTag> all;
  };
  return !world.Shared<Preparations>().all.IsEmpty();
}

}  // namespace Tovaru::Game::Components
