/*
 * Decides what pointers reach and how masks and groups act on what is below them. Points are
 * tested in an object's own space, so turned and scaled objects work too.
 */
#include "engine/ui/element.h"

#include "engine/ui/selectable.h"

namespace engine::ui {

bool Contains(const Object& object, Vec2 worldPoint) {
  return object.Rect().Local().Contains(object.ToWorld().Inverse().Apply(worldPoint));
}

bool Graphic::IsTouched(const TouchState& state) const {
  return touchable && state.blocked && Contains(GetObject(), state.point);
}

void Group::SetInteractable(bool on) {
  // Looks are updated only on a real change, since this visits everything below.
  if (std::exchange(interactable, on) == on) return;
  for (Selectable* selectable : GetObject().AllBelow<Selectable>()) selectable->UpdateLook();
}

bool IsInteractableInGroups(const Object& object) {
  // Starts at the object itself; one active group that is switched off is enough.
  for (const Object* at = &object; at; at = at->Parent()) {
    const Group* group = at->Find<Group>();
    if (group && group->IsActive() && !group->IsInteractable()) return false;
  }
  return true;
}

void Mask::BeginDraw(DrawState& state) {
  const engine::Rect bounds = Rect().WorldBounds();
  // Pixels run downwards, so low and high change places and are sorted again.
  const Vec2 a = state.toTarget.Apply(bounds.Low()), b = state.toTarget.Apply(bounds.High());
  state.list.PushClip(engine::Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)},
                                            {std::max(a.x, b.x), std::max(a.y, b.y)}));
}

void Mask::BeginTouch(TouchState& state) const {
  state.blocked = state.blocked && Contains(GetObject(), state.point);
}

}  // namespace engine::ui
