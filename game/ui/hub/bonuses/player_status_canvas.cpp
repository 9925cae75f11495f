/*
 * Fills the status screen when it opens: the current and next status, the progress, what the next
 * one requires, the perks and the reward. UpdateRewardTimer() can be called again on its own, and
 * swaps the waiting notice for the take button once no time is left. The buttons take the reward
 * or go to the crystals on the shop page.
 */
#include "game/ui/hub/bonuses/player_status_canvas.h"

#include "foundation/base/logger.h"
#include "game/api/hub_pages.h"
#include "game/api/routes.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/status/status_manager.h"
#include "game/meta/view_config/reward_display.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

using namespace Managers::Router;

void PlayerStatusCanvas::OnOpen() {
  The<StatusManager>().Info().OnShowAlert();
  UpdateInfo();
  disp += takeRewardButton->OnClick().Subscribe([this] { OnTakeReward(); });
  disp += toPacksButton->OnClick().Subscribe([this] { GoToPacks(); });
}

void PlayerStatusCanvas::UpdateInfo() {
  const StatusInfo& status = The<StatusManager>().Info();
  currentStatusContainer->Init(status);
  nextStatusContainer->Init(status);
  // Has to follow Init() of the next container, because the arrow is shown only while that
  // container is switched on.
  SetShown(arrow, nextStatusContainer->GetObject().IsSwitchedOn());
  ShowStatusProgress(status, *progressSlider, *currencyText);
  // No requirements means that there is no further status to reach.
  if (const std::optional<StatusRequirements> next = status.Requirements(); !next) {
    descText->SetKey("13_Player_Status/STATUS_MAX");
  } else if (next->type == StatusRequirementsType::HardCurrency) {
    descText->SetKey("13_Player_Status/PLAYER_STATUS_DESC_HARD");
  } else {
    descText->SetKey("13_Player_Status/PLAYER_STATUS_DESC", PriceOfAtLeast(next->needed));
  }
  UpdatePerks(status);
  UpdateRewardTimer();
}

void PlayerStatusCanvas::UpdatePerks(const StatusInfo& status) {
  const StatusItemData* item = status.CurrentItem();
  packsContainer->SetActive(item != nullptr);
  rewardsContainer->SetActive(item && item->reward && status.CurrentStatus() != StatusType::None);
  // Both containers have been switched before this return, so a status without an item leaves them
  // hidden instead of showing perks that belong to another.
  if (!item)
    return DebugUtils::Error("PlayerStatus",
                             "The shop has no item for the status " + engine::NameOf(status.CurrentStatus()));
  // The modifier is a fraction: 0.25 reads "+25%".
  crystalsModificatorText->SetText(engine::Format("+{0}%", item->crystalsModifier * 100));
  if (!item->reward) return;
  ShowPicture(*rewardImage, BaseRewardExtension::GetSpriteRewardIcon(item->reward.get())).Forget();
  rewardAmount->SetText(BaseRewardExtension::GetAmountFormat(item->reward.get()));
}

void PlayerStatusCanvas::UpdateRewardTimer() const {
  const double left = The<StatusManager>().Info().RewardTimer();
  timerText->SetText(CountdownText(left));
  cantTakeRewardContainer->SetActive(left > 0);
  SetShown(takeRewardButton, left <= 0);
}

void PlayerStatusCanvas::OnTakeReward() {
  const TakeResult result = The<StatusManager>().TakeReward();
  // The result is a variant; only a chest leads to a further display here, and other outcomes are
  // not looked at.
  if (const auto* chest = std::get_if<ChestTakeResult>(&result)) ShowChest(*chest).Forget();
}

void PlayerStatusCanvas::GoToPacks() {
  router->GoTo(RoutKeys::Hub::hubShopPage, LoadingScreenKeys::loading, false,
               {RoutArgKeys::Hub::HubShopPage::toScrollObject(ToScroll::Crystalls)});
}

}  // namespace Tovaru::Game
