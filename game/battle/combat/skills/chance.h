#pragma once
#include "engine/core/random.h"
#include "game/api/names.h"

namespace Tovaru::Game::Components {

// A probability from 0 to 1. Each check draws once; 1 always passes.
struct Chance {
  bool Check() const { return value >= The<engine::Random>().Value(); }
  float value = 0;
};

}  // namespace Tovaru::Game::Components
