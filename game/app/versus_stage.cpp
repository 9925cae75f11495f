/*
 * Starts clan versus battles and shows chests, each as a coroutine that first lets a page under
 * way arrive. Fight ties a battle to its caller by the id it writes at the start and compares at
 * the end. Its listeners and the token for the hidden alerts live in the coroutine, so both last
 * until the player is back at an open location.
 */
#include "game/app/versus_stage.h"

#include "engine/core/wait.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/router/router.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/meta/versus/clans_versus_state.h"

namespace Tovaru::Game {

namespace {

// Alerts come back when the token ends.
engine::Subscription ClearTheStage() {
  if (auto* screens = GameCore::Features::Screens::CoreScreens()) {
    while (screens->CloseCurrentFragment()) {
    }
    screens->CloseClanPanels([](const auto&) { return true; });  // he may have gone back to them
  }
  auto* alerts = FindThe<GameCore::Features::Alerts::AlertsFeature>();
  return alerts ? alerts->HideAlerts() : engine::Subscription();
}

// It would come to lie over what begins now, or close that.
engine::Task<> UntilNoPageIsOnItsWay() {
  const LazyInject<Managers::Router::IRouter> router;
  // A router that is gone counts as arrived, so nobody waits for it forever.
  const auto hasArrived = [&] { return !router || !(router->IsOrderLoading() || router->IsLoadingActive()); };
  if (!hasArrived()) co_await engine::Until(hasArrived);
}

}  // namespace

engine::Task<> VersusStage::Fight(VersusPointInfo* point, std::string battleId, BattleCalls calls) {
  const LazyInject<BattleManager> battles;
  // The server may have been slow, and the player elsewhere by now. What he fights there goes on.
  co_await UntilNoPageIsOnItsWay();
  if (!battles) co_return;
  // Asked only after the wait, since another battle may have begun meanwhile.
  if (battles->IsBattle()) co_return calls.dropped();

  // The handlers refer to this coroutine's parameters, so the bag must be a local, which ends
  // before they do. It is filled before the battle is started, or an early event could be missed.
  engine::Bag listeners;
  listeners += The<BattleController>().OnStartBattleComplete().Subscribe([&](BattleInfo& info) {
    // Compared by address: a battle at another point gets neither the id nor the callback.
    if (&info.Location() != point) return;
    info.SetGuid(battleId);
    calls.started();
  });
  listeners += battles->OnEndBattle().Subscribe([&](const BattleProgress& progress) {
    BattleInfo* info = The<BattleState>().Info();
    if (!info || info->Guid() != battleId) return;
    const bool isWon = progress.result == BattleResult::Win;
    // The callback is taken out, so a second end event cannot call it again. The stars it is told
    // are read before the win stars are added below.
    DelegateUtils::SafeInvoke(std::exchange(calls.ended, {}), isWon,
                              info->RewardInfo().GetCurrency(CurrencyType::VersusStars));
    if (isWon) info->AddBattleReward(CurrencyType::VersusStars, calls.winStars);
  });
  battles->StartCustomBattle({.location = Borrow(point),
                              .type = BattleType::ClansVersus,
                              .heroesId = The<SlotManager>().GetSelectHeroesId(),
                              .upgrades = The<MetaState>().GetStorylineProperties()});
  const engine::Subscription alerts = ClearTheStage();

  // Also ends when the battle manager is gone, and then left is not called.
  co_await engine::Until([&] { return !battles || battles->IsLocationOpen(); });
  if (battles) calls.left();
}

bool VersusStage::ShowChest(ChestTakeResult chest) {
  if (The<INavigation>().CurrentRout() == Managers::Router::RoutKeys::Hub::chestRewards) return false;
  VisitChest(std::move(chest)).Forget();
  return true;
}

engine::Task<> VersusStage::VisitChest(ChestTakeResult chest) {
  // Taken before the wait, unlike in Fight, so alerts stay hidden from here until the chest has
  // been shown.
  const engine::Subscription alerts = ClearTheStage();
  co_await UntilNoPageIsOnItsWay();
  // Without Game:: the name would mean the member function of this class.
  co_await Game::ShowChest(std::move(chest));
}

}  // namespace Tovaru::Game
