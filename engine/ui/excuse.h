#pragma once
#include "engine/scene/templates.h"

namespace engine::ui {

// Why something that the check of screens would call a fault is meant, here and in all below:
//
//   "excuse": { "cut": "Players choose names of any length" }
//
struct Excuse final : Component {
  std::string key, placeholder, cut, glyph, overlap, reach;

  static void Fields(auto& self, auto& field) {
    field("key", self.key);                  // a key is shown for want of its term
    field("placeholder", self.placeholder);  // {0}
    field("cut", self.cut);                  // a text is cut, or leaves its box or the window
    field("glyph", self.glyph);              // no font has one of its letters
    field("overlap", self.overlap);
    field("reach", self.reach);  // a control cannot be tapped, or is partly outside the window
  }
};

}  // namespace engine::ui
