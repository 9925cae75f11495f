#pragma once
#include "game/api/battle.h"

namespace Tovaru::Game {

// It has its turn in the start, and nothing to do yet.
struct ClansVersusManager final : IClansVersusManager {
  bool StartBattle() const override { return false; }  // no clan has a war yet
};

}  // namespace Tovaru::Game
