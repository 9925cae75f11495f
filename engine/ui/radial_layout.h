#pragma once
#include "engine/ui/layout.h"

namespace engine::ui {

// Children on an arc around its middle. They share the angle between the two limits, the first one standing
// at the start angle; degrees count against the clock from the right.
//
//   "radial": { "distance": 200, "maxAngle": 180 }
class RadialLayout final : public LayoutGroup {
 public:
  void SetArc(float min, float max, float start) {
    Set(minAngle, min), Set(maxAngle, max), Set(startAngle, start);
  }
  void ResetChildRotation();

  static void Fields(auto& self, auto& field) {
    LayoutGroup::Fields(self, field);
    field("minAngle", self.minAngle);
    field("maxAngle", self.maxAngle);
    field("startAngle", self.startAngle);
    field("startElementAngle", self.startElementAngle);
    field("distance", self.distance);
    field("autoRotateChild", self.autoRotateChild);
  }

 protected:
  void Arrange(Axis axis) override;

 private:
  float minAngle = 0, maxAngle = 360, startAngle = 0;
  float distance = 100;
  bool autoRotateChild = false;  // each is turned by its angle
  float startElementAngle = 0;   // and by this one
};

}  // namespace engine::ui
