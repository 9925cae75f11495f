/*
 * Turns pointer events into sounds and raised events, and eases a depth that drawing reads as a
 * scale. ShowLook can set that depth at once, OnFrame moves it towards the goal of the current
 * look, and BeginDraw only reads it.
 */
#include "engine/ui/button.h"

#include "engine/audio/play.h"
#include "engine/core/clock.h"
#include "engine/ui/arrival.h"

namespace engine::ui {

namespace {
constexpr float kPressedScale = 0.94f;
constexpr float kRaised = -0.5f;  // the depth of one under the mouse: it comes towards the player
constexpr float kPressSeconds = 0.06f, kReleaseSeconds = 0.12f;
}  // namespace

void Button::Click() {
  if (!IsActive() || !IsInteractable()) return;
  SoundClick();
  clicks.Raise();
}

void Button::SoundClick() { audio::PlaySound(sound); }

void Button::OnPointerDown(const PointerEvent& event) {
  Selectable::OnPointerDown(event);
  if (IsInteractable()) presses.Raise();
}

void Button::OnPointerUp(const PointerEvent& event) {
  Selectable::OnPointerUp(event);
  if (IsInteractable()) releases.Raise();
}

void Button::ShowLook(Look look, bool atOnce) {
  if (atOnce) depth = look == Look::Pressed ? 1 : 0;
}

void Button::OnFrame() {
  const float delta = The<Clock>().UnscaledDelta();
  const float goal = GetLook() == Look::Pressed ? 1 : GetLook() == Look::Highlighted ? kRaised : 0;
  // From 0 to 1 takes 0.06 seconds and back 0.12, at any frame rate; min and max keep a long frame
  // from passing the goal.
  depth = goal > depth ? std::min(goal, depth + delta / kPressSeconds)
                       : std::max(goal, depth - delta / kReleaseSeconds);
}

void Button::BeginDraw(DrawState& state) {
  if (GetLook() == Look::Disabled) state.tone = Tone::Grey;
  // Depth 1 gives a scale of 0.94, the raised -0.5 gives 1.03.
  if (shrink && depth != 0) ScaleAboutCenter(state, GetObject(), 1 + (kPressedScale - 1) * depth);
}

}  // namespace engine::ui
