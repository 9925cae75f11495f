#pragma once
#include "engine/ui/axis.h"
#include "engine/ui/image.h"
#include "engine/ui/selectable.h"

namespace engine::ui {

// A value between two ends, which the player drags; also a bar that only shows how far something is:
//
//   "slider": { "max": 10, "whole": true, "fill": "#Fill", "handle": "#Way/Handle" }
//
class Slider final : public Selectable, public IDrag {
 public:
  float Value() const { return value; }
  void SetValue(float next) { Set(next, true); }  // within its ends
  void SetValueSilently(float next) { Set(next, false); }
  float Share() const;  // of the way, from 0 to 1
  void SetShare(float share) { SetValue(Lerp(min, max, share)); }
  float Min() const { return min; }
  float Max() const { return max; }
  void SetEnds(float low, float high);
  void SetWhole(bool on);  // whole numbers only
  const Event<float>& OnChanged() const { return changes; }

  void OnCreated() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent&) override {}

  static void Fields(auto& self, auto& field) {
    Selectable::Fields(self, field);
    field("min", self.min);
    field("max", self.max);
    field("value", self.value);
    field("whole", self.whole);
    field("along", self.along);
    field("fill", self.fill, {.optional = true});
    field("handle", self.handle, {.optional = true});
  }

 private:
  void Set(float next, bool tell);
  float Allowed(float next) const;
  void Follow(const PointerEvent& event);
  void ShowValue();

  float min = 0, max = 1, value = 0;
  bool whole = false;
  Axis along = Axis::Horizontal;
  Ref<Image> fill;     // filled as far as the value is
  Ref<Object> handle;  // moves from one end of its parent to the other
  EventSource<float> changes;
};

}  // namespace engine::ui
