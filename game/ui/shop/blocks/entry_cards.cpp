/*
 * Sets up the shop's cards that lead to other screens: the roulette, the daily rewards and the
 * referral invites. Each Init first finds out whether its feature is there, and switches the card
 * off and stops if not. The roulette and the daily rewards can also be shown locked, with a button
 * that tells what opens them. Only the daily card keeps itself up to date after Init, from OnFrame
 * and from an event of the core screens.
 */
#include "game/ui/shop/blocks/entry_cards.h"

#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/tqgc.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "framework/router/router.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/meta/roulette/roulette_manager.h"
#include "game/meta/story/common_condition_manager.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/locks.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/shop/blocks/speed_items.h"

namespace Tovaru::Game {

using GameCore::Features::DailyLogin::DailyLoginFeature;
using GameCore::Features::Screens::CoreScreens;

void RouletteContainer::Init() {
  const bool isShown = FindThe<IRoulette>() && The<ICommonConditionManager>().HasRoulette();
  GetObject().SetActive(isShown);
  if (!isShown) return;
  // Nobody waits for the rig, so the buttons below are set up while it loads. Disable cancels the
  // loading through this token.
  rigContainer->Init(rigId, loading.Token()).Forget();
  // Asked only here, so a card shown as locked changes at the next Init.
  SetShown(activeButton, IsSpeedEpisodeComplete());
  SetShown(lockedButton, !IsSpeedEpisodeComplete());
  disp.Clear();
  disp += activeButton->OnClick().Subscribe([] {
    using namespace Managers::Router;
    The<IRouter>().GoTo(RoutKeys::Hub::roulette, LoadingScreenKeys::loading);
  });
  disp += lockedButton->OnClick().Subscribe([] { TellWhatOpens("SHOP_ROULETTE_LOCKED"); });
}

void RouletteContainer::Disable() {
  loading.Cancel();
  rigContainer->Disable();
  disp.Clear();
}

void DailyRewardsContainer::Init() {
  // Drops the subscriptions of an earlier Init, or one click would open the panel twice. It also
  // clears daily, so it has to come before the search.
  Disable();
  daily = FindThe<DailyLoginFeature>();
  GetObject().SetActive(daily && CoreScreens());
  if (!GetObject().IsSwitchedOn()) return;
  disp += CoreScreens()->CorePanelsShowStateChanged().Subscribe([this](bool) { UpdateView(); });
  for (const auto& button : {infoButton, takeButton}) {
    disp += button->OnClick().Subscribe([] { CoreScreens()->OpenDailyLoginPanel(); });
  }
  disp += lockButton->OnClick().Subscribe(
      [] { TellLocationThatOpens("SHOP_DAILY_LOCKED", The<HubConfig>().daily.openLocation); });
  UpdateView();
}

void DailyRewardsContainer::Disable() {
  // OnFrame does nothing while this is null.
  daily = nullptr;
  disp.Clear();
}

void DailyRewardsContainer::OnFrame() {
  // UpdateView stores the number compared here, so frames in which it stays the same redraw
  // nothing.
  if (daily && daily->SecondsToNextDay() != shownSeconds) UpdateView();  // a new day brings a reward
}

void DailyRewardsContainer::UpdateView() {
  const int32_t waiting = daily->CountUntakenDays();
  const bool isOpen = The<ICommonConditionManager>().HasDailyRewards();
  // The config counts locations from 0, so an openLocation of 4 is shown as 5.
  if (!isOpen)  // players count from 1
    lockText->SetText({engine::ToText(The<HubConfig>().daily.openLocation + 1)});
  SetShown(lockButton, !isOpen);
  content->SetActive(isOpen);
  // At most one of the two buttons shows: take while days are waiting, info when none are and
  // there is a current element. A locked card has neither.
  SetShown(infoButton, isOpen && waiting == 0 && daily->CurrentElementConfig());
  SetShown(takeButton, isOpen && waiting > 0);
  notificationCounter->SetText(engine::ToText(waiting));
  shownSeconds = daily->SecondsToNextDay();
  timerText->SetText(CountdownText(double(daily->SecondsToNextReward())));
}

void ReferralInviteCardItem::Init() {
  const auto* feature = FindThe<Referrals::ReferralsFeature>();
  // The lines below use the feature and its Referrals without asking again, so the card stays off
  // when either is missing.
  GetObject().SetActive(feature && feature->Referrals() && CoreScreens());
  if (!GetObject().IsSwitchedOn()) return;
  rewardText->SetText(engine::Format("{0}", feature->Referrals()->InviteReward()));
  clicks = button->OnClick().Subscribe(
      [] { CoreScreens()->OpenFragment(GameCore::Features::Screens::ClanFragmentKind::Invites); });
}

}  // namespace Tovaru::Game
