#pragma once
#include "game/api/player_status.h"
#include "game/core/configs/free_shop_config.h"

// What the shop sells and gives away, and the ranks that players reach by buying: "shop_config".
namespace Tovaru::Game {

enum class ShopItemType : int32_t { Pack = 0, Offer = 1, SkinCastle = 3 };

enum class StoreProductType : int32_t { Consumable = 0, NonConsumable = 1 };

struct ShopItemData {
  int32_t id = -1;  // saves name it
  StoreProductType productType{};
  ShopItemType itemType{};              // only a pack gives its awards when it is bought
  std::string iap, iosIap, androidIap;  // what stores call it
  std::string name;
  bool realPurchaseOn = false;                     // for real money
  double equivalent = 0;                           // dollars
  double defaultPrice = 0;                         // dollars; shown until the store says its own price
  CurrencyType currencyType = CurrencyType::Hard;  // of the two prices below
  int32_t price = 0;
  int32_t pricePack = 0;  // of several at once
  int32_t ratioPack = 0;  // how many that are; 0: they are not sold so
  std::vector<RewardPtr> awards;

  const BaseReward* FirstAward() const { return awards.empty() ? nullptr : awards.front().get(); }
  engine::Json StoreDescription() const;  // the item as the store's own list has it

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("product_type", self.productType);
    field("type", self.itemType);
    field("iap", self.iap);
    field("iap_ios", self.iosIap);
    field("iap_android", self.androidIap);
    field("name", self.name, {.required = true});
    field("real_on", self.realPurchaseOn);
    field("equivalent", self.equivalent, {.required = self.realPurchaseOn, .min = 0});
    field("default_price", self.defaultPrice, {.required = self.realPurchaseOn, .min = 0});
    field("currency_type", self.currencyType);
    field("price", self.price, {.required = !self.realPurchaseOn, .min = 0});
    field("ratio_pack", self.ratioPack, {.min = 0, .max = 100});
    field("price_pack", self.pricePack, {.required = self.ratioPack > 0, .min = 0});
    field("awards", self.awards);
  }
};

enum class StatusRequirementsType : int32_t { HardCurrency = 1, RealBuy = 2 };

struct StatusItemData {
  PlayerStatus::StatusType statusType{};
  StatusRequirementsType requirementsType = StatusRequirementsType::HardCurrency;
  std::optional<double> crystalsSpend;  // in all
  std::optional<double> dollarSpend;    // in one purchase
  int64_t resetTime = 0;                // seconds between two rewards
  float crystalsModifier = 0;           // the part that packs of crystals hold more
  RewardPtr reward;

  static void Fields(auto& self, auto& field) {
    field("status_type", self.statusType, {.required = true});
    field("requirements_type", self.requirementsType);
    using enum StatusRequirementsType;  // later versions know more
    field("crystals_spend", self.crystalsSpend, {.required = self.requirementsType == HardCurrency});
    field("dollar_spend", self.dollarSpend, {.required = self.requirementsType == RealBuy});
    field("crystals_modifier", self.crystalsModifier, {.required = true, .min = 0});
    field("reward", self.reward);
    field("reset_time", self.resetTime, {.required = self.reward != nullptr, .min = 0});
  }
};

struct ShopConfig {
  int32_t rouletteLocation = 0;  // from here on there is a roulette
  std::vector<ShopItemData> shopItems;
  FreeShopConfig freeShopItems;
  std::vector<StatusItemData> statusItems;

  const StatusItemData* GetStatusItem(PlayerStatus::StatusType type) const {
    return FindBy(statusItems, &StatusItemData::statusType, type);
  }

  static void Fields(auto& self, auto& field) {
    field("roulette_open_location", self.rouletteLocation);
    field("shopItems", self.shopItems);
    field("free_shop_items", self.freeShopItems);
    field("status_items", self.statusItems);
  }
};

}  // namespace Tovaru::Game
