#pragma once
#include "engine/ui/element.h"

namespace engine::ui {

// On the content of a long list whose rows stay near their rectangles:  "seenRows": {}
// Children far outside of its parent are neither drawn nor asked for touches, so they cost next to nothing.
class SeenRows final : public Element {
 public:
  engine::Rect Area() const;  // that counts as seen, in the content's own terms
  static bool Reaches(const Object& row, const engine::Rect& area);

  static void Fields(auto& self, auto& field) { field("margin", self.margin, {.min = 0}); }

 private:
  float margin = 100;  // by which a row may draw beyond itself
};

}  // namespace engine::ui
