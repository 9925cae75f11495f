/*
 * Carries out the go buttons of quests as coroutines that are started and let go, so ExecuteAction
 * does not wait for the pages. Simple goals open one page. The others go through Travel, which
 * admits one trip of each kind at a time, and Walk, which opens the battle page, then the goal,
 * and then runs the arrival step. Holds on the input and on the kind are local to these
 * coroutines, so they end with the trip, also when a page throws.
 */
#include "game/quests/actions/quest_actions.h"

#include <typeindex>

#include "engine/core/hold.h"
#include "engine/core/wait.h"
#include "foundation/base/di.h"
#include "game/api/battle_flow.h"
#include "game/api/hub_pages.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/quests/model/quest.h"

namespace Tovaru::Game::Quests {

namespace {

using namespace Managers::Router;
using engine::Task;

// By the kind of action, so that a second tap does nothing.
struct RunningTrips {
  // A std::map keeps its entries in place when others are added, so a Hold stays put while its
  // trip runs and other kinds start.
  std::map<std::type_index, engine::Hold> kinds;
};

// By way of the battle page, to which the player comes back from the goal.
struct Trip {
  RoutKey goal;
  std::function<Task<>()> onArrival = {};  // may be none
  RoutArgs arguments = {};
  LoadingScreenKey loading = LoadingScreenKeys::loading;
  bool blocksInputAtOnce = true;  // else from the battle page on
};

Task<bool> OpenPage(RoutKey page) {
  return The<INavigation>().Open(std::move(page), {}, LoadingScreenKeys::loading);
}

Task<> Walk(Trip trip) {
  // Declared outside the condition so that the hold lasts until the coroutine ends.
  engine::Subscription input;
  if (trip.blocksInputAtOnce) input = The<INavigation>().HoldInput();
  co_await OpenPage(RoutKeys::Hub::hubBattlePage);
  // The new hold is taken before the old one is replaced, so input blocked from the start has no
  // gap here.
  input = The<INavigation>().HoldInput();
  co_await The<INavigation>().Open(trip.goal, trip.arguments, trip.loading);
  // If the player ended up on another page, the arrival step is skipped, since it is meant for the
  // goal.
  if (!trip.onArrival || The<INavigation>().CurrentRout() != trip.goal) co_return;
  co_await trip.onArrival();
}

// The kind is the action's class, not its target: while a trip to one castle tab runs, a tap for
// another tab by the same class is ignored.
Task<> Travel(std::type_index kind, Trip trip) {
  engine::Hold& sameTrips = The<RunningTrips>().kinds[kind];
  if (sameTrips.IsHeld()) co_return;
  const engine::Subscription running = sameTrips.Take();
  co_await Walk(std::move(trip));
}

Task<> ShowLabTab() {
  // The page is looked up on arrival and may be absent, in which case the trip simply ends there.
  if (auto* castle = FindThe<ICastlePage>()) castle->SwitchToLabTab();
  co_return;
}

Task<> ShowUpgradeTab(int32_t index) {
  if (auto* castle = FindThe<ICastlePage>()) castle->OpenUpgradeTab(index);
  co_return;
}

Task<> ShowFreeRewards() {
  constexpr float kScrollSeconds = 0.3f;
  co_await engine::NextFrame();  // the page has to be laid out first
  if (auto* shop = FindThe<IShopPage>()) shop->ScrollToFreeRewards(kScrollSeconds);
}

Trip ToUpgradeTab(int32_t index) {
  // The index is copied on into the coroutine's own parameter, so it does not depend on the
  // lambda's life.
  return {RoutKeys::Hub::hubCastlePage, [index] { return ShowUpgradeTab(index); }};
}

}  // namespace

bool IQuestExternalAction::IsAvailableAction() const {
  // Until Inject has supplied the quest, the pointer is null and the action is unavailable.
  return quest && quest->IsActiveQuest() && !quest->IsAvailableTakeRewards();
}

void OpenHubBattleExternalAction::ExecuteAction() { OpenPage(RoutKeys::Hub::hubBattlePage).Forget(); }

void OpenHubHeroExternalAction::ExecuteAction() { OpenPage(RoutKeys::Hub::hubHeroesPage).Forget(); }

void OpenLabUpgradeExternalAction::ExecuteAction() {
  Travel(typeid(*this), {RoutKeys::Hub::hubCastlePage, ShowLabTab}).Forget();
}

void MetaPropInCategoryExternalAction::ExecuteAction() {
  // The tab is worked out before the trip starts, so the coroutine needs neither the action nor
  // its host later.
  Travel(typeid(*this), ToUpgradeTab(host.CastleTabOf(categoryKey))).Forget();
}

void MetaUnitPropertyExternalAction::ExecuteAction() {
  // A property is first mapped to its category, and the category to a tab.
  Travel(typeid(*this), ToUpgradeTab(host.CastleTabOf(host.CategoryOf(propertyKey)))).Forget();
}

void OpenMineScreenExternalAction::ExecuteAction() {
  Trip trip{.goal = RoutKeys::Hub::mining, .loading = {}};
  // Without a source for the view model the screen is still opened, just without arguments.
  if (auto* source = FindThe<IMineViewModelSource>()) {
    trip.arguments.push_back(RoutArgKeys::Hub::Mining::viewModel(source->MineViewModel()));
  }
  Travel(typeid(*this), std::move(trip)).Forget();
}

void AdsScrollAdsExternalAction::ExecuteAction() {
  // The offer is asked about at the tap, not on arrival. The trip to the shop leaves the input
  // free while the battle page opens and blocks it from then on.
  if (!host.IsFreeAdRewardOnOffer()) return OpenPage(RoutKeys::Hub::hubBattlePage).Forget();
  Travel(typeid(*this),
         {.goal = RoutKeys::Hub::hubShopPage, .onArrival = ShowFreeRewards, .blocksInputAtOnce = false})
      .Forget();
}

void StartBattleExternalAction::ExecuteAction() {
  // Needs no trip or hold, as it opens no page itself; without a battle flow the tap does nothing.
  if (auto* battles = FindThe<IBattleFlow>()) battles->StartBattle(host.NextLocation());
}

}  // namespace Tovaru::Game::Quests
