/*
 * Works out one look from the interactable, pressed, selected and hovered flags and tells derived
 * classes, then listeners, when it changes. The handlers set a flag and call UpdateLook, which
 * does nothing while the component is inactive. OnActivated makes up for that by showing the
 * current look at once, even an unchanged one.
 */
#include "engine/ui/selectable.h"

namespace engine::ui {

Look Selectable::CurrentLook() const {
  if (!IsInteractable()) return Look::Disabled;
  if (pressed) return Look::Pressed;
  if (selected) return Look::Selected;
  return hovered ? Look::Highlighted : Look::Normal;
}

void Selectable::Show(bool atOnce) {
  const Look next = CurrentLook();
  if (next == look && !atOnce) return;
  // Stored before anyone is told, so GetLook already agrees with the event.
  look = next;
  ShowLook(look, atOnce);
  looks.Raise(look);
}

void Selectable::UpdateLook() {
  if (IsActive()) Show(false);
}

void Selectable::SetInteractable(bool on) {
  interactable = on;
  if (!on) pressed = false;
  UpdateLook();
}

void Selectable::SetSelected(bool on) {
  selected = on;
  UpdateLook();
}

void Selectable::OnActivated() { Show(true); }
void Selectable::OnDeactivated() { pressed = hovered = false; }

void Selectable::OnPointerDown(const PointerEvent&) {
  pressed = IsInteractable();
  UpdateLook();
}

void Selectable::OnPointerUp(const PointerEvent&) {
  pressed = false;
  UpdateLook();
}

void Selectable::OnPointerEnter(const PointerEvent&) {
  hovered = true;
  UpdateLook();
}

void Selectable::OnPointerExit(const PointerEvent&) {
  hovered = false;
  UpdateLook();
}

}  // namespace engine::ui
