/*
 * Turns two fingers or a wheel step into a start, changes of scale and an end. Pointer events just
 * store where the fingers are; the late frame compares their span with the one told last, so many
 * drags in a frame raise one change.
 */
#include "engine/ui/pinch.h"

namespace engine::ui {

void PinchZoomUI::SetDetectEnabled(bool on) {
  detects = on;
  if (!on) Forget();
}

// Without its fingers no release could end the pinch.
void PinchZoomUI::Forget() {
  fingers.clear();
  EndPinch();
}

void PinchZoomUI::EndPinch() {
  // Calls without a pinch under way raise nothing.
  if (std::exchange(inPinch, false)) ends.Raise();
}

void PinchZoomUI::OnPointerDown(const PointerEvent& event) {
  if (!detects) return;
  fingers.push_back({event.pointer, event.point});
  if (fingers.size() != 2) return;
  toldSpan = Span();
  inPinch = true;
  starts.Raise();
}

void PinchZoomUI::OnPointerUp(const PointerEvent& event) {
  std::erase_if(fingers, [&](const Finger& finger) { return finger.pointer == event.pointer; });
  if (fingers.size() < 2) return EndPinch();
  toldSpan = Span();  // a third finger may have taken over: that is no movement
}

void PinchZoomUI::OnDrag(const PointerEvent& event) {
  for (Finger& finger : fingers) {
    if (finger.pointer == event.pointer) finger.point = event.point;
  }
}

void PinchZoomUI::OnLateFrame() {
  if (!inPinch || Span() == toldSpan) return;
  const float before = std::exchange(toldSpan, Span());
  // Fingers that go from 200 to 150 pixels apart give 50 * 0.001 = 0.05 at the default speed.
  SetScaleDiff((before - toldSpan) * scaleSpeed);
}

void PinchZoomUI::OnScroll(const PointerEvent& event) {
  if (!detects || inPinch || event.wheel.y == 0) return;
  inPinch = true;
  starts.Raise();
  SetScaleDiff(-event.wheel.y * wheelStep * scaleSpeed);
  EndPinch();
}

}  // namespace engine::ui
