/*
 * Applies the hidden distances to layouts, rectangles, sizes and scales. The elements with sides
 * get signed insets from Chosen, so one method serves both the positive and the negative variant.
 * The scaled bottom element works in two steps: UpdatePaddings only requests the change, and the
 * late frame carries it out and publishes the ratio. Elements below it use that ratio to undo the
 * shift for themselves.
 */
#include "framework/ui/safe_area/safe_area_elements.h"

#include "engine/core/numbers.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

using engine::Saturate;
using engine::The;
using engine::Vec2;

namespace Tovaru::SafeArea {

// A side that is not listed gives 0. A sign of -1 turns every inset round, which makes the callers
// move outwards.
SafeAreaSidesElement::Insets SafeAreaSidesElement::Chosen() const {
  auto inset = [this](SafeAreaSide side, float offset) {
    return std::find(sides.begin(), sides.end(), side) == sides.end() ? 0 : sign * offset;
  };
  return {inset(SafeAreaSide::Top, TopOffset()), inset(SafeAreaSide::Bottom, BottomOffset()),
          inset(SafeAreaSide::Left, LeftOffset()), inset(SafeAreaSide::Right, RightOffset())};
}

void SafeAreaLayoutGroup::UpdatePaddings() {
  const Insets insets = Chosen();
  auto& group = GetObject().Get<engine::ui::LayoutGroup>();
  engine::ui::Padding padding = group.GetPadding();
  // Padding is in whole units and the fraction is dropped: 10 with an inset of 33.7 becomes 43,
  // and with -33.7 it becomes -23.
  padding.top += Saturate<int32_t>(insets.top);
  padding.bottom += Saturate<int32_t>(insets.bottom);
  padding.left += Saturate<int32_t>(insets.left);
  padding.right += Saturate<int32_t>(insets.right);
  group.SetPadding(padding);
}

void SafeAreaOffset::UpdatePaddings() {
  const Insets insets = Chosen();
  Rect().SetOffsetMin(Rect().OffsetMin() + Vec2{insets.left, insets.bottom});
  Rect().SetOffsetMax(Rect().OffsetMax() - Vec2{insets.right, insets.top});
}

void SafeAreaPos::UpdatePaddings() {
  const Insets insets = Chosen();
  const Vec2 at = Rect().AnchoredPosition();
  // Opposite sides work against each other, so equal insets at the left and right leave x where it
  // was.
  Rect().SetAnchoredPosition({at.x + insets.left - insets.right, at.y - insets.top + insets.bottom});
}

void SafeAreaSize::UpdatePaddings() {
  const Insets insets = Chosen();
  const Vec2 size = Rect().SizeDelta();
  Rect().SetSizeDelta({size.x + insets.left + insets.right, size.y + insets.top + insets.bottom});
}

void SafeAreaLayoutElementSize::UpdatePaddings() {
  const Insets insets = Chosen();
  auto& element = GetObject().Get<engine::ui::LayoutElement>();
  // Below 0 an element asks for nothing.
  auto grow = [](float length, float by) { return by == 0 ? length : std::max(length, 0.0f) + by; };
  const Vec2 min = element.Min();
  element.SetMin({grow(min.x, insets.left + insets.right), grow(min.y, insets.top + insets.bottom)});
}

void UIParticleScale::UpdatePaddings() {
  const auto* canvas = GetObject().FindAbove<engine::ui::Canvas>();
  // Dividing by the canvas's factor takes out the scale it already applies: 3 / 3 gives 1, while
  // an element without settings on the same canvas gets 1 / 3. The result replaces the object's
  // former scale.
  GetObject().SetScale(canvas ? ScaleFactor() / canvas->ScaleFactor() : ScaleFactor());
}

// ---- Those that scale ----

void BottomSafeAreaOffsetWithScale::OnLateFrame() {
  if (changeScale) return;
  changeScale = true;
  // The height is read next, so pending layouts have to be finished first.
  The<engine::ui::Layouts>().FinishNow();
  const float height = Rect().Size().y;
  const float left = height - BottomOffset();
  if (left <= 0) return;  // nothing of it would be seen
  Rect().SetOffsetMin(Rect().OffsetMin() + Vec2{0, BottomOffset()});
  const float ratio = height / left;
  // Restores the full height after the bottom edge was raised, and widens the element to match.
  // With a height of 100 and 10 hidden, the ratio is 100 / 90, the width 100 becomes 111.1, and a
  // scale of 0.9 shows it as 100 x 90.
  Rect().SetSize({Rect().Size().x * ratio, height});
  const engine::Vec3 shown = GetObject().Scale();
  GetObject().SetScale({shown.x / ratio, shown.y / ratio, shown.z / ratio});
  // Set last, because this wakes the elements that wait for the ratio.
  scale = ratio;
}

void BottomSafeAreaNegativeOffsetWithScale::UpdatePaddings() {
  if (std::abs(BottomOffset()) < 0.001f) return;
  const auto* positive = GetObject().FindAbove<BottomSafeAreaOffsetWithScale>();
  if (!positive) return Lower(1);
  if (positive->Scale().Get()) return Lower(*positive->Scale().Get());
  // The element above scales itself in a late frame, so its ratio may not be known yet. The
  // subscription ends after the first value, or the edge would be lowered again with each later
  // one.
  waiting = positive->Scale().SubscribeToChanges([this](const std::optional<float>& scale) {
    if (!scale) return;
    Lower(*scale);
    waiting.End();
  });
}

void BottomSafeAreaNegativeOffsetWithScale::Lower(float scale) {
  // The offset is enlarged because the parent is shown smaller: 10 x 1.111 units at a scale of 0.9
  // cover 10 again.
  Rect().SetOffsetMin(Rect().OffsetMin() - Vec2{0, BottomOffset() * scale});
}

void BottomSafeAreaNegativePosWithScale::UpdatePaddings() {
  const float height = Rect().Size().y, left = height - BottomOffset();
  if (left <= 0) return;
  // The ratio comes from this element's own height: with 100 high and 7 hidden it moves down by 7
  // x 100 / 93, about 7.5.
  Rect().SetAnchoredPosition(Rect().AnchoredPosition() - Vec2{0, BottomOffset() * height / left});
}

// These names are what templates write as "type", so this has to run before a template that uses
// them is instantiated.
void DeclareSafeArea() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<SafeAreaData>("SafeAreaData");
  types.Add<SafeAreaCoreKey>("SafeAreaCoreKey");
  types.Add<SafeAreaGameKey>("SafeAreaGameKey");
  types.Add<SafeAreaLayoutGroup>("SafeAreaLayoutGroup");
  types.Add<SafeAreaNegativeLayoutGroup>("SafeAreaNegativeLayoutGroup");
  types.Add<SafeAreaOffset>("SafeAreaOffset");
  types.Add<SafeAreaNegativeOffset>("SafeAreaNegativeOffset");
  types.Add<SafeAreaPos>("SafeAreaPos");
  types.Add<SafeAreaNegativePos>("SafeAreaNegativePos");
  types.Add<SafeAreaSize>("SafeAreaSize");
  types.Add<SafeAreaLayoutElementSize>("SafeAreaLayoutElementSize");
  types.Add<UIParticleScale>("UIParticleScale");
  types.Add<BottomSafeAreaOffsetWithScale>("BottomSafeAreaOffsetWithScale");
  types.Add<BottomSafeAreaNegativeOffsetWithScale>("BottomSafeAreaNegativeOffsetWithScale");
  types.Add<BottomSafeAreaNegativePosWithScale>("BottomSafeAreaNegativePosWithScale");
}

}  // namespace Tovaru::SafeArea
