/*
 * Holds an on or off state, shows it with marks and a sliding knob, and keeps toggles under the
 * same RadioGroup exclusive. A click goes through Set, which asks the nearest group above,
 * switches its chosen toggle off first and then changes this one. An inactive toggle skips the
 * group, and OnActivated settles the conflict when it comes back.
 */
#include "engine/ui/toggle.h"

#include "engine/audio/play.h"
#include "engine/core/clock.h"

namespace engine::ui {

namespace {

constexpr float kSlideSeconds = 0.12f;

}  // namespace

Toggle* RadioGroup::Chosen() const {
  for (Toggle* toggle : GetObject().AllBelow<Toggle>()) {
    // Toggles that belong to a group nested further down are passed over.
    if (toggle->IsOn() && toggle->GetObject().FindAbove<RadioGroup>() == this) return toggle;
  }
  return nullptr;
}

void Toggle::Set(bool value, bool tell) {
  if (value == on) return;
  const RadioGroup* group = IsActive() ? GetObject().FindAbove<RadioGroup>() : nullptr;
  if (group) {
    Toggle* chosen = group->Chosen();
    if (!value && chosen == this && !group->CanBeEmpty()) return;
    if (value && chosen) {
      chosen->on = false;
      chosen->ShowState(false);
      // The listeners called next may destroy this toggle or turn it on themselves. The Ref shows
      // the first and the on flag the second, and in both cases nothing is left to do.
      Ref<Toggle> self = this;
      if (tell) chosen->changes.Raise(false);
      if (!self || on) return;  // a listener has seen to it
    }
  }
  on = value;
  ShowState(!IsActive());
  if (tell) changes.Raise(on);
}

void Toggle::ShowState(bool atOnce) {
  if (mark) mark->SetActive(on);
  if (unmark) unmark->SetActive(!on);
  if (atOnce) slid = on ? 1 : 0;
  PlaceKnob();
}

void Toggle::PlaceKnob() {
  if (!knob) return;
  RectTransform& rect = knob->Rect();
  rect.SetAnchors({slid, rect.AnchorMin().y}, {slid, rect.AnchorMax().y});
  rect.SetPivot({slid, rect.Pivot().y});
}

void Toggle::OnCreated() {
  Selectable::OnCreated();
  ShowState(true);
}

void Toggle::OnActivated() {
  Selectable::OnActivated();
  const RadioGroup* group = on ? GetObject().FindAbove<RadioGroup>() : nullptr;
  for (const Toggle* other : group ? group->GetObject().AllBelow<Toggle>() : std::vector<Toggle*>()) {
    if (other != this && other->IsActive() && other->IsOn()) on = false;  // chosen while this one was away
  }
  ShowState(true);
}

void Toggle::OnFrame() {
  const float end = on ? 1 : 0;
  if (slid == end || !knob) return;
  const float step = The<Clock>().UnscaledDelta() / kSlideSeconds;
  // In frames of 0.02 seconds the knob moves a sixth of its way each time, and the clamp makes it
  // land exactly on the end.
  slid = std::clamp(end, slid - step, slid + step);
  PlaceKnob();
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (!IsInteractable()) return;
  audio::PlaySound("tap");
  SetOn(!on);
}

void Toggle::BeginDraw(DrawState& state) {
  if (GetLook() == Look::Disabled) state.tone = Tone::Grey;
}

}  // namespace engine::ui
