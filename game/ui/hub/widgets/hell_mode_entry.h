#pragma once
#include "framework/alerts/alerts.h"

namespace Tovaru::Game {

// Explains hell mode.
struct HellModeInfoAlert final : GameCore::Features::Alerts::GameAlert {};

// The<HellModeScreens>(): whoever declares the mode's fragment and the view of that alert says so here.
struct HellModeScreens {
  bool areDeclared = false;
};

}  // namespace Tovaru::Game
