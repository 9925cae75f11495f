/*
 * Sells the shop's items for real money or the game's currencies, and offers and passes through
 * the store, then hands out what was bought. Each sale for the game's money has a check that
 * returns a price or a refusal, and the matching buy method runs that check again before it takes
 * the money and gives the goods. Store purchases come back through the overridden callbacks
 * instead, and on both routes a bought item of the shop pays out through Grant. PostInit has to
 * follow the constructor, as it gives the store its list of items.
 */
#include "game/meta/shop/shopping_manager.h"

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "game/api/global_bonuses.h"
#include "game/api/navigation.h"
#include "game/api/time_manager.h"
#include "game/core/configs/battle_reward_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/offers/offer_sales.h"
#include "game/meta/rewards/daily_rewards.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/roulette/roulette_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/speed/battle_speed_info.h"
#include "game/meta/status/status_manager.h"
#include "game/meta/view_config/reward_display.h"

namespace Tovaru::Game {

using PELX::PELXShopItem;

namespace {

constexpr const char* kShoppingTag = "ShoppingManager";

// By the item itself: one of the shop may have the same id.
IBattlePassInstance* FindPassSoldAs(const PELXShopItem& item) {
  const auto* passes = FindThe<IBattlePasses>();
  if (!passes || std::ranges::count(passes->ShopItems(), &item) == 0) return nullptr;
  return passes->GetBattlePassInstance(item.Id());
}

// The price is for the whole lot and is paid once; times says how often the item is then granted.
struct Terms {
  Price price;
  int32_t times = 1;
  std::string target;  // for the analytics
};

// A pack with pricePack 400 and ratioPack 5 costs 400 in all and grants the item five times. The
// tutorial ignores the item's own currency and price and asks for 0 Hard.
Terms TermsOf(const ShopItem& item, ShopLot lot) {
  const ShopItemData& data = item.Data();
  switch (lot) {
    case ShopLot::Pack:
      return {{data.currencyType, double(data.pricePack)}, data.ratioPack, item.Name() + "_Pack"};
    case ShopLot::Tutorial:
      return {{CurrencyType::Hard, 0}, 1, "tutorial_OpenChest"};
    case ShopLot::Single:
      break;
  }
  return {{data.currencyType, double(data.price)}, 1, item.Name()};
}

}  // namespace

ShoppingManager::ShoppingManager(ShopState& shop, const ITimeManager& time, const std::string& playerId)
    : shop(shop) {
  // The parts have to be read before the roulette below is built on one of them.
  shop.ReadParts(playerId);
  bag += time.OnTick().Subscribe([&shop](float seconds) { shop.KeysStorage().Tick(seconds); });
  roulette = std::make_unique<RouletteManager>(shop.Roulette(), FindThe<IRoulette>());
  // bag is declared after roulette, so it is destroyed first, and what it holds for this pointer
  // goes before the manager itself.
  bag += DI::Offer<RouletteManager>(roulette.get());
  bag += time.OnHubSecond().Subscribe([this] { BringGifts(); });
}

// Defined here because the header only forward declares RouletteManager, and unique_ptr needs the
// full type to delete it.
ShoppingManager::~ShoppingManager() = default;

void ShoppingManager::PostInit() {
  std::vector<PELXShopItem*> items;
  for (ShopItem& item : shop.ShopItems()) {
    // Items of the shop without a store name stay out of the list; offers and passes are added
    // unfiltered.
    if (!item.IapName().empty()) items.push_back(&item);
  }
  auto append = [&items](const auto& more) { items.insert(items.end(), more.begin(), more.end()); };
  if (offers) append(offers->ShopItems());
  if (const auto* passes = FindThe<IBattlePasses>()) append(passes->ShopItems());
  Init(std::move(items));
  DebugUtils::Log(kShoppingTag, "Post Initialized");
}

// What comes back with time. The next calendar of daily rewards does not begin while the player takes what
// the last one has left.
void ShoppingManager::BringGifts() {
  shop.Free().Execute();
  roulette->TickTimerAds();
  // The two calls above run on every hub second, while this one waits until the hub is uncovered.
  if (navigation && navigation->IsUncovered()) StartDailyRewards();
}

// ---- For real money ----

bool ShoppingManager::IsOfferItem(const PELXShopItem& item) const {
  if (!offers) return false;
  // Kept in one local so that begin and end belong to the same list.
  const auto items = offers->ShopItems();
  return std::find(items.begin(), items.end(), &item) != items.end();
}

// Whatever is not a ShopItem goes to the store, as does a ShopItem with realPurchaseOn set. The
// rest is sold as a single lot, and a refused check comes back as kLocalFailure before any money
// is touched.
engine::Task<AsyncResultOf<PELX::PELXPurchaseResult>> ShoppingManager::BuyShopItem(
    PELXShopItem& item, const std::string& additionalInfo) {
  using Buying = engine::Task<AsyncResultOf<PELX::PELXPurchaseResult>>;
  const auto* own = dynamic_cast<const ShopItem*>(&item);
  if (!own || own->Data().realPurchaseOn) {
    const std::string source =
        own ? engine::Format("shop_item_{0}", item.Id()) : "offer_item_" + additionalInfo;
    return PurchaseShopItem(&item, {source}, additionalInfo);
  }
  if (!CheckBuyItem(*own)) return Buying::Done(kLocalFailure, ErrorMessage());
  BuyItem(*own);
  return Buying::Done();
}

// The shop's own items are known by their type, offers and passes by address, so a copy of an
// offer's item would match nothing here.
void ShoppingManager::ShopItemPurchased(PELXShopItem& item, const std::string& additionalInfo) {
  if (auto* own = dynamic_cast<ShopItem*>(&item)) {
    own->SetPurchasedState(true);
    Grant(*own);
  } else if (IsOfferItem(item)) {
    offers->OfferItemPurchased(item, additionalInfo);
  } else if (IBattlePassInstance* pass = FindPassSoldAs(item)) {
    pass->SetPurchaseBattlePass();
  }
  // Stands outside the branches, so the dollar value reaches the status whichever kind of item was
  // bought.
  status->OnRealBuySuccess(item.DollarEquivalent());
}

void ShoppingManager::ShopItemOwned(PELXShopItem& item) {
  auto* own = dynamic_cast<ShopItem*>(&item);
  // An item already marked as purchased gets nothing more. Otherwise only its castle skins are
  // given, so currency and chests are not paid out for mere ownership.
  if (!own || own->Purchased()) return;
  own->SetPurchasedState(true);
  GrantSkins(*own);
}

void ShoppingManager::ShopItemFailed(const PELXShopItem* item) {
  DebugUtils::Log(kShoppingTag, "ShopItemFailed " + (item ? item->IapName() : std::string()));
}

// ---- For the game's money ----

PurchaseCheck ShoppingManager::CheckBuyItem(const ShopItem& item, ShopLot lot) const {
  const Terms terms = TermsOf(item, lot);
  // Refused before the player's money is looked at, but with the price, so the caller can still
  // read it. A ratioPack of 0 ends here too; it would otherwise take the money and grant nothing.
  if (item.Data().realPurchaseOn || terms.times <= 0) return {Refusal::Closed, terms.price};
  return PurchaseCheck::Of(terms.price, *money);
}

// An empty result does not mean a refusal: an item without chests gives one as well.
std::vector<ChestTakeResult> ShoppingManager::BuyItem(const ShopItem& item, ShopLot lot) {
  std::vector<ChestTakeResult> chests;
  const Terms terms = TermsOf(item, lot);
  if (!CheckBuyItem(item, lot) || !money->Buy(terms.price, terms.target)) return chests;
  // With times 3 and two chests in the item, six chests come back, in the order they were granted.
  for (int32_t i = 0; i < terms.times; ++i) std::ranges::move(Grant(item), std::back_inserter(chests));
  return chests;
}

PurchaseCheck ShoppingManager::CheckBuyKeysBox() const {
  const Price price{CurrencyType::Hard, double(shop.KeysBox().Config().price)};
  return shop.KeysBox().IsFull() ? PurchaseCheck::Of(price, *money) : PurchaseCheck{Refusal::Closed, price};
}

bool ShoppingManager::BuyKeysBox() {
  const PurchaseCheck check = CheckBuyKeysBox();
  if (!check || !money->Buy(check.price, "keys_box")) return false;
  // The amount is maxKeys whatever the box says, which fits because the check has refused a box
  // that is not full.
  money->AddCurrency(CurrencyType::Keys, shop.KeysBox().Config().maxKeys);
  shop.KeysBox().ResetBox();
  return true;
}

PurchaseCheck ShoppingManager::CheckBuyKeysReset() const {
  const Price price{CurrencyType::Hard, double(shop.KeysStorage().Config().resetPrice)};
  // Unless the storage reports full, the answer is Closed, however much money the player has.
  return shop.KeysStorage().IsFull() ? PurchaseCheck::Of(price, *money)
                                     : PurchaseCheck{Refusal::Closed, price};
}

bool ShoppingManager::BuyKeysReset() {
  const PurchaseCheck check = CheckBuyKeysReset();
  if (!check || !money->Buy(check.price, "keys_limit_update")) return false;
  ShowAdsKeysStorage();
  ResetKeysStorage();
  return true;
}

PurchaseCheck ShoppingManager::CheckBuySpeed(int32_t package) const {
  const auto& prices = The<BattleRewardConfig>().speedX2Cost;
  // The range is tested before the cast, as -1 would turn into a huge index. With three prices,
  // package 3 yields 0 and is refused as Unknown, just like a listed price of 0.
  const double price = package >= 0 && package < std::ssize(prices) ? prices[size_t(package)] : 0;
  return price > 0 ? PurchaseCheck::Of({CurrencyType::Hard, price}, *money)
                   : PurchaseCheck::Refused(Refusal::Unknown);
}

bool ShoppingManager::BuySpeed(int32_t package) {
  const PurchaseCheck check = CheckBuySpeed(package);
  // The price is part of the analytics name: 150 gives "speed_boost_shop_150".
  const std::string target =
      engine::Format("speed_boost_shop_{0}", engine::Saturate<int32_t>(check.price.value));
  if (!check || !money->Buy(check.price, target)) return false;
  The<BattleSpeedInfo>().AddTime(The<BattleRewardConfig>(), package);
  return true;
}

void ShoppingManager::ResetKeysStorage() { shop.KeysStorage().Reset(false); }

void ShoppingManager::ShowAdsKeysStorage() { shop.KeysStorage().SetAdsAvailableState(false); }

// ---- What an item gives ----

std::vector<ChestTakeResult> ShoppingManager::Grant(const ShopItem& item) {
  std::vector<ChestTakeResult> chests;
  if (auto* hellMode = FindThe<HellModeManager>()) hellMode->State().OnItemPurchased(item.Id());
  // A SkinCastle item gives just its castle skins, a Pack goes through all its awards, and other
  // types stop at the next line with no chests.
  if (item.Data().itemType == ShopItemType::SkinCastle) GrantSkins(item);
  if (item.Data().itemType != ShopItemType::Pack) return chests;
  for (const RewardPtr& award : item.Data().awards) {
    TakeResult result = rewards->TakeReward(award, PackBonusOn(award.get()));
    // Only chests are passed back to the caller; TakeReward has already run for the other awards.
    if (auto* chest = std::get_if<ChestTakeResult>(&result)) chests.push_back(std::move(*chest));
  }
  return chests;
}

// Not left to the screen that sells it: the store may end a purchase when that is closed, or in a later run.
void ShoppingManager::GrantSkins(const ShopItem& item) {
  for (const RewardPtr& award : item.Data().awards) {
    if (award && award->Type() == RewardType::CastleSkin) rewards->TakeReward(award);
  }
}

// The percentages add up: 10 from upgrades and 5 from the status tier make 15 for Hard, while
// another currency with the same upgrade gets 10. A missing tier or bonus manager counts as 0, and
// an award that is no currency gets no bonus entry.
CurrencyTakeAdditionalInfo ShoppingManager::PackBonusOn(const BaseReward* award) const {
  const std::optional<CurrencyType> currency = CurrencyOf(award);
  if (!currency) return {};
  const float percent = bonuses ? bonuses->GetShopCurrencyUpgradePercent(*currency) : 0;
  const StatusItemData* tier = currency == CurrencyType::Hard ? shop.Status().CurrentItem() : nullptr;
  return {{{*currency, percent + (tier ? tier->crystalsModifier : 0)}}};
}

// Takes its bonus from the same method as Grant, so a change there moves the amount shown and the
// amount given together.
double ShoppingManager::AmountInPack(const BaseReward& award) const {
  return rewards->AmountOf(award, PackBonusOn(&award));
}

}  // namespace Tovaru::Game
