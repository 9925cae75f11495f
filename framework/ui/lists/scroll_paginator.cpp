/*
 * Turns drags, wheel steps and calls into moves of the scroll content that end on a page. Indices
 * in here count as positions do, so page 2 is index -2; MoveToIndex and LockOnIndex negate the
 * page they are given. The handlers choose an index and pass it to MoveTo, which limits it through
 * Allowed, starts the tween and then selects it. No move starts while the page size is 0, as
 * positions are divided by it.
 */
#include "framework/ui/lists/scroll_paginator.h"

#include "engine/core/numbers.h"

using engine::ui::PointerEvent;

namespace Tovaru::GameCore {

void ScrollPaginator::SetSelectedPageIndex(int32_t index) {
  if (std::exchange(selectedPageIndex, index) != index) selected.Raise(CurrentPage());
}

void ScrollPaginator::Restart(int32_t page) {
  StopMoves();
  indexOffset = page;
  selectedPageIndex = 0;
}

void ScrollPaginator::UpdatePageSize() {
  if (fullPageSize) pageSize = Along(axis, Rect().Size());
}

void ScrollPaginator::SetPosition(float position) {
  Content().SetAnchoredPosition(WithAlong(axis, Content().AnchoredPosition(), position));
}

// A position that lies on a page must not fall short of it by a rounding error.
int32_t ScrollPaginator::IndexAt(float position) const {
  constexpr double kSlack = 1e-4;
  // With pages of 300, a position of -599.99 gives -1.99997; the slack takes it past -2, so the
  // cut yields -2 and not -1.
  const double pages = double(position) / pageSize;
  return engine::Saturate<int32_t>(pages + std::copysign(kSlack, pages));
}

int32_t ScrollPaginator::Allowed(int32_t index) const {
  index = lockIndex.value_or(index);
  // Reported pages and indices run in opposite directions: offset 5 with pages 0 to 9 allows the
  // indices -4 to 5. Unlike clamp, this stays defined when the last page is below the first; the
  // first then wins.
  if (range) index = std::min(std::max(index, indexOffset - range->second), indexOffset - range->first);
  return blockOnContentBounds ? std::clamp(index, -IndexAt(Along(axis, Content().Size())), 0) : index;
}

// ---- Moves ----

void ScrollPaginator::MoveTo(int32_t index, float velocity) {
  StopMoves();  // one that lasts longer would end on its own page
  index = Allowed(index);
  const float target = pageSize * float(index), speed = std::max(std::abs(velocity), minVelocity);
  float seconds = speed > 0 ? std::abs(Position() - target) / speed : 0;
  if (maxTimeMoveToPos > 0) seconds = std::min(seconds, maxTimeMoveToPos);
  move = engine::Tween::Value(Position(), target, seconds, [this](float position) { SetPosition(position); })
             .SetRealTime()
             .SetTarget(*this)
             .OnDone([this] { arrived.Raise(CurrentPage()); });
  // Comes last, so that a listener that starts another move ends this one, and not the other way
  // round.
  SetSelectedPageIndex(index);
}

void ScrollPaginator::MoveToIndex(int32_t index, bool force) {
  if (pageSize <= 0) return;
  if (!force) return MoveTo(-index, moveNextVelocity);
  StopMoves();
  ScrollRect().Stop();
  SetPosition(pageSize * float(Allowed(-index)));
}

void ScrollPaginator::LockOnIndex(int32_t index, bool force) {
  lockIndex = -index;
  MoveToIndex(index, force);
}

// Half way between two pages the one with the higher position wins.
int32_t ScrollPaginator::NearestIndex() const {
  return engine::Saturate<int32_t>(std::floor(Position() / pageSize + 0.5f));
}

// ---- The player ----

void ScrollPaginator::OnPointerUp(const PointerEvent&) {
  // The press has stopped any glide, so a release without a drag must start one again; after a
  // drag OnEndDrag does it.
  if (!startDrag && pageSize > 0) MoveToClosest(0);
}

void ScrollPaginator::OnBeginDrag(const PointerEvent&) {
  StopMoves();  // a button on a page may have taken the press
  startDrag = Position();
}

void ScrollPaginator::OnEndDrag(const PointerEvent&) {
  // The drag ends even without a page size, or the wheel would stay blocked once there is one.
  const float position = Position(), start = std::exchange(startDrag, std::nullopt).value_or(position);
  if (pageSize <= 0) return;
  const float velocity = Along(axis, ScrollRect().Velocity());
  ScrollRect().Stop();
  if (std::abs(velocity) >= moveNextVelocity) {
    // Pages of 300, let go at -350 with velocity -500: the cut gives -1, the fling makes it -2.
    MoveTo(IndexAt(canSkipPagesByFling ? position : start) + (velocity < 0 ? -1 : 1), velocity);
  } else if (minDistanceToNextItem > 0 && std::abs(start - position) > minDistanceToNextItem) {
    MoveTo(IndexAt(start) + (start > position ? -1 : 1), 0);
  } else {
    MoveToClosest(velocity);
  }
}

void ScrollPaginator::OnScroll(const PointerEvent& event) {
  auto* around = event.wheel.x == 0 ? ScrollRect().Outer(engine::ui::Axis::Vertical) : nullptr;
  if (around && around->Content()->Rect().Size().y > around->Rect().Size().y) return around->OnScroll(event);
  const float back = event.wheel.y - event.wheel.x;
  if (startDrag || pageSize <= 0 || back == 0) return;
  // A forced move selects nothing, so at rest only the position says which page is seen.
  const int32_t from = move.IsActive() ? selectedPageIndex : NearestIndex();
  ScrollRect().Stop();
  // Quick steps add up: three of them during a glide from index 0 lead to -1, -2 and -3.
  MoveTo(from + (back > 0 ? 1 : -1), moveNextVelocity);
}

}  // namespace Tovaru::GameCore
