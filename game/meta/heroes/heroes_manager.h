#pragma once

namespace Tovaru::Game {

// It has its turn in the start, and nothing to do yet.
struct HeroesManager {
  void PostInit() {}
};

}  // namespace Tovaru::Game
