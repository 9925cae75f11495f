// What the home page shows by itself when the player comes to it.
#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/offers/offers_manager.h"
#include "game/meta/shop/battle_passes.h"
#include "game/ui/hub/home/home_page.h"
#include "game/ui/hub/widgets/keys_storage.h"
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

bool OpenNewOffer() {
  auto* offers = FindThe<OffersManager>();
  const std::optional<std::string> offer = offers ? offers->TakeUnseenOffer() : std::nullopt;
  if (offer)
    The<IRouter>().GoTo(RoutKeys::Hub::offer, LoadingScreenKeys::loading, false,
                        {RoutArgKeys::Hub::Offer::offerId(*offer)});
  return offer.has_value();
}

bool OpenNewStatus() {
  const bool isNew = IsChangeStatus();
  if (isNew) The<IRouter>().GoTo(RoutKeys::Hub::playerStatus);
  return isNew;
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
    co_await UntilAtRest(stop);
    if (IsTutorialActive() || isBlockedOtherRouts) {
      DebugUtils::Log("BattlePageCanvas", "clearing tutorial fullInitDisp");
      co_return;
    }
    co_await ShowNews(stop);
  } catch (const engine::Cancelled&) {
    // What is left comes the next time.
  } catch (...) {
    engine::LogCaught("The home page cannot show its news");
  }
}

// First the player opens his chests, and is told what else he was given. Then at most one screen wants
// something of him; the others come with his next visits.
engine::Task<> BattlePageCanvas::ShowNews(engine::CancelToken stop) {
  if (calendarEventsButton->ShowVersusMap()) co_return;  // he was on his way there
  co_await engine::Until([this] { return !selector->HasChest(); }, stop);
  co_await GiveLateRewards(stop);
  co_await UntilAtRest(stop);
  const std::function<bool()> openings[] = {
      GoldBonusController::ExplainMadness,
      OpenNewOffer,
      OpenNewStatus,
      [this] { return selector->ShowHardModeInfo(); },
      [this] { return hellModeButton->ShowHellModeAlert(); },
      [this] { return keysBox->ShowKeysBoxAlerts(); },
      KeysStorageContainer::ShowKeysAlert,
      [this] { return rateModel->TryOpenRate(); },
  };
  for (const auto& opens : openings) {
    if (opens()) co_return;
  }
}

// Of quests and battle passes that are over.
engine::Task<> BattlePageCanvas::GiveLateRewards(engine::CancelToken stop) const {
  co_await UntilAtRest(stop);
  The<BattlePassManager>().PayEnded();  // which may show what is new in the castle
  co_await UntilAtRest(stop);
  TellOfLateRewards();
}

// A day of quests, or a season before it, may also end while the player stays here.
engine::Task<> BattlePageCanvas::TellOfEndedDay(engine::CancelToken stop) const {
  co_await engine::Frames(3, stop);
  co_await UntilAtRest(stop);
  if (!IsTutorialActive()) co_await GiveLateRewards(stop);
}

}  // namespace Tovaru::Game
