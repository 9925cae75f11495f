/*
 * Runs the tab bar of the hub pages and the moves between them. InjectActivation wires counters,
 * clicks and looks into the page's bag; a click goes to SwitchTab, which may refuse it, and then
 * to MoveTo. The task of the last move lies in TabSwitches, which all bars share, so a click on
 * another page's bar is held back too. Clans follow no route: they open as a screen of the
 * framework, or registration is requested first.
 */
#include "game/ui/kit/pages/tab_bar.h"

#include "engine/core/clock.h"
#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/router/rout_container.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/battle_flow.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/core/configs/clans_versus_config.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/versus/clans_versus_manager.h"
#include "game/ui/kit/basics/locks.h"

namespace Tovaru::Game {

namespace {

engine::Task<> OpenClans() {
  const LazyInject<PlayerManager> player;
  // Without a player manager the clans open as they do for a registered player.
  if (!player || player->IsRegistered()) {
    if (auto* screens = GameCore::Features::Screens::CoreScreens()) screens->OpenClans();
    co_return;
  }
  co_await player->RequestRegistration();
  // Asked again, as the manager may have gone during the wait. The clans are not opened on this
  // path.
  if (player) player->UpdatePlayer().Forget();
}

// Nobody has to watch how the field behind the hub gets another army.
engine::Task<> CoverHubChange() {
  using namespace Managers::Router;
  constexpr double kPatience = 10;
  const LazyInject<IRouter> router;
  const LazyInject<IBattleFlow> battles;
  if (!battles || !battles->IsHubChanging()) co_return;
  const auto& clock = The<engine::Clock>();
  // Taken before the loading screen is shown, so that time counts too: if showing it takes 1
  // second, 9 are left. After that the screen is hidden even if the hub is still changing.
  const double end = clock.UnscaledTime() + kPatience;
  co_await router->ShowLoadingScreen(LoadingScreenKeys::battle, false);
  co_await engine::Until([&] { return !battles || !battles->IsHubChanging() || clock.UnscaledTime() > end; });
  if (router) router->HideLoadingScreen(LoadingScreenKeys::battle).Forget();
}

engine::Task<> OpenPage(RoutKey rout, bool isFirst) {
  using namespace Managers::Router;
  // Not awaited: the page opens while the hub change is being covered.
  CoverHubChange().Forget();
  // A failed move ends here as a finished task, since SwitchTab only asks whether the last one is
  // done.
  try {
    co_await LazyInject<IRouter>()->GoToAsync(rout, LoadingScreenKeys::loading, isFirst);
  } catch (const std::exception&) {  // the router has said it
  }
}

engine::Task<> MoveTo(HubPageType page) {
  namespace Hub = Managers::Router::RoutKeys::Hub;
  switch (page) {
    case HubPageType::Shop:
      return OpenPage(Hub::hubShopPage, false);
    case HubPageType::Heroes:
      return OpenPage(Hub::hubHeroesPage, false);
    case HubPageType::Castle:
      return OpenPage(Hub::hubCastlePage, false);
    case HubPageType::Battle:
      return OpenPage(Hub::hubBattlePage, true);
    case HubPageType::Clans:
      return OpenClans();
    default:
      return {};
  }
}

// Clans have no key here and give None, like any other key without a tab.
HubPageType PageOf(TutorialTriggerKey key) {
  switch (key) {
    case TutorialTriggerKey::TabBarHubCastle:
      return HubPageType::Castle;
    case TutorialTriggerKey::TabBarHubMain:
      return HubPageType::Battle;
    case TutorialTriggerKey::TabBarHubShop:
      return HubPageType::Shop;
    case TutorialTriggerKey::TabBarHubHeroes:
      return HubPageType::Heroes;
    default:
      return HubPageType::None;
  }
}

}  // namespace

void TabItem::SetTitleText() {
  for (const auto& title : titles) title->SetKey(localizeKey);
}

void TabItem::SetCounterText(std::string text) const {
  if (counterText) counterText->SetText(std::move(text));
}

// Heroes open with the first hero and clans when their manager says so; the other tabs are never
// locked.
bool TabItem::IsPageOpen() const {
  if (pageType == HubPageType::Heroes) return The<HeroesManager>().CountOpenHero() > 0;
  return pageType != HubPageType::Clans || The<ClansVersusManager>().IsClansOpen();
}

// Meant for a locked tab: only heroes and clans can be locked, so what is not heroes is taken as
// clans.
void TabItem::TellWhatOpensIt() const {
  if (pageType == HubPageType::Heroes) return TellWhatOpens("FIND_FIRST_HERO");
  TellLocationThatOpens("COMPLETE_LOCATION_CLANS", The<ClansVersusConfig>().openClansId);
}

void TabItem::SwitchState(HubPageType currentPage) {
  SwitchState(!IsPageOpen() ? State::Locked : currentPage == pageType ? State::Active : State::DeActive);
}

void TabItem::SwitchState(State state) {
  // SwitchTab goes by this flag and does not ask the managers, so a tab reacts as open only after
  // its look has been set anew.
  isLocked = state == State::Locked;
  activeState->SetActive(state == State::Active);
  deActiveState->SetActive(state == State::DeActive);
  lockedState->SetActive(isLocked);
}

void HubTabBarContainer::InjectActivation(engine::Bag& disp) {
  // The models are made at the first wiring and kept; later ones only refresh the counts, before
  // the counters are bound to them.
  if (!storeModel) storeModel.emplace();
  if (!castleModel) castleModel.emplace();
  storeModel->UpdateCount();
  castleModel->UpdateCount();
  disp += storeCounter->Init(storeModel->Count());
  disp += castleCounter->Init(castleModel->Count());
  // Some gifts come back with time.
  disp += The<ITimeManager>().OnSecondPassed().Subscribe([this] { storeModel->UpdateCount(); });

  for (TabItem* tab : Tabs()) {
    tab->SetTitleText();
    disp += tab->OnClick().Subscribe([this, page = tab->PageType()] { SwitchTab(page); });
  }
  ShowLooks();
  const HeroesManager& heroes = The<HeroesManager>();
  disp += heroes.OnOpenHero().Subscribe([this] { ShowLooks(); });
  // These events carry a string, unlike OnOpenHero, so they need a callback of their own. When a
  // hero goes, the heroes tab can lock again.
  for (const auto* change : {&heroes.OnAddedTemporaryHero(), &heroes.OnRemoveHero()})
    disp += change->Subscribe([this](const std::string&) { ShowLooks(); });
}

void HubTabBarContainer::ShowLooks() const {
  for (TabItem* tab : Tabs()) tab->SwitchState(currentActive);
}

void HubTabBarContainer::SwitchTab(HubPageType page) {
  // The order of the checks matters: in a battle not even the hint of a locked tab appears, but
  // that hint does come while another move is under way.
  if (const LazyInject<IBattleManager> battle; battle && battle->IsBattle()) return;
  if (const TabItem* tab = FindTab(page); tab && tab->IsLocked()) return tab->TellWhatOpensIt();
  TabSwitches& switches = The<TabSwitches>();
  // Such a click is dropped, not kept for later.
  if (page == currentActive || switches.isPurchasePending || !switches.current.IsDone()) return;
  switches.current = MoveTo(page);
}

TabItem* HubTabBarContainer::FindTab(HubPageType page) const {
  for (TabItem* tab : Tabs()) {
    if (tab->PageType() == page) return tab;
  }
  return nullptr;
}

UIButton* HubTabBarContainer::GetTriggerTarget(TutorialTriggerKey key) {
  TabItem* tab = FindTab(PageOf(key));
  return tab ? tab->GetTriggerTarget(key) : nullptr;
}

}  // namespace Tovaru::Game
