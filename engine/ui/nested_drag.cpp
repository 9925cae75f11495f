/*
 * Sends a drag either to the helper on the dragged object or to the scroll view above and its
 * helpers. The press finds both sides and is told to both, as no direction is known yet. The begin
 * chooses one side, which then holds until the end; a drag is under way as long as last is set.
 */
#include "engine/ui/nested_drag.h"

namespace engine::ui {

bool NestedScrollController::CanInteract() const {
  return scrollRect && (scrollRect->Scrolls(Axis::Horizontal) || scrollRect->Scrolls(Axis::Vertical));
}

// Both are looked for at each press, since rows are moved from list to list.
void NestedScrollDrag::OnPressForDrag(const PointerEvent& event) {
  // Starts at the parent, so a scroll view on the object itself is only the second choice.
  const Object* parent = GetObject().Parent();
  outer = parent ? parent->FindAbove<ScrollView>() : nullptr;
  if (!outer) outer = GetObject().Find<ScrollView>();
  TellOuter(&IDrag::OnPressForDrag, &INestedDragHelper::OnInitializePotentialDrag, event);
  auto* helper = GetObject().Find<INestedDragHelper>();
  own = helper && helper->CanInteract() ? helper : nullptr;
  if (own) own->OnInitializePotentialDrag(event);
}

void NestedScrollDrag::OnBeginDrag(const PointerEvent& event) {
  const Vec2 way = event.point - event.pressPoint;
  const float x = std::abs(way.x), y = std::abs(way.y);
  // With only horizontal set, a way of (30, 10) stays here and (10, 30) goes to the parent. An
  // exact diagonal stays with the own helper.
  routeToParent = !own || (x > y && !horizontal) || (y > x && !vertical);
  // Set before telling, so that a deactivation during the call still ends the drag.
  last = event;
  Tell(&IDrag::OnBeginDrag, &INestedDragHelper::OnBeginDrag, event);
}

void NestedScrollDrag::OnDrag(const PointerEvent& event) {
  if (!last) return;
  last = event;
  Tell(&IDrag::OnDrag, &INestedDragHelper::OnDrag, event);
}

void NestedScrollDrag::OnEndDrag(const PointerEvent& event) {
  // Emptied first, so the end is passed on only once.
  if (std::exchange(last, std::nullopt)) Tell(&IDrag::OnEndDrag, &INestedDragHelper::OnEndDrag, event);
}

// A row that goes away under the finger gets no release; the list must not stay in its drag for ever.
void NestedScrollDrag::OnDeactivated() {
  if (!last) return;
  // A copy, since OnEndDrag empties last while the event is still in use.
  PointerEvent event = *last;
  event.touched = nullptr;
  OnEndDrag(event);
}

void NestedScrollDrag::Tell(ViewCall view, HelperCall helper, const PointerEvent& event) {
  if (routeToParent) return TellOuter(view, helper, event);
  if (own) (own.Get()->*helper)(event);
}

void NestedScrollDrag::TellOuter(ViewCall view, HelperCall helper, const PointerEvent& event) {
  if (!outer) return;
  // Collected before any call, as a call may change the components; the Refs are checked again
  // below.
  std::vector<Ref<INestedDragHelper>> helpers;
  for (const auto& component : outer->GetObject().Components()) {
    auto* found = dynamic_cast<INestedDragHelper*>(component.get());
    if (found && component->IsActive()) helpers.emplace_back(found);
  }
  if (outer->IsActive()) (outer.Get()->*view)(event);
  for (const auto& each : helpers) {
    if (each) (each.Get()->*helper)(event);
  }
}

}  // namespace engine::ui
