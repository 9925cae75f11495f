#include "game/meta/shop/shopping_manager.h"

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "game/api/global_bonuses.h"
#include "game/api/time_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/offers/offer_sales.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/roulette/roulette_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/status/status_manager.h"

namespace Tovaru::Game {

using PELX::PELXShopItem;

namespace {

constexpr const char* kShoppingTag = "ShoppingManager";

bool Refuse(const char* doing, CurrencyType type) {
  DebugUtils::Warning(kShoppingTag, engine::Format("Corrupted value on {0} currency of type {1}", doing,
                                                   engine::NameOf(type)));
  return false;
}

// By the item itself: one of the shop may have the same id.
IBattlePassInstance* FindPassSoldAs(const PELXShopItem& item) {
  const auto* passes = FindThe<IBattlePasses>();
  if (!passes || std::ranges::count(passes->ShopItems(), &item) == 0) return nullptr;
  return passes->GetBattlePassInstance(item.Id());
}

}  // namespace

ShoppingManager::ShoppingManager(CurrenciesState& state, ShopState& shop, const ITimeManager& time,
                                 const std::string& playerId)
    : state(state), shop(shop) {
  shop.ReadParts(playerId);
  for (const auto& [type, amount] : state.Currencies()) {
    const bool isHard = type == CurrencyType::Hard;
    CreateCurrency(int32_t(type), amount, engine::NameOf(type), isHard, isHard);
  }
  bag += time.OnTick().Subscribe([&shop](float seconds) { shop.KeysStorage().Tick(seconds); });
  roulette = std::make_unique<RouletteManager>(shop.Roulette(), FindThe<IRoulette>());
  bag += DI::Offer<RouletteManager>(roulette.get());
}

ShoppingManager::~ShoppingManager() = default;

void ShoppingManager::PostInit() {
  std::vector<PELXShopItem*> items;
  for (ShopItem& item : shop.ShopItems()) {
    if (!item.IapName().empty()) items.push_back(&item);
  }
  auto append = [&items](const auto& more) { items.insert(items.end(), more.begin(), more.end()); };
  if (offers) append(offers->ShopItems());
  if (const auto* passes = FindThe<IBattlePasses>()) append(passes->ShopItems());
  Init(std::move(items));
  DebugUtils::Log(kShoppingTag, "Post Initialized");
}

// ---- Currencies ----

PELX::ShopCurrency& ShoppingManager::HolderOf(CurrencyType type) {
  PELX::ShopCurrency* holder = GetCurrency(int32_t(type));
  return holder ? *holder : *CreateCurrency(int32_t(type), 0, engine::NameOf(type), false, false);
}

double ShoppingManager::GetCurrencyValue(CurrencyType type) const {
  const PELX::ShopCurrency* holder = GetCurrency(int32_t(type));
  return holder ? holder->GetValue() : 0;
}

bool ShoppingManager::AddCurrency(CurrencyType type, double amount) {
  if (!std::isfinite(amount) || amount <= 0) return Refuse("adding", type);
  if (type == CurrencyType::Soft && rewards) {
    rewards->TakeReward(
        BattlePassExperienceReward(engine::Saturate<int32_t>(amount), TypeOfBattlePass::GoldMadness));
  }
  HolderOf(type).AddValue(amount);
  Announce(type);
  return true;
}

bool ShoppingManager::TakeCurrency(CurrencyType type, double amount) {
  if (!std::isfinite(amount) || amount < 0) return Refuse("taking", type);
  if (!HasCurrency(type)) return false;
  HolderOf(type).SpendValue(amount);
  if (type == CurrencyType::Hard && status) status->OnCrystalsSpend(amount);
  Announce(type);
  return true;
}

void ShoppingManager::ReplaceCurrency(CurrencyType type, double amount) {
  if (!std::isfinite(amount) || amount < 0) return void(Refuse("adding", type));
  TakeCurrency(type, GetCurrencyValue(type));
  AddCurrency(type, amount);
}

void ShoppingManager::Announce(CurrencyType type) {
  updated.Raise(type);
  state.SetCurrency(type, GetCurrencyValue(type));  // a listener may have changed it again
}

// ---- Purchases ----

bool ShoppingManager::IsOfferItem(const PELXShopItem& item) const {
  if (!offers) return false;
  const auto items = offers->ShopItems();
  return std::find(items.begin(), items.end(), &item) != items.end();
}

bool ShoppingManager::IsSoldInStore(const PELXShopItem& item) const {
  const auto* own = dynamic_cast<const ShopItem*>(&item);
  return own ? own->Data().realPurchaseOn : IsOfferItem(item);
}

void ShoppingManager::BuyShopItem(PELXShopItem& item, Block<PELX::PELXPurchaseResult> onSuccess,
                                  Block<> onCancel, FailBlock onFail, const std::string& additionalInfo) {
  const auto* own = dynamic_cast<const ShopItem*>(&item);
  if (!IsSoldInStore(item)) return ShopItemPurchased(item, {});
  const std::string source =
      own ? engine::Format("shop_item_{0}", item.Id()) : "offer_item_" + additionalInfo;
  PurchaseShopItem(&item, std::move(onSuccess), std::move(onCancel), std::move(onFail), {source},
                   additionalInfo);
}

void ShoppingManager::ShopItemPurchased(PELXShopItem& item, const std::string& additionalInfo) {
  if (auto* own = dynamic_cast<ShopItem*>(&item)) {
    own->SetPurchasedState(true);
    if (own->Data().itemType == ShopItemType::Pack) GrantAwards(*own);
    if (own->Data().itemType == ShopItemType::SkinCastle) GrantSkins(*own);
    if (auto* hellMode = FindThe<HellModeManager>()) hellMode->State().OnItemPurchased(own->Id());
  } else if (IsOfferItem(item)) {
    offers->OfferItemPurchased(item, additionalInfo);
  } else if (IBattlePassInstance* pass = FindPassSoldAs(item)) {
    pass->SetPurchaseBattlePass();
  }
  status->OnRealBuySuccess(item.DollarEquivalent());
}

void ShoppingManager::ShopItemOwned(PELXShopItem& item) {
  auto* own = dynamic_cast<ShopItem*>(&item);
  if (!own || own->Purchased()) return;
  own->SetPurchasedState(true);
  GrantSkins(*own);
}

void ShoppingManager::ShopItemFailed(const PELXShopItem* item) {
  DebugUtils::Log(kShoppingTag, "ShopItemFailed " + (item ? item->IapName() : std::string()));
}

void ShoppingManager::GrantAwards(const ShopItem& pack) {
  for (const RewardPtr& award : pack.Data().awards) {
    CurrencyTakeAdditionalInfo info;
    if (const auto* money = dynamic_cast<const CurrencyReward*>(award.get())) {
      info.currencyMultiplier[money->currency] = GetPackBonus(money->currency);
    } else if (dynamic_cast<const SoftCurrencyReward*>(award.get())) {
      info.currencyMultiplier[CurrencyType::Soft] = GetPackBonus(CurrencyType::Soft);
    }
    rewards->TakeReward(award, info);
  }
}

// Not left to the screen that sells it: the store may end a purchase when that is closed, or in a later run.
void ShoppingManager::GrantSkins(const ShopItem& item) {
  for (const RewardPtr& award : item.Data().awards) {
    if (award && award->Type() == RewardType::CastleSkin) rewards->TakeReward(award);
  }
}

float ShoppingManager::GetPackBonus(CurrencyType type) const {
  const float percent = bonuses ? bonuses->GetShopCurrencyUpgradePercent(type) : 0;
  const StatusItemData* tier = type == CurrencyType::Hard ? shop.Status().CurrentItem() : nullptr;
  return percent + (tier ? tier->crystalsModifier : 0);
}

void ShoppingManager::TakeKeysBox() {
  AddCurrency(CurrencyType::Keys, shop.KeysBox().Config().maxKeys);
  shop.KeysBox().ResetBox();
}

void ShoppingManager::ResetKeysStorage() { shop.KeysStorage().Reset(false); }

void ShoppingManager::ShowAdsKeysStorage() { shop.KeysStorage().SetAdsAvailableState(false); }

}  // namespace Tovaru::Game
