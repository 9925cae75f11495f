#pragma once
#include "engine/ui/scroll_view.h"

namespace Tovaru::GameCore {

// Makes the scroll view on its object glide to a page whenever it is let go. Page i lies at the position
// -i x the page's size; it is reported as the index offset + i. Give the view "wheelStep": 0, and a step of
// the wheel turns one page, unless the list around it has more than it shows.
class ScrollPaginator final : public engine::ui::RectComponent,
                              public engine::ui::IPointerDown,
                              public engine::ui::IPointerUp,
                              public engine::ui::IDrag,
                              public engine::ui::IScroll {
 public:
  engine::ui::Axis ScrollDirection() const { return axis; }
  engine::ui::ScrollView& ScrollRect() const { return GetObject().Get<engine::ui::ScrollView>(); }
  const engine::Event<int32_t>& OnPageSelected() const { return selected; }  // a move to another page begins
  const engine::Event<int32_t>& OnEndMove() const { return arrived; }

  int32_t CurrentPage() const { return indexOffset - selectedPageIndex; }
  void SetSelectedPageIndex(int32_t index);  // as positions count: -2 for the page that lies two further
  void ResetSelectedPageIndex() { SetSelectedPageIndex(0); }
  int32_t IndexOffset() const { return indexOffset; }
  // The content has been built anew with this page at position 0. Nobody is told.
  void Restart(int32_t page);
  // The pages that exist, as they are reported, for a content that does not show its length.
  void SetPageRange(int32_t first, int32_t last) { range = {first, last}; }

  void UpdatePageSize();
  void MoveToIndex(int32_t index, bool force);  // forced: at once, and nobody is told
  void LockOnIndex(int32_t index, bool force);  // every move leads there until it is unlocked
  void Unlock() { lockIndex.reset(); }

  void OnStarted() override { UpdatePageSize(); }
  void OnPointerDown(const engine::ui::PointerEvent&) override { StopMoves(); }
  void OnPointerUp(const engine::ui::PointerEvent&) override;
  void OnBeginDrag(const engine::ui::PointerEvent&) override;
  void OnDrag(const engine::ui::PointerEvent&) override {}
  void OnEndDrag(const engine::ui::PointerEvent&) override;
  void OnScroll(const engine::ui::PointerEvent& event) override;

  static void Fields(auto& self, auto& field) {
    field("scrollDirection", self.axis);
    field("moveNextVelocity", self.moveNextVelocity, {.min = 0});
    field("minVelocity", self.minVelocity, {.min = 0});
    field("maxTimeMoveToPos", self.maxTimeMoveToPos, {.min = 0});
    field("minDistanceToNextItem", self.minDistanceToNextItem, {.min = 0});
    field("blockOnContentBounds", self.blockOnContentBounds);
    field("canSkipPagesByFling", self.canSkipPagesByFling);
    field("fullPageSize", self.fullPageSize);
    field("pageSize", self.pageSize, {.min = 0});
    field("indexOffset", self.indexOffset);
  }

 private:
  engine::RectTransform& Content() const { return ScrollRect().Content()->Rect(); }
  float Position() const { return Along(axis, Content().AnchoredPosition()); }
  void SetPosition(float position);
  int32_t IndexAt(float position) const;  // cut off towards 0
  int32_t Allowed(int32_t index) const;
  void MoveTo(int32_t index, float velocity);
  int32_t NearestIndex() const;
  void MoveToClosest(float velocity) { MoveTo(NearestIndex(), velocity); }
  void StopMoves() { engine::Tween::KillAll(*this); }

  engine::ui::Axis axis = engine::ui::Axis::Horizontal;
  float moveNextVelocity = 100;     // from this speed on a release is a fling
  float minVelocity = 100;          // of a move
  float maxTimeMoveToPos = 0;       // 0: no limit
  float minDistanceToNextItem = 0;  // a slow drag that is longer turns the page; 0: never
  bool blockOnContentBounds = false;
  bool canSkipPagesByFling = true;  // a fling counts from where it ends, not from where its drag began
  bool fullPageSize = true;         // a page is as large as this object
  float pageSize = 0;
  int32_t indexOffset = 0;

  int32_t selectedPageIndex = 0;
  engine::Tween move;
  std::optional<int32_t> lockIndex;
  std::optional<std::pair<int32_t, int32_t>> range;
  std::optional<float> startDrag;  // while it is dragged
  engine::EventSource<int32_t> selected, arrived;
};

}  // namespace Tovaru::GameCore
