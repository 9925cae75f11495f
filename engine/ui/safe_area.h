#pragma once
#include "engine/ui/layout.h"

namespace engine::ui {

// Covers its parent, a canvas or whatever fills one, except for what notches, rounded corners and bars of the
// system hide. What lies below it can hang on its edges:
//
//   { "name": "Safe", "safeArea": {}, "children": [{ "name": "Close", "rect": { "anchor": "top right" } }] }
class SafeArea final : public LayoutDriver {
 public:
  void OnActivated() override;
  void OnDeactivated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("left", self.left);
    field("bottom", self.bottom);
    field("right", self.right);
    field("top", self.top);
  }

 protected:
  void Arrange(Axis axis) override;

 private:
  bool left = true, bottom = true, right = true, top = true;  // the edges it keeps away from
  Subscription screen;
};

}  // namespace engine::ui
