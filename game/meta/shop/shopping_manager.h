#pragma once
#include "foundation/base/di.h"
#include "framework/meta/shop/pelx_shopping_manager.h"
#include "game/meta/currencies/purchase.h"
#include "game/meta/rewards/take_result.h"

namespace Tovaru::Game {

struct BaseReward;
struct CurrencyTakeAdditionalInfo;
class IGBonusUpgradeManager;
class INavigation;
class IOfferSales;
class ITimeManager;
class MetaCurrencyManager;
class RewardsManager;
class RouletteManager;
class ShopItem;
class ShopState;
class StatusManager;

// How an item is sold for the game's money: alone, several at once for less, or by the tutorial, for nothing.
enum class ShopLot : int32_t { Single, Pack, Tutorial };

// Sells what the shop and the offers have.
class ShoppingManager final : public PELX::PELXShoppingManager {
 public:
  ShoppingManager(ShopState& shop, const ITimeManager& time, const std::string& playerId);
  ~ShoppingManager() override;
  void PostInit();  // opens the store, once the rewards and the offers are there

  ShopState& Shop() const { return shop; }

  // What costs real money goes to the store. Another item is sold at once for the game's money.
  engine::Task<AsyncResultOf<PELX::PELXPurchaseResult>> BuyShopItem(PELX::PELXShopItem& item,
                                                                    const std::string& additionalInfo = {});

  // ---- For the game's money. What is refused costs nothing. ----
  PurchaseCheck CheckBuyItem(const ShopItem& item, ShopLot lot = ShopLot::Single) const;
  std::vector<ChestTakeResult> BuyItem(const ShopItem& item, ShopLot lot = ShopLot::Single);  // its chests
  double AmountInPack(const BaseReward& award) const;  // of money, with what this player gets beyond it
  PurchaseCheck CheckBuyKeysBox() const;
  bool BuyKeysBox();
  PurchaseCheck CheckBuyKeysReset() const;
  bool BuyKeysReset();
  PurchaseCheck CheckBuySpeed(int32_t package) const;  // time at double speed
  bool BuySpeed(int32_t package);

  void ResetKeysStorage();
  void ShowAdsKeysStorage();  // its refill for an ad is used up

 private:
  void ShopItemPurchased(PELX::PELXShopItem& item, const std::string& additionalInfo) override;
  void ShopItemOwned(PELX::PELXShopItem& item) override;
  void ShopItemCanceled(const PELX::PELXShopItem*) override {}
  void ShopItemFailed(const PELX::PELXShopItem* item) override;

  void BringGifts();
  bool IsOfferItem(const PELX::PELXShopItem& item) const;
  std::vector<ChestTakeResult> Grant(const ShopItem& item);
  void GrantSkins(const ShopItem& item);
  CurrencyTakeAdditionalInfo PackBonusOn(const BaseReward* award) const;

  ShopState& shop;
  std::unique_ptr<RouletteManager> roulette;
  LazyInject<MetaCurrencyManager> money;
  LazyInject<StatusManager> status;
  LazyInject<RewardsManager> rewards;
  LazyInject<IGBonusUpgradeManager> bonuses;
  LazyInject<IOfferSales> offers;
  LazyInject<INavigation> navigation;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
