/*
 * Takes the waiting rewards out of LateRewards, writes them as JSON into one bonus alert and shows
 * the chests once the page is uncovered. RewardAwardsController works at the other end: it reads
 * such JSON back and makes a card for each entry.
 */
#include "game/ui/kit/rewards/late_rewards_alert.h"

#include "engine/core/wait.h"
#include "engine/scene/templates.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/rewards/late_rewards.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/pages/page_canvas.h"
#include "game/ui/kit/rewards/reward_item.h"

namespace Tovaru::Game {

using namespace GameCore::Features::Alerts;

namespace {

engine::Task<> OpenOnceTold(std::vector<ChestTakeResult> chests) {
  // Without this wait the chests would be shown while the page is still covered.
  co_await engine::Until(IsUncovered);
  for (ChestTakeResult& chest : chests) ShowChestOnPage(std::move(chest)).Forget();
}

}  // namespace

void TellOfLateRewards() {
  auto* alerts = FindThe<AlertsFeature>();
  const std::vector<RewardPtr> rewards = The<LateRewards>().TakeAll();
  if (!alerts || rewards.empty()) return;
  BonusAlertContent content{.TitleKey = "LATE_REWARDS_TITLE", .TextKey = "LATE_REWARDS_TEXT"};
  // Written with engine::Write because SetData reads the entries back with engine::Read as the
  // same RewardPtr.
  for (const RewardPtr& reward : rewards) content.DataContainer.AddData("rewards", engine::Write(reward));
  alerts->AddAlert<BonusAlert>(std::move(content));
  OpenOnceTold(The<LateRewards>().TakeChests()).Forget();
}

void RewardAwardsController::SetData(const std::string& rewardId, const RewardAdditionalData& received) {
  BaseAwardObject::SetData(rewardId, received);
  for (const engine::Json& each : received.Data) {
    using namespace BaseRewardExtension;
    const auto reward = engine::Read<RewardPtr>(each);
    // Money shows its amount even when it is 1. Other rewards show it only from 2 on, so a single
    // one has an empty text.
    const bool isCounted = CurrencyOf(reward.get()) || GetAmount(reward.get()) > 1;
    engine::Instantiate(cardTemplate, &GetObject())
        .Get<RewardItem>()
        .Init(GetSpriteRewardIcon(reward.get()), isCounted ? GetAmountFormat(reward.get()) : "");
  }
}

}  // namespace Tovaru::Game
