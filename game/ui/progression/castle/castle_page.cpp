/*
 * Runs the castle page, whose property tabs and laboratory tabs are two controllers with one
 * current at a time. SetUp wires everything and may run again: ReInit repeats it when the texts
 * change, then restores the tab, its scroll and the laboratories. An upgraded category leaves its
 * key in cachedCategoryKey, and then either an alert with the group's properties opens or the page
 * goes back. When the page is current again, OnBecomeCurrent plays that category's effect and
 * empties the key.
 */
#include "game/ui/progression/castle/castle_page.h"

#include "engine/core/wait.h"
#include "framework/localization/localization_feature.h"
#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/ui/kit/properties/alert_requests.h"

namespace Tovaru::Game {

engine::Task<> CastleCanvas::Init() {
  // Played here and not in SetUp, so that a redraw by ReInit makes no sound.
  PlaySfx(SfxKeys::toCastlePage);
  return SetUp();
}

engine::Task<> CastleCanvas::SetUp() {
  // Drops the handlers of an earlier run, which would otherwise react twice.
  disp.Clear();
  co_await PageCanvas::Init();
  if (!offered.IsActive()) offered = DI::Offer<ICastlePage>(this);
  cachedCategoryKey = {};
  castlePositionContainer->Init();
  AnimateTileContainer();
  currencyContainer->Init(disp);
  tabsController->Init(disp);
  SwitchTabController(tabsController.Get());
  // InitLabTab does nothing while this is set, so it has to be cleared for the laboratories to be
  // set up again.
  labTabController = nullptr;
  InitLabTab();
  InitSubscribes();
}

// May be called at any time: it returns if the laboratories are already set up, have no manager or
// are not available yet.
void CastleCanvas::InitLabTab() {
  const auto* labs = FindThe<ILabsUpgradeManager>();
  if (labTabController || !labs || !labs->IsAvailableLabButton()) return;
  labTabsContainer->Init();
  labTabController = labTabsContainer.Get();
}

void CastleCanvas::InitSubscribes() {
  const auto select = [this](ITabController& picked) { SwitchTabController(&picked); };
  disp += tabsController->OnSelect().Subscribe(select);
  disp += labTabsContainer->OnSelect().Subscribe(select);
  disp += OnBack().Subscribe([this] { GoBack(); });
  disp += settingsButton->OnClick().Subscribe(&OpenSettings);
  disp += cardsButton->OnClick().Subscribe([this] {
    if (!IsTutorialActive()) router->GoTo(Managers::Router::RoutKeys::Hub::cards);
  });
  disp += meta->OnUpgradeCategory().Subscribe(
      [this](const UnitPropertyCategoryKey& key) { OnCategoryUpgraded(key); });
  disp += router->CurrentRout().SubscribeToChanges([this](const auto&) {
    if (IsCurrent()) OnBecomeCurrent();
  });
  disp += The<GameCore::Features::Localization::LocalizationFeature>().OnTextsChanged().Subscribe([this] {
    // A hidden page has no current controller and is not redrawn.
    if (currentTabController) ReInit().Forget();
  });
}

void CastleCanvas::OnHide() {
  cachedCategoryKey = {};
  DisableTabs();
}

void CastleCanvas::DisableTabs() {
  tabsController->Disable();
  labTabsContainer->Disable();
  currentTabController = nullptr;
}

// Draws everything anew, and leaves the player where he was.
engine::Task<> CastleCanvas::ReInit() {
  // Where the player was must be read before DisableTabs and SetUp, which reset both controllers.
  const bool wasInLabs = labTabController && currentTabController == labTabController;
  const int32_t tab = tabsController->ActiveButtonIndex();
  const float scroll = tabsController->GetScrollY(tab);
  DisableTabs();
  const engine::Ref<CastleCanvas> self = this;
  co_await SetUp();
  // During the wait the page may have gone, or OnHide may have cleared the controller.
  if (!self || !currentTabController) co_return;
  tabsController->OpenTab(tab);
  tabsController->SetScrollTab(tab, scroll);
  if (wasInLabs) SwitchToLabTab();
}

void CastleCanvas::OpenUpgradeTab(int32_t index) {
  if (index >= 0) tabsController->OpenTab(index);
}

void CastleCanvas::SwitchTabController(ITabController* next) {
  // The null test lets SwitchToLabTab be called while the laboratories are closed; nothing happens
  // then.
  if (!next || next == currentTabController) return;
  if (ITabController* last = std::exchange(currentTabController, next)) last->Switch(false);
  next->Switch(true);
  currencyContainer->Bar().SetCurrenciesTypes(next->CurrencyTypes());
}

void CastleCanvas::AnimateTileContainer() {
  tileContainer->SetActive(false);
  // Ends the delay of an earlier SetUp, which would show the tiles before the new 0.8 seconds are
  // over.
  tileDelay.Kill();
  tileDelay = engine::Tween::After(0.8f, [tile = tileContainer] {
    if (tile) tile->SetActive(true);
  });
}

void CastleCanvas::OnCategoryUpgraded(const UnitPropertyCategoryKey& key) {
  if (!currentTabController) return;
  cachedCategoryKey = key;
  UnitPropertyAlertData news;
  const auto groups = meta->State().CategoriesInfo().OpenGroups(key);
  if (!groups.empty()) {
    // The last open group is taken for the one just bought. A property with no entry yet is listed
    // at level 0.
    for (const UnitPropertyKey& each : groups.back().properties) {
      const auto property = meta->GetProperty(each);
      news.unitPropertyItems.emplace_back(each, property ? property->Level() : 0);
    }
  }
  if (!news.unitPropertyItems.empty()) return OpenUnitPropertyAlert(std::move(news));
  if (IsCurrent()) router->GoBack();
}

void CastleCanvas::OnBecomeCurrent() {
  tabsController->UpdateValues();  // he may have changed his cards
  InitLabTab();                    // a new group may have opened it
  PlayCategoryEffect().Forget();
}

engine::Task<> CastleCanvas::PlayCategoryEffect() {
  const engine::Ref<CastleCanvas> self = this;
  if (router->IsLoadingActive())
    co_await engine::Until([self] { return !self || !self->router->IsLoadingActive(); });
  // Tested after the wait, since OnHide may have emptied the key meanwhile. A tutorial leaves the
  // key in place, so the effect can still play the next time the page becomes current.
  if (!self || cachedCategoryKey.IsEmpty() || IsTutorialActive()) co_return;
  const UnitPropertyCategoryKey key = std::exchange(cachedCategoryKey, {});
  meta->SetUpgradeCategoryEffect(key, meta->GetCategory(key)->Level());
}

UIButton* CastleCanvas::GetTriggerTarget(TutorialTriggerKey key) {
  using enum TutorialTriggerKey;
  if (key == OpenDefends || UpgradePropertyItem::IsFreeInTutorial(key))
    return tabsController->GetTriggerTarget(key);
  if (key == OpenLab || key == UpgradeLabItem) return labTabsContainer->GetTriggerTarget(key);
  return hubContainer->GetTriggerTarget(key);
}

}  // namespace Tovaru::Game
