#pragma once
#include "engine/data/fields.h"
#include "foundation/base/configs_provider.h"

namespace Tovaru::Game {

// The templates of the game's own alerts, by their address: content/config/meta/alerts.json.
struct GameAlertsParams : Providers::Configs::BaseConfig {
  std::string hellModeBuyEnergyAlertCanvas, hellModeInfoAlertCanvas, clansVersusChestInfoAlertCanvas;

  static void Fields(auto& self, auto& field) {
    field("hellModeBuyEnergyAlertCanvas", self.hellModeBuyEnergyAlertCanvas);
    field("hellModeInfoAlertCanvas", self.hellModeInfoAlertCanvas);
    field("clansVersusChestInfoAlertCanvas", self.clansVersusChestInfoAlertCanvas);
  }
};

}  // namespace Tovaru::Game
