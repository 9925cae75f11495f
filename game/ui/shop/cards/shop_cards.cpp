#include "game/ui/shop/cards/shop_cards.h"

#include "foundation/base/amounts.h"
#include "foundation/base/logger.h"
#include "foundation/base/random_items.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/rewards/rewards_manager.h"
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
    disp += The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe(
        [this](CurrencyType) { bonusController->Init(shopItem->Data()); });
  }
  if (adsButton) {
    adsButton->Dispose();
    adsButton->Init({});
    disp += adsButton->OnSuccess().Subscribe([this] { GetRewards(); });
  }
  priceButton->Init(Price{data.currencyType, double(data.price)}, item.Name());
  disp += priceButton->OnSuccess().Subscribe([this] { GetRewards(); });
  realButton->Init(item);
  if (heap) ShowHeap();
  UpdateView();
}

void ShopCardItem::ShowHeap() const {
  std::vector<RewardPtr> money = shopItem->Data().awards;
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
  priceButton->Init(Price{CurrencyType::Hard, 0}, "tutorial_" + std::string(engine::NameOf(key)));
  return priceButton->GetTriggerTarget(key);
}

void ShopCardItem::GetRewards() const {
  const auto& bonuses = The<IGBonusUpgradeManager>();
  for (const RewardPtr& award : shopItem->Data().awards) {
    CurrencyTakeAdditionalInfo info;
    if (const auto currency = CurrencyOf(award.get()))
      info.currencyMultiplier[*currency] = bonuses.GetShopCurrencyUpgradePercent(*currency);
    const TakeResult result = The<RewardsManager>().TakeReward(award, info);
    if (const auto* chest = std::get_if<ChestTakeResult>(&result)) ShowChest(*chest).Forget();
  }
}

void GoldShopCardItem::UpdateView() {
  ShopCardItem::UpdateView();
  const auto& bonuses = The<GBonusUpgradeManager>();
  const bool isMadness = bonuses.GetGoldMadnessPercentFactor() > 0;
  defaultBackground->SetActive(!isMadness);
  SetShown(rewardText, !isMadness);
  goldMadnessBackground->SetActive(isMadness);
  goldMadnessRewardContainer->SetActive(isMadness);
  if (!isMadness || !shopItem) return;

  const double gold = BaseRewardExtension::GetAmount(shopItem->Data().FirstAward());
  goldMadnessPrevPriceText->SetText(ToPrettyString(gold));
  goldMadnessNewPriceText->SetText(
      ToPrettyString(std::floor(gold * (1 + bonuses.GetShopCurrencyUpgradePercent(CurrencyType::Soft)))));
}

void ChestProfitContainer::Init(const ShopItem& item) {
  const ShopItemData& data = item.Data();
  GetObject().SetActive(data.ratioPack > 0);
  if (data.ratioPack <= 0) return;
  countText->SetText({ToPrettyString(CountChests(data) * data.ratioPack)});
  packButton->Init(Price{data.currencyType, double(data.pricePack)}, item.Name() + "_Pack");
}

void ChestShopCardItem::Init(ShopItem& item) {
  profitContainer->Init(item);
  ShopCardItem::Init(item);
  disp += infoButton->OnClick().Subscribe([this] { OnShowInfo(); });
  disp += profitContainer->OnSuccess().Subscribe([this] { GetRewardsPack(); });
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

void ChestShopCardItem::GetRewardsPack() const {
  const ShopItemData& data = shopItem->Data();
  std::vector<ChestTakeResult> chests;
  for (int32_t i = 0; i < data.ratioPack; ++i) {
    for (const RewardPtr& award : data.awards) {
      TakeResult result = The<RewardsManager>().TakeReward(award);
      if (auto* chest = std::get_if<ChestTakeResult>(&result)) chests.push_back(std::move(*chest));
    }
  }
  if (!chests.empty()) ShowChest(MergeChests(chests)).Forget();
}

}  // namespace Tovaru::Game
