/*
 * Fills the blocks of the shop when it opens, keeps them up to date and releases them when it
 * hides. Init binds each block and subscribes to the events; PostInit then sets the scroll
 * position, for which the layout has to be finished. Five of the blocks hold cards and share one
 * path: CardBlocks lists them, BlockOf assigns each shop item to one of them, and each currency
 * update refreshes their cards. The subscriptions made here gather in disp, which OnHide clears,
 * so the next opening needs Init again.
 */
#include "game/ui/shop/page/shop_canvas.h"

#include "engine/core/wait.h"
#include "engine/ui/layout.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/common_condition_manager.h"

namespace Tovaru::Game {

using namespace Managers::Router;

engine::Task<> ShopCanvas::Init() {
  dailyContainer->Init();  // it may start a calendar, which the tab then counts
  co_await PageCanvas::Init();
  PlaySfx(SfxKeys::toShop);
  disp += DI::Offer<IShopPage>(this);
  currencyContainer->Init(disp);

  offersContainer->Init(disp);
  InitCards();
  speedContainer->Init();
  keysBoxContainer->Init(The<ShopState>().KeysBox(), currencyContainer->Bar().ReceiverOf(CurrencyType::Keys));
  keysBoxContainer->ShowKeysBoxAlerts();
  InitStatus();
  // Neither of the two gift blocks is awaited, so the rest of the page is bound without waiting
  // for them.
  freeContainer->InitAsync().Forget();
  freeProContainer->InitAsync().Forget();
  rouletteContainer->Init();
  referralsContainer->Init();
  Listen();
}

// Only a page that is shown is laid out, and knows where its blocks stand.
engine::Task<> ShopCanvas::PostInit() {
  constexpr float kUnplacedCrystals = 1030, kAboveCrystals = 100;
  The<engine::ui::Layouts>().FinishNow();
  scrollRect->Stop();
  scrollRect->SetNormalizedPosition({0, 1});
  if (router->GetRoutArgData(RoutArgKeys::Hub::HubShopPage::toScrollObject) == ToScroll::Crystalls) {
    const float y = crystalsContainer->GetObject().Rect().AnchoredPosition().y;
    // A block at y = -1500 gives a content offset of 1400, which leaves 100 above it. A y of 0 is
    // taken as not yet placed and gives the fixed 1030.
    scrollRect->Content()->Rect().SetAnchoredPosition(
        {0, y == 0 ? kUnplacedCrystals : std::abs(y) - kAboveCrystals});
  }
  return engine::Task<>::Done();
}

void ShopCanvas::OnHide() {
  // Cleared first, so that no currency or status update reaches a block that is already disabled.
  disp.Clear();
  for (ShopCardsContainer* block : CardBlocks()) block->Disable();
  keysBoxContainer->OnHide();
  speedContainer->OnHide();
  dailyContainer->Disable();
  freeContainer->Disable();
  freeProContainer->Disable();
  referralsContainer->Disable();
  rouletteContainer->Disable();
}

// InitCards, UpdateView and OnHide all walk this list. A further block of cards has to be added
// here and also needs its case in BlockOf, or it stays empty and hidden.
std::array<ShopCardsContainer*, 5> ShopCanvas::CardBlocks() const {
  return {scrollsContainer.Get(), crystalsContainer.Get(), goldContainer.Get(), chestsContainer.Get(),
          keysContainer.Get()};
}

// The first award alone decides: a pack of Hard followed by Soft goes to the crystals. Chests are
// picked out by reward type before currencies are looked at. An award that is no currency leaves
// money empty, which equals none of the types, so the result is null.
ShopCardsContainer* ShopCanvas::BlockOf(const ShopItemData& item) const {
  const BaseReward* award = item.FirstAward();
  if (item.itemType != ShopItemType::Pack || !award) return nullptr;
  if (award->Type() == RewardType::Chest) return chestsContainer.Get();
  const std::optional<CurrencyType> money = CurrencyOf(award);
  if (money == CurrencyType::Soft) return goldContainer.Get();
  if (money == CurrencyType::Hard) return crystalsContainer.Get();
  if (money == CurrencyType::Soft2) return scrollsContainer.Get();
  return money == CurrencyType::Keys ? keysContainer.Get() : nullptr;
}

void ShopCanvas::InitCards() const {
  const bool hasChests = The<ICommonConditionManager>().HasChests();
  for (ShopCardsContainer* block : CardBlocks()) {
    std::vector<ShopItem*> items;
    for (ShopItem& item : The<ShopState>().ShopItems()) {
      if (BlockOf(item.Data()) == block) items.push_back(&item);
    }
    // A block without items is hidden, and the chests also while HasChests is false. Init still
    // runs for a hidden block, which replaces what it was given at an earlier opening.
    block->GetObject().SetActive(!items.empty() && (hasChests || block != chestsContainer.Get()));
    block->Init(items);
  }
}

void ShopCanvas::InitStatus() {
  const bool isShown = The<ICommonConditionManager>().HasStatus();
  SetShown(playerStatusContainer, isShown);
  if (!isShown) return;
  const StatusInfo& status = The<ShopState>().Status();
  playerStatusContainer->Init(status);
  disp += playerStatusContainer->StatusInfoButton().OnClick().Subscribe(
      [this] { router->GoTo(RoutKeys::Hub::playerStatus); });
  disp += status.StatusChanged().Subscribe([this, &status](StatusType) {
    playerStatusContainer->Init(status);
    // The wait begun by an earlier change is stopped first, so two changes in quick succession do
    // not open the status page twice.
    StopRoutines();
    StartRoutine(OnShowPlayerStatusAlert());
  });
}

void ShopCanvas::Listen() {
  if (auto* screens = GameCore::Features::Screens::CoreScreens())
    disp += screens->CorePanelsShowStateChanged().Subscribe([](bool) { CompleteFlyingIcons(); });
  disp += OnBack().Subscribe([this] { GoBack(); });
  disp += The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe([this](CurrencyType) { UpdateView(); });
}

void ShopCanvas::UpdateView() const {
  for (const ShopCardsContainer* block : CardBlocks()) block->UpdateCards();
}

engine::Routine ShopCanvas::OnShowPlayerStatusAlert() {
  // All these conditions must hold in the same check, so the player is not sent on during loading,
  // during an order or from under another page.
  co_await engine::Until([this] {
    return !router->IsLoadingActive() && !router->IsOrderLoading() && router->CurrentRout().Get() == this &&
           IsUncovered();
  });
  // Asked only after the wait, which may have been long, so the answer is the one that holds now.
  if (IsChangeStatus()) router->GoTo(RoutKeys::Hub::playerStatus, LoadingScreenKeys::loading);
}

void ShopCanvas::ScrollToFreeRewards(float seconds) {
  scrollRect->ScrollTo(freeContainer->GetObject(), seconds);
}

UIButton* ShopCanvas::GetTriggerTarget(TutorialTriggerKey key) {
  if (key == TutorialTriggerKey::TabBarHubHeroes) return hubContainer->GetTriggerTarget(key);
  if (key != TutorialTriggerKey::OpenChest) return nullptr;
  // The chests must have their final place before the scroll aims at them, and they are brought
  // into view before their button is handed out.
  The<engine::ui::Layouts>().FinishNow();
  scrollRect->ScrollTo(chestsContainer->GetObject());
  return chestsContainer->GetTriggerTarget(key);
}

}  // namespace Tovaru::Game
