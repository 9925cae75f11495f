#include "game/ui/hub/selector/location_parts.h"

#include "foundation/base/di.h"
#include "foundation/base/logger.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/ui/hub/common/screens.h"

namespace Tovaru::Game {

namespace {

bool IsSameThing(const RewardChestData& a, const RewardChestData& b) {
  return a.rewardType == b.rewardType && a.currencyType == b.currencyType && a.keyReward == b.keyReward;
}

}  // namespace

float LocationSwipeContainer::GetSwipeDistance(const engine::ui::PointerEvent& event) {
  const engine::RectTransform& area = GetObject().Rect();
  const auto corners = area.WorldCorners();
  const float pixels = corners[3].x - corners[0].x;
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

void MergeChestRewards(std::vector<RewardChestData>& summary, std::span<const RewardChestData> more) {
  for (const RewardChestData& entry : more) {
    const auto same =
        std::ranges::find_if(summary, [&](const auto& each) { return IsSameThing(each, entry); });
    if (same == summary.end()) {
      summary.push_back(entry);
      continue;
    }
    same->count += entry.count;
    for (RewardChestData& known : same->replacedChestData) {
      for (const RewardChestData& added : entry.replacedChestData) {
        if (IsSameThing(known, added)) known.count += added.count;
      }
    }
  }
}

void OpenChestScreen(ChestTakeResult chest) {
  using namespace Managers::Router;
  namespace Args = RoutArgKeys::Hub::ChestRewards;
  if (!HasScreen(RoutKeys::Hub::chestRewards)) return;
  DI::Need<IRouter>().GoTo(
      RoutKeys::Hub::chestRewards, LoadingScreenKeys::loading, false,
      {Args::chestId(std::move(chest.chestId)), Args::rewards(std::move(chest.rewards))});
}

}  // namespace Tovaru::Game
