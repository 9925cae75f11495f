#pragma once
#include "engine/ui/element.h"

namespace engine::ui {

// Whenever its object is switched on, it fades in and grows to its size with a small overshoot, in real time.
// When its canvas leaves, it shrinks again.
//
//   "arrives": 0.85  (the scale it starts from)      "arrives": { "delay": 0.4, "each": 0.1 }
//
// With "each" it waits so much longer for every sibling before it: a row of them comes one after the other.
// Such waits count from the arrival of what lies around it; what is switched on later comes at once. With
// "sound" it is also heard.
//
// Only what is drawn changes: for layouts and touches it is in its place at once.
class Arrival final : public Element {
 public:
  void OnActivated() override;
  void BeginDraw(DrawState& state) override;
  void EndDraw(const DrawState& state) override;

  static void Fields(auto& self, auto& field) {
    field("from", self.from, {.min = 0});
    field("delay", self.delay, {.min = 0});
    field("each", self.each, {.min = 0});
    field("sound", self.sound);
  }

 private:
  float from = 1;
  float delay = 0, each = 0;
  std::string sound;
  double activatedAt = 0;
  float late = 0;
};

// For a BeginDraw: the object and all below it are drawn larger or smaller.
void ScaleAboutCenter(DrawState& state, const Object& object, float scale);

}  // namespace engine::ui
