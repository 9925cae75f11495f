/*
 * Fills shop cards from a shop item and ties their buttons to ShoppingManager. Init stores the
 * item, drops the subscriptions of the previous one, binds the buttons and ends in the virtual
 * UpdateView, so a derived card's own refresh already runs inside the base Init. Base and derived
 * cards share the item pointer and the subscription bag; Disable clears the bag, and the next Init
 * fills it again. Each purchase names a lot (single, tutorial or pack), and the chests it returns
 * go to ShowChest.
 */
#include "game/ui/shop/cards/shop_cards.h"

#include "foundation/base/amounts.h"
#include "foundation/base/logger.h"
#include "foundation/base/random_items.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/pages/tab_counters.h"

namespace Tovaru::Game {

using Utils::AmountUtils::ToPrettyString;

namespace {

double CountChests(const ShopItemData& item) {
  return double(std::ranges::count_if(
      item.awards, [](const RewardPtr& award) { return award && award->Type() == RewardType::Chest; }));
}

}  // namespace

void ShopCardItem::Init(ShopItem& item) {
  shopItem = &item;
  const ShopItemData& data = item.Data();
  disp.Clear();
  if (bonusController) {
    bonusController->Init(data);
    disp += The<ShopState>().Status().StatusChanged().Subscribe(
        [this](StatusType) { bonusController->Init(shopItem->Data()); });
  }
  if (adsButton) {
    adsButton->Dispose();
    adsButton->Init({});
  }
  // Has to come before UpdateView, which asks the price button to update its price.
  Sell(ShopLot::Single);
  realButton->Init(item);
  if (heap) ShowHeap();
  UpdateView();
}

void ShopCardItem::ShowHeap() const {
  std::vector<RewardPtr> money = shopItem->Data().awards;
  // Filters a copy of the list, so the item keeps its other awards. Of several currencies, one is
  // picked at random at each Init.
  std::erase_if(money, [](const RewardPtr& award) { return !CurrencyOf(award.get()); });
  if (money.empty()) return;
  heap->InitAsync(money.size() == 1 ? *money.front() : **Utils::RandomItem(money)).Forget();
}

void ShopCardItem::UpdateView() {
  if (!shopItem) return DebugUtils::Error("ShopCardItem", "ShopItem is null " + GetObject().Name());
  const ShopItemData& data = shopItem->Data();
  const BaseReward* award = data.FirstAward();
  if (!award) return DebugUtils::Error("ShopCardItem", "No reward for " + data.name);

  if (rewardText)
    rewardText->SetText(CurrencyOf(award) ? BaseRewardExtension::GetAmountFormat(award) : "Nan");
  SetShown(realButton, data.realPurchaseOn);
  SetShown(priceButton, !data.realPurchaseOn);
  SetShown(adsButton, false);
  priceButton->UpdatePrice();
  realButton->UpdateView();
}

void ShopCardItem::Disable() {
  disp.Clear();
  if (adsButton) adsButton->Disable();
  priceButton->Disable();
  realButton->Dispose();
}

UIButton* ShopCardItem::GetTriggerTarget(TutorialTriggerKey key) {
  // Rebinds the button to the tutorial lot; the next Init puts the single lot back.
  Sell(ShopLot::Tutorial);
  return priceButton->GetTriggerTarget(key);
}

// Binds the price button to one lot. Both lambdas hold the item pointer by value, so the button
// goes on selling this item in this lot until the next call binds it anew.
void ShopCardItem::Sell(ShopLot lot) {
  priceButton->Init([item = shopItem, lot] { return The<ShoppingManager>().CheckBuyItem(*item, lot); },
                    [item = shopItem, lot] {
                      for (ChestTakeResult& chest : The<ShoppingManager>().BuyItem(*item, lot))
                        ShowChest(std::move(chest)).Forget();
                    });
}

void GoldShopCardItem::Init(ShopItem& item) {
  ShopCardItem::Init(item);
  // Comes after the base Init, which clears disp and would drop this subscription.
  disp += The<ITimeManager>().OnSecondPassed().Subscribe([this] { UpdateView(); });  // a bonus may end
}

void GoldShopCardItem::UpdateView() {
  ShopCardItem::UpdateView();
  const auto& bonuses = The<GBonusUpgradeManager>();
  const bool isMadness = bonuses.GetGoldMadnessPercentFactor() > 0;
  defaultBackground->SetActive(!isMadness);
  SetShown(rewardText, !isMadness);
  goldMadnessBackground->SetActive(isMadness);
  goldMadnessRewardContainer->SetActive(isMadness);
  if (!shopItem) return;

  const BaseReward* award = shopItem->Data().FirstAward();
  if (!award) return;
  // Rounded down before it is formatted: 1250.9 counts as 1250.
  const std::string paid = ToPrettyString(std::floor(The<ShoppingManager>().AmountInPack(*award)));
  goldMadnessPrevPriceText->SetText(BaseRewardExtension::GetAmountFormat(award));
  goldMadnessNewPriceText->SetText(paid);
  // Replaces the amount without bonuses that the base UpdateView has just written.
  if (rewardText) rewardText->SetText(paid);
}

void ChestProfitContainer::Init(const ShopItem& item) {
  const ShopItemData& data = item.Data();
  GetObject().SetActive(data.ratioPack > 0);
  if (data.ratioPack <= 0) return;
  // An item with 2 chests and a ratioPack of 5 shows 10.
  countText->SetText({ToPrettyString(CountChests(data) * data.ratioPack)});
  // The lambdas hold the item by reference, so it must outlive this binding.
  packButton->Init([&item] { return The<ShoppingManager>().CheckBuyItem(item, ShopLot::Pack); },
                   [&item] {
                     const auto chests = The<ShoppingManager>().BuyItem(item, ShopLot::Pack);
                     // The chests of a pack are merged into one showing, whereas Sell calls
                     // ShowChest for each chest.
                     if (!chests.empty()) ShowChest(MergeChests(chests)).Forget();
                   });
}

void ChestShopCardItem::Init(ShopItem& item) {
  // Comes before the base Init, because that calls this class's UpdateView, which already
  // refreshes the pack button.
  profitContainer->Init(item);
  ShopCardItem::Init(item);
  disp += infoButton->OnClick().Subscribe([this] { OnShowInfo(); });
  countText->SetText({ToPrettyString(CountChests(item.Data()))});
  if (!FirstChest()) return;
  title->SetKey(BaseRewardExtension::GetLocalizeKeyName(FirstChest()));
  ShowPicture(*picture, BaseRewardExtension::GetSpriteRewardIcon(FirstChest())).Forget();
}

void ChestShopCardItem::UpdateView() {
  ShopCardItem::UpdateView();
  profitContainer->UpdateView();
  const ShopItemData* payable = FindPayableChest();
  badge->SetActive(payable && shopItem && payable->id == shopItem->Data().id);
}

void ChestShopCardItem::Disable() {
  ShopCardItem::Disable();
  profitContainer->Disable();
}

const ChestReward* ChestShopCardItem::FirstChest() const {
  for (const RewardPtr& award : shopItem->Data().awards) {
    // A null award casts to null and is passed over. The returned pointer still belongs to the
    // item's award list.
    if (const auto* chest = dynamic_cast<const ChestReward*>(award.get())) return chest;
  }
  return nullptr;
}

void ChestShopCardItem::OnShowInfo() const {
  using namespace Managers::Router;
  if (!FirstChest()) return;
  The<IRouter>().GoTo(RoutKeys::Alerts::chestInfoAlert, {}, false,
                      {RoutArgKeys::Alerts::ChestInfoAlert::chestTier(FirstChest()->chestTier)});
}

}  // namespace Tovaru::Game
