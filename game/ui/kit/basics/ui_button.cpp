/*
 * Sounds the press and notes the place of a click before the pointer's events go on to the base
 * button, while the callbacks raise the base's events themselves, for code that stands in for the
 * player.
 */
#include "game/ui/kit/basics/ui_button.h"

#include "foundation/base/di.h"
#include "game/api/sound.h"

namespace Tovaru::Game {

namespace {

struct LastClick {
  engine::Vec2 point;
};

}  // namespace

engine::Vec2& UIButton::ClickPositionLast() { return The<LastClick>().point; }

void UIButton::OnDownCallback() {
  if (!IsInteractableItself()) return;
  SoundPress();
  presses.Raise();
}

void UIButton::OnUpCallback() {
  if (IsInteractableItself()) releases.Raise();
}

void UIButton::OnClickCallback() {
  if (IsInteractableItself()) clicks.Raise();
}

void UIButton::OnPointerDown(const engine::ui::PointerEvent& event) {
  if (IsInteractable()) SoundPress();
  Button::OnPointerDown(event);
}

void UIButton::OnPointerClick(const engine::ui::PointerEvent& event) {
  ClickPositionLast() = event.point;  // first: what the click buys flies from here
  // Only its own switch is off: a button that its groups block does not raise this.
  if (!IsInteractableItself() && engine::ui::IsInteractableInGroups(GetObject())) clicksWhileOff.Raise();
  Button::OnPointerClick(event);
}

void UIButton::SoundPress() {
  if (Sound().empty()) return;
  const LazyInject<ISfxManager> sounds;  // none while the game starts
  // The base's sound is named outright, since the override here is empty.
  sounds ? sounds->Play(Sound()) : Button::SoundClick();
}

}  // namespace Tovaru::Game
