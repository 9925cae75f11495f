#pragma once
#include "engine/ui/selectable.h"

namespace engine::ui {

class Toggle;

// Lets one of the toggles below it be on at a time. The one that goes off says so before the one that comes
// on.
class RadioGroup final : public Element {
 public:
  Toggle* Chosen() const;  // none until one has been turned on
  bool CanBeEmpty() const { return canBeEmpty; }

  static void Fields(auto& self, auto& field) { field("canBeEmpty", self.canBeEmpty); }

 private:
  bool canBeEmpty = false;
};

// A switch, a box with a check mark, a tab:
//
//   "toggle": { "on": true, "mark": "#Track/On", "knob": "#Track/Knob" }
//
class Toggle final : public Selectable, public IPointerClick {
 public:
  bool IsOn() const { return on; }
  void SetOn(bool value) { Set(value, true); }
  void SetOnSilently(bool value) { Set(value, false); }
  const Event<bool>& OnChanged() const { return changes; }

  void OnCreated() override;
  void OnActivated() override;
  void OnFrame() override;
  void OnPointerClick(const PointerEvent&) override;
  void BeginDraw(DrawState& state) override;

  static void Fields(auto& self, auto& field) {
    Selectable::Fields(self, field);
    field("on", self.on);
    field("mark", self.mark, {.optional = true});
    field("unmark", self.unmark, {.optional = true});
    field("knob", self.knob, {.optional = true});
  }

 private:
  void Set(bool value, bool tell);
  void ShowState(bool atOnce);
  void PlaceKnob();

  bool on = false;
  Ref<Object> mark, unmark;  // seen while it is on, and while it is off
  Ref<Object> knob;          // slides from the left end of its parent to the right one
  float slid = 0;
  EventSource<bool> changes;
};

}  // namespace engine::ui
