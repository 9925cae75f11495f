#pragma once
#include "engine/core/clock.h"

namespace Tovaru::Game {

// Begins when something comes below the player's finger by itself, or when what he has just tapped gets
// another meaning. Until it is over, taps there do nothing: they were meant for what had been there. For what
// a tap has uncovered, engine::ui::Pointers sees to that.
class Settling {
 public:
  void Begin() { end = Now() + kSeconds; }
  bool IsOver() const { return Now() >= end; }

 private:
  static constexpr double kSeconds = 0.4;
  static double Now() { return engine::The<engine::Clock>().UnscaledTime(); }
  double end = 0;
};

}  // namespace Tovaru::Game
