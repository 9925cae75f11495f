#pragma once
#include "engine/core/event.h"
#include "framework/meta/shop/pelx_shopping_manager.h"
#include "game/meta/currencies/currencies_state.h"
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game {

struct BaseReward;
class IGBonusUpgradeManager;
class IOfferSales;
class ITimeManager;
class RewardsManager;
class RouletteManager;
class ShopItem;
class ShopState;
class StatusManager;

// Every change of the player's currencies goes through here, and so does every purchase in the shop.
class ShoppingManager final : public PELX::PELXShoppingManager {
 public:
  ShoppingManager(CurrenciesState& state, ShopState& shop, const ITimeManager& time,
                  const std::string& playerId);
  ~ShoppingManager() override;
  void PostInit();  // opens the store, once the rewards and the offers are there

  ShopState& Shop() const { return shop; }

  const engine::Event<CurrencyType>& OnCurrencyUpdate() const { return updated; }

  bool AddCurrency(CurrencyType type, double amount);   // refuses what is not above 0
  bool TakeCurrency(CurrencyType type, double amount);  // ask AvailableCurrency first: it may go below 0
  void ReplaceCurrency(CurrencyType type, double amount);

  bool HasCurrency(CurrencyType type) const { return GetCurrency(int32_t(type)) != nullptr; }
  bool AvailableCurrency(CurrencyType type, double amount) const { return amount <= GetCurrencyValue(type); }
  double GetCurrencyValue(CurrencyType type) const;
  double HardCurrency() const { return GetCurrencyValue(CurrencyType::Hard); }

  // What costs real money goes to the store, and one of the callbacks answers. Anything else has been paid
  // by the caller and is granted at once, without a callback.
  void BuyShopItem(PELX::PELXShopItem& item, Block<PELX::PELXPurchaseResult> onSuccess = {},
                   Block<> onCancel = {}, FailBlock onFail = {}, const std::string& additionalInfo = {});
  bool IsSoldInStore(const PELX::PELXShopItem& item) const;
  float GetPackBonus(CurrencyType type) const;  // the fraction that packs of it hold more for this player

  void TakeKeysBox();  // once it is paid
  void ResetKeysStorage();
  void ShowAdsKeysStorage();  // its refill for an ad is used up

 private:
  void ShopItemPurchased(PELX::PELXShopItem& item, const std::string& additionalInfo) override;
  void ShopItemOwned(PELX::PELXShopItem& item) override;
  void ShopItemCanceled(const PELX::PELXShopItem*) override {}
  void ShopItemFailed(const PELX::PELXShopItem* item) override;

  PELX::ShopCurrency& HolderOf(CurrencyType type);  // made when there is none
  void Announce(CurrencyType type);
  bool IsOfferItem(const PELX::PELXShopItem& item) const;
  void GrantAwards(const ShopItem& pack);
  void GrantSkins(const ShopItem& item);

  CurrenciesState& state;
  ShopState& shop;
  std::unique_ptr<RouletteManager> roulette;
  LazyInject<StatusManager> status;
  LazyInject<RewardsManager> rewards;
  LazyInject<IGBonusUpgradeManager> bonuses;
  LazyInject<IOfferSales> offers;
  engine::EventSource<CurrencyType> updated;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
