#pragma once
#include "game/api/keys.h"

namespace Tovaru::Game {

// How far the levels of a property take the battle's camera back.
struct CameraScaleData {
  UnitPropertyKey key;
  float scaleFactor = 0;
  float levelScale = 0;

  static void Fields(auto& self, auto& field) {
    field("property_id", self.key, {.required = true});
    field("scale", self.scaleFactor, {.required = true});
    field("level_scale", self.levelScale);
  }
};

// "camera_config"
struct CameraConfig {
  std::vector<CameraScaleData> cameraScales;

  static void Fields(auto& self, auto& field) { field("camera", self.cameraScales, {.required = true}); }
};

}  // namespace Tovaru::Game
