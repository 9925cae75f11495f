#pragma once
#include "engine/ui/element.h"
#include "engine/ui/pointer.h"

namespace engine::ui {

// Tells how two fingers on its object move: towards each other is above 0, apart is below. A step of the
// wheel is a short pinch.
class PinchZoomUI final : public RectComponent,
                          public IPointerDown,
                          public IPointerUp,
                          public IDrag,
                          public IScroll {
 public:
  bool DetectEnabled() const { return detects; }
  void SetDetectEnabled(bool on);  // off: it forgets the fingers
  bool InPinch() const { return inPinch; }
  float ScaleDiff() const { return scaleDiff; }
  void SetScaleDiff(float value) { changes.Raise(scaleDiff = value); }

  const Event<>& OnPinchStarted() const { return starts; }
  const Event<>& OnPinchEnded() const { return ends; }
  const Event<float>& OnScaleDiffChanged() const { return changes; }

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent&) override {}
  void OnScroll(const PointerEvent& event) override;
  void OnLateFrame() override;
  void OnDeactivated() override { Forget(); }

  static void Fields(auto& self, auto& field) {
    field("scaleSpeed", self.scaleSpeed);
    field("wheelStep", self.wheelStep);
  }

 private:
  struct Finger {
    int pointer = 0;
    Vec2 point;
  };
  float Span() const { return Distance(fingers[0].point, fingers[1].point); }
  void Forget();
  void EndPinch();

  float scaleSpeed = 0.001f;    // for each pixel
  float wheelStep = 100;        // pixels that a step of the wheel stands for
  std::vector<Finger> fingers;  // the first two pinch
  float toldSpan = 0;
  float scaleDiff = 0;
  bool detects = true, inPinch = false;
  EventSource<> starts, ends;
  EventSource<float> changes;
};

}  // namespace engine::ui
