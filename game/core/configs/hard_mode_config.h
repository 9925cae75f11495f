#pragma once
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {

// The places that wait for those who have won the others: "hard_mode_config".
struct HardModeConfig {
  std::vector<std::string> FindFaults() const;  // that no battle could be fought with

  int32_t openLocation = 0;  // of the others, to be passed first
  std::vector<LocationData> locations;

  static void Fields(auto& self, auto& field) {
    field("open_location", self.openLocation);
    field("locations", self.locations, {.required = true});
  }
};

}  // namespace Tovaru::Game
