// What the home page shows by itself when the player comes to it.
#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/offers/offers_manager.h"
#include "game/meta/shop/battle_passes.h"
#include "game/meta/shop/shop_state.h"
#include "game/ui/hub/home/home_page.h"
#include "game/ui/hub/widgets/pass_widgets.h"
#include "game/ui/kit/drops/flying_icons.h"
#include "game/ui/kit/rewards/late_rewards_alert.h"
#include "game/ui/kit/status/status_badge.h"

namespace Tovaru::Game {

using namespace Managers::Router;

namespace {

// The token is cancelled when the page hides or goes.
void ThrowIfNotAtHome(const engine::CancelToken& stop) {
  stop.ThrowIfCancelled();
  if (The<BattleManager>().IsBattle()) throw engine::Cancelled();
}

}  // namespace

void BattlePageCanvas::ShowChests(const BattleResultInfo::Chests& chests) {
  if (chests.empty() || shownChest.lock() == chests.front()) return;
  shownChest = chests.front();
  std::vector<ChestTakeResult> all;
  for (const auto& chest : chests) all.push_back(*chest);
  ShowChest(MergeChests(all)).Forget();
}

void BattlePageCanvas::StopEntryQueue() {
  entryStop.Cancel();
  entryQueue = {};
}

// News wait for the chests to be put away, for a battle's pay to land, which the player watches come in, and
// for the panels and alerts that have opened meanwhile.
engine::Task<> BattlePageCanvas::UntilAtRest(engine::CancelToken stop) const {
  const std::function<bool()> isAtRest = [this] {
    return IsCurrent() && !router->IsLoadingActive() && !router->IsOrderLoading() && !AreIconsFlying() &&
           IsUncovered();
  };
  while (!isAtRest()) {
    co_await engine::Until(isAtRest, stop);
    co_await engine::Frames(3, stop);  // the player may be quicker, and open something
  }
  ThrowIfNotAtHome(stop);
}

engine::Task<> BattlePageCanvas::RunEntryQueue(engine::CancelToken stop) {
  appTrackingModel.TryToStartInitRequest().Forget();
  try {
    co_await engine::Frames(3, stop);
    const engine::Task<> resting = UntilAtRest(stop);
    co_await resting;
    if (IsTutorialActive() || isBlockedOtherRouts) {
      DebugUtils::Log("BattlePageCanvas", "clearing tutorial fullInitDisp");
      co_return;
    }
    if (GoldBonusController::ExplainMadness()) {
      const engine::Task<> reading = UntilAtRest(stop);
      co_await reading;
    }
    const engine::Task<> news = ShowNews(stop);
    co_await news;
  } catch (const engine::Cancelled&) {
    // What is left comes the next time.
  } catch (...) {
    engine::LogCaught("The home page cannot show its news");
  }
}

engine::Task<> BattlePageCanvas::ShowNews(engine::CancelToken stop) {
  The<BattlePassManager>().PayEnded();
  TellOfLateRewards();
  co_await UntilAtRest(stop);
  auto* offers = FindThe<OffersManager>();
  if (const std::optional<std::string> offer = offers ? offers->TakeUnseenOffer() : std::nullopt) {
    const RoutArgs arguments{RoutArgKeys::Hub::Offer::offerId(*offer)};
    const auto opening =
        router->GoToAsync(RoutKeys::Hub::offer, LoadingScreenKeys::loading, false, arguments);
    co_await opening;
  } else if (IsChangeStatus()) {
    router->GoTo(RoutKeys::Hub::playerStatus);
    co_return;
  } else if (!The<ShopState>().KeysBox().IsAlertDue()) {
    rateModel->TryOpenRate();
  }

  // One at a time: each waits until the player has put the last one away.
  co_await UntilAtRest(stop);
  selector->ShowHardModeInfo();
  co_await UntilAtRest(stop);
  hellModeButton->ShowHellModeAlert();
  co_await UntilAtRest(stop);
  co_await keysBox->ShowKeysBoxAlerts();
  co_await UntilAtRest(stop);
  co_await keysStorage->ShowKeysAlert();
  co_await UntilAtRest(stop);
  calendarEventsButton->ShowVersusMap();
}

}  // namespace Tovaru::Game
