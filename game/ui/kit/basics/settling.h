#pragma once
#include "engine/core/clock.h"

namespace Tovaru::Game {

// Begins when something else comes below the player's finger. Until it is over, taps there do nothing: the
// second one of a double tap was meant for what had been there.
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
