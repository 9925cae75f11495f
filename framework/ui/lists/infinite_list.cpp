/*
 * Keeps views only for the items near a scroll view's window and shifts their range as the content
 * moves. Each move reaches Invalidate, which adds views on the side it heads for, unloads them on
 * the other and holds the content at the ends of the data. The front of `items` belongs to
 * minIndex and its back to maxIndex, so the three change together. Derived classes supply the
 * views and take them back, from pools or as fresh copies. Moves count only after Initiate.
 */
#include "framework/ui/lists/infinite_list.h"

using engine::Object;
using engine::Vec2;
using engine::ui::Along;
using engine::ui::Axis;
using engine::ui::ListRow;
using engine::ui::WithAlong;

namespace Tovaru::InfiniteScroll {

// ---- Starting ----

void BaseInfiniteController::OnCreated() {
  bag += Scroll().OnMoved().Subscribe([this](Vec2) { Invalidate(); });
}

void BaseInfiniteController::OnStarted() {
  if (initOnStart) Initiate(0);
}

void BaseInfiniteController::Initiate(int32_t index) {
  if (initiated) return;
  Scroll().SetMovement(engine::ui::Movement::Free);  // only the list knows where it ends
  Scroll().SetAxes(axis == Axis::Horizontal, axis == Axis::Vertical);
  InternalInitiate();
  FillFrom(index);
  // Set last, so that moves reported during the set-up are ignored by Invalidate.
  initiated = true;
}

void BaseInfiniteController::ToIndex(int32_t index) {
  if (!IsValidIndex(index)) return;
  // Unloading comes first: it puts the content back to 0, where the new item is to lie, and gives
  // an adapter list spare views to fill from.
  ForceUnloadItems();
  FillFrom(index);
}

void BaseInfiniteController::FillFrom(int32_t index) {
  const bool exists = IsValidIndex(index);
  minIndex = exists ? index : 0;
  // The range starts out empty: 20 to 19 for index 20, so the end brings 20 and the start then 19.
  // Without such an item it is 0 to -1, from which ForceUpdateElements can begin once there is
  // data.
  maxIndex = minIndex - 1;
  lastOffset = 0;
  if (!exists) return;
  TryAddToEnd();
  TryAddToStart();
}

void BaseInfiniteController::ForceUnloadItems() {
  int32_t index = minIndex;
  // The list is already empty while its views are handed back. A view that is gone still uses up
  // its index, or those after it would be unloaded under wrong ones.
  for (const auto& view : std::exchange(items, {})) {
    if (view) UnloadItem(*view, index);
    ++index;
  }
  StopAt(0);
}

// ---- Places ----

float BaseInfiniteController::Offset() const { return NearEdge(*Scroll().Content()); }

void BaseInfiniteController::StopAt(float offset) {
  Scroll().Stop();
  engine::RectTransform& content = Scroll().Content()->Rect();
  content.SetAnchoredPosition(WithAlong(axis, content.AnchoredPosition(), Sign() * offset));
}

float BaseInfiniteController::Length(const Object& object) const { return Along(axis, object.Rect().Size()); }

// Places grow towards the end of the list, also in a vertical one, where y falls. Scrolling on
// therefore makes Offset smaller.
float BaseInfiniteController::NearEdge(const Object& view) const {
  return Sign() * Along(axis, view.Rect().AnchoredPosition());
}

// With a window of 500, reactSizeValue 2 and an offset of -2000, views are kept from 1500
// (KeptStart) to 3000.
float BaseInfiniteController::KeptEnd() const {
  return reactSizeValue * Length(*Scroll().Content()->Parent()) - Offset();
}

float BaseInfiniteController::KeptStart() const {
  return (1 - reactSizeValue) * Length(*Scroll().Content()->Parent()) - Offset();
}

// ---- Views come ----

bool BaseInfiniteController::CanAddToEnd(bool force) const {
  return IsValidIndex(maxIndex + 1) && (force || items.empty() || FarEdge(*items.back()) <= KeptEnd());
}

bool BaseInfiniteController::CanAddToStart() const {
  return IsValidIndex(minIndex - 1) && (items.empty() || NearEdge(*items.front()) >= KeptStart());
}

// `force` lets only the first view past KeptEnd; the loop goes on by the usual limit.
bool BaseInfiniteController::TryAddToEnd(bool force) {
  if (!CanAddToEnd(force)) return false;
  do {
    Object& view = Prepare(maxIndex + 1, laterOnTop);
    const Object* last = items.empty() ? nullptr : items.back().Get();
    // Without a neighbour the view goes to the start of the window, wherever the content stands.
    Place(view, last ? FarEdge(*last) : -Offset(), last);
    items.emplace_back(&view);
    ++maxIndex;
    if (!last) minIndex = maxIndex;
  } while (CanAddToEnd());
  return true;
}

bool BaseInfiniteController::TryAddToStart() {
  if (!CanAddToStart()) return false;
  do {
    Object& view = Prepare(minIndex - 1, !laterOnTop);
    const Object* first = items.empty() ? nullptr : items.front().Get();
    Place(view, first ? NearEdge(*first) - Length(view) : -Offset(), first);
    items.emplace_front(&view);
    --minIndex;
    if (!first) maxIndex = minIndex;
  } while (CanAddToStart());
  return true;
}

Object& BaseInfiniteController::Prepare(int32_t index, bool onTop) {
  Object& view = GetItemByIndex(index);
  SetupParent(view, *Scroll().Content());
  view.SetScale(1);
  view.SetActive(true);
  // Views added at the start get the opposite end of the sibling order, so that it follows the
  // indices throughout, forwards or backwards.
  view.SetSiblingIndex(onTop ? std::numeric_limits<size_t>::max() : 0);
  // Place and the next limit check need the final length, so the layout cannot wait.
  if (view.Find<engine::ui::LayoutDriver>()) engine::The<engine::ui::Layouts>().FinishNow(view);
  return view;
}

// Anchors and pivot move to the start of the axis, which makes the anchored position the near
// edge. Across the list the view lines up with its neighbour.
void BaseInfiniteController::Place(Object& view, float nearEdge, const Object* neighbour) const {
  engine::RectTransform& rect = view.Rect();
  const float start = axis == Axis::Horizontal ? 0 : 1;
  rect.SetAnchors(WithAlong(axis, rect.AnchorMin(), start), WithAlong(axis, rect.AnchorMax(), start));
  rect.SetPivot(WithAlong(axis, rect.Pivot(), start));
  const Vec2 across = neighbour ? neighbour->Rect().AnchoredPosition() : Vec2{};
  rect.SetAnchoredPosition(WithAlong(axis, across, Sign() * nearEdge));
}

// ---- Scrolling ----

void BaseInfiniteController::RestAtStart() {
  if (items.empty()) return;
  const float rest = startOverscroll - NearEdge(*items.front());
  if (Offset() > rest) StopAt(rest);
}

void BaseInfiniteController::RestAtEnd() {
  if (items.empty()) return;
  // The last item ends where the content's length does: a far edge of 1000 and a length of 500
  // give -500.
  const float rest = Length(*Scroll().Content()) - FarEdge(*items.back());
  if (Offset() < rest) StopAt(rest);
}

bool BaseInfiniteController::FitsWhole() const {
  if (IsValidIndex(maxIndex + 1) || IsValidIndex(minIndex - 1)) return false;
  return items.empty() || FarEdge(*items.back()) - NearEdge(*items.front()) < Length(*Scroll().Content());
}

void BaseInfiniteController::MoveTowardsEnd() {
  // False may also mean that the last view already reaches past KeptEnd. With content as long as
  // its window, RestAtEnd then changes nothing.
  if (!TryAddToEnd()) RestAtEnd();
  // The last view stays whatever happens: all others are placed by it.
  while (items.size() > 1 && FarEdge(*items.front()) < KeptStart()) {
    Object& view = *items.front();
    items.pop_front();
    UnloadItem(view, minIndex++);
  }
  if (!CanAddToStart()) RestAtStart();
}

void BaseInfiniteController::MoveTowardsStart() {
  if (!TryAddToStart()) RestAtStart();
  while (items.size() > 1 && NearEdge(*items.back()) > KeptEnd()) {
    Object& view = *items.back();
    items.pop_back();
    UnloadItem(view, maxIndex--);
  }
  if (!CanAddToEnd()) RestAtEnd();
}

void BaseInfiniteController::Invalidate() {
  if (!initiated) return;
  if (FitsWhole()) return StopAt(items.empty() ? 0 : -NearEdge(*items.front()));
  const float offset = Offset();
  // An unchanged offset counts as towards the end. RestAtStart and RestAtEnd leave lastOffset
  // alone, so after a jump to 9000 that was held at 2000 the next call heads for the end and
  // refills it.
  offset <= std::exchange(lastOffset, offset) ? MoveTowardsEnd() : MoveTowardsStart();
  // A long step may have brought the last item and gone past it at once.
  if (!IsValidIndex(maxIndex + 1)) RestAtEnd();
  if (!IsValidIndex(minIndex - 1)) RestAtStart();
}

void BaseInfiniteController::ForceUpdateElements() {
  // Neither half touches lastOffset, so the next scroll still finds its direction.
  MoveTowardsStart();
  MoveTowardsEnd();
}

// ---- With an adapter ----

void AdapterInfiniteController::SetAdapter(std::shared_ptr<InfiniteAdapter> next) {
  if (next == adapter) return;
  adapter = std::move(next);
  if (Initiated()) Reset();
}

void AdapterInfiniteController::InternalInitiate() {
  for (const auto& pool : pools) {
    for (const auto& spare : pool) {
      if (spare) spare->Destroy();
    }
  }
  pools.assign(itemTemplates.size(), {});
  if (adapter) adapter->Controller = this;
}

void AdapterInfiniteController::Reset() {
  InternalInitiate();
  // Makes UnloadItem destroy the views: they were bound by the previous data, and a new adapter
  // must not be asked to unbind them.
  onReset = true;
  ForceUnloadItems();
  onReset = false;
  FillFrom(0);
}

Object& AdapterInfiniteController::GetItemByIndex(int32_t index) {
  const int32_t type = adapter->GetTypeByIndex(index);
  // There is one pool for each template, made by InternalInitiate; a type beyond them throws here.
  auto& pool = pools.at(size_t(type));
  Object* view = nullptr;
  // Drops references to views that no longer exist; the step of the loop also takes out the one
  // that is found.
  for (; !view && !pool.empty(); pool.pop_front()) view = pool.front().Get();
  if (!view) view = &adapter->InstantiateItemView(*itemTemplates[size_t(type)]);
  view->GetOrAdd<ListRow>().Bind(index, type);
  view->SetActive(true);
  // An item that fails to bind is logged and keeps its place, so the rest of the list still fills.
  try {
    adapter->BindItem(*view, index, type);
  } catch (...) {
    engine::LogCaught("Item " + std::to_string(index) + " of \"" + GetObject().Path() + "\" cannot be shown");
  }
  return *view;
}

// The view knows its type: the data may have lost its index by now.
void AdapterInfiniteController::UnloadItem(Object& view, int32_t index) {
  if (onReset || !adapter) return view.Destroy();
  ListRow& row = view.Get<ListRow>();
  // A view returned through ForceReturnItem can still be in `items`; this keeps it from entering
  // the pool twice.
  if (!row.IsBound()) return;
  row.Unbind([&] { adapter->UnbindItem(view, index, row.Type()); });
  view.SetActive(false);
  pools[size_t(row.Type())].emplace_back(&view);
}

// ---- To try out ----

void SimpleInfiniteController::InternalInitiate() {
  Object& content = *Scroll().Content();
  // Each child leaves the content as it becomes a template, so the first one is taken until none
  // is left.
  while (!content.Children().empty()) {
    Object& child = content.Child(size_t(0));
    child.SetActive(false);
    child.SetParent(content.Parent());
    itemTemplates.emplace_back(&child);
  }
}

Object& SimpleInfiniteController::GetItemByIndex(int32_t index) {
  // Templates take turns: of two, item 14 copies the first. The copy is switched on by Prepare.
  Object& view = engine::Copy(*itemTemplates[size_t(index) % itemTemplates.size()], Scroll().Content());
  view.SetName("Item_" + std::to_string(index));
  return view;
}

}  // namespace Tovaru::InfiniteScroll
