#pragma once
#include "engine/render/particles.h"
#include "engine/render/skeletons.h"
#include "engine/ui/element.h"

namespace engine::ui {

// Shows the particles of its object between what lies before and after it:
//
//   "effect": "confetti", "effectGraphic": {}
//
class EffectGraphic final : public Graphic {
 public:
  EffectGraphic() { touchable = false; }
  void Draw(const DrawState& state) override;
};

// Shows the skeleton of its object, or of the nearest one above. It stands on its object's pivot.
//
//   "skeleton": { "skeleton": "hero", "animation": "idle_1" }, "skeletonGraphic": {}
//
// A skeleton with separators has several parts. Each can have a graphic, and other objects stand between
// them.
class SkeletonGraphic final : public Graphic {
 public:
  SkeletonGraphic() { touchable = false; }
  void Draw(const DrawState& state) override;

  static void Fields(auto& self, auto& field) {
    Graphic::Fields(self, field);
    field("part", self.part);
  }

 private:
  int32_t part = SkeletonPlayer::kAllParts;
};

// Turns its object clockwise for ever, in real time:  "spin": 300  (degrees a second).
class Spin final : public Component {
 public:
  void OnFrame() override;

  static void Fields(auto& self, auto& field) { field("speed", self.speed); }

 private:
  float speed = 0;
  float angle = 0;
};

}  // namespace engine::ui
