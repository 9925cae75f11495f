/*
 * Turns drags into swipe events and shows the chest state of a location. The swipe container
 * reports progress during a drag and decides on the direction only when the drag ends; both use
 * the same distance, so they agree on what counts as a swipe.
 */
#include "game/ui/hub/selector/location_parts.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

float LocationSwipeContainer::GetSwipeDistance(const engine::ui::PointerEvent& event) {
  const engine::RectTransform& area = GetObject().Rect();
  const auto corners = area.WorldCorners();
  const float pixels = corners[3].x - corners[0].x;
  // Pixels are scaled to canvas units, so the threshold does not depend on the screen. On an area
  // 540 pixels and 1080 units wide, 80 pixels to the left give 160, which is past a swipeDistance
  // of 120. An area without width gives 0.
  const float distance = pixels > 0 ? (event.pressPoint.x - event.point.x) / pixels * area.Size().x : 0;
  progressed.Raise(std::abs(distance) / swipeDistance);
  return distance;
}

void LocationSwipeContainer::OnDrag(const engine::ui::PointerEvent& event) {
  if (interactable) GetSwipeDistance(event);
}

void LocationSwipeContainer::OnEndDrag(const engine::ui::PointerEvent& event) {
  if (!interactable) return;
  const float distance = GetSwipeDistance(event);
  if (std::abs(distance) >= swipeDistance)
    succeeded.Raise(distance > 0 ? LocationSwipeDirection::Right : LocationSwipeDirection::Left);
  DebugUtils::Log("LocationSwipeContainer", engine::Format("OnEndDrag LocationSwipeDirection {0}", distance));
}

void LocationChestContainer::Init(ChestTier tier) {
  // The new tier is stored and the old one compared in one go, so a repeated call leaves the icons
  // alone.
  if (std::exchange(currentTier, tier) == tier) return;
  const ChestViewParams* look = FindBy(chestParams, &ChestViewParams::tier, tier);
  if (!look) return;
  for (const auto& icon : chestIcons) icon->SetSprite(look->sprite);
}

void LocationChestContainer::SetWaveProgress(float progress) const {
  tipsContainer->SetActive(progress > changeStateProgress);
  chestContainer->SetActive(progress < changeStateProgress);
}

void LocationChestContainer::SetContainersStates(bool isShown) const {
  tipsContainer->SetActive(isShown);
  chestContainer->SetActive(isShown);
}

void ChestNotificationContainer::SetCount(int32_t count) const {
  GetObject().SetActive(count > 1);
  text->SetText(engine::ToText(count));
}

}  // namespace Tovaru::Game
