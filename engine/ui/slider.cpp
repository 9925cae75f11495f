/*
 * Keeps a number between two ends and shows it as a filled image, a moved handle or both. Presses
 * and drags go through Follow, which turns the point into a share of the way and ends in Set, like
 * the other changes of the value. Set corrects the number first and stays silent if nothing has
 * changed.
 */
#include "engine/ui/slider.h"

namespace engine::ui {

float Slider::Allowed(float next) const {
  if (std::isnan(next)) return min;
  if (whole) next = std::round(next);
  // The ends win over whole numbers: with a max of 2.5, 2.6 is rounded to 3 and comes back as 2.5.
  // The inner max keeps the bounds in order, which std::clamp requires.
  return std::clamp(next, min, std::max(min, max));
}

float Slider::Share() const { return max > min ? (value - min) / (max - min) : 0; }

void Slider::Set(float next, bool tell) {
  next = Allowed(next);
  if (next == value) return;
  value = next;
  ShowValue();
  if (tell) changes.Raise(value);
}

void Slider::SetEnds(float low, float high) {
  min = low;
  max = high;
  SetValue(value);
  // The share can change while the value does not: 5 of 0 to 10 is 0.5, but of 0 to 20 it is 0.25.
  ShowValue();
}

void Slider::SetWhole(bool on) {
  whole = on;
  SetValue(value);
}

void Slider::ShowValue() {
  const float share = Share();
  if (fill) fill->SetFill(share);
  if (!handle) return;
  RectTransform& rect = handle->Rect();
  rect.SetAnchors(WithAlong(along, rect.AnchorMin(), share), WithAlong(along, rect.AnchorMax(), share));
}

void Slider::OnCreated() {
  Selectable::OnCreated();
  value = Allowed(value);
  ShowValue();
}

void Slider::OnPointerDown(const PointerEvent& event) {
  Selectable::OnPointerDown(event);
  Follow(event);
}

void Slider::OnDrag(const PointerEvent& event) { Follow(event); }

void Slider::Follow(const PointerEvent& event) {
  if (!IsInteractable()) return;
  const Object& way = handle && handle->Parent() ? *handle->Parent() : GetObject();
  const engine::Rect area = way.Rect().Local();
  const Vec2 point = way.ToWorld().Inverse().Apply(event.point) - area.Low();
  const float length = Along(along, area.Size());
  if (length > 0) SetShare(Clamp01(Along(along, point) / length));
}

}  // namespace engine::ui
