#pragma once
#include "engine/core/event.h"
#include "foundation/adapters/commerce.h"

// What is sold for real money.
namespace Tovaru::PELX {

enum class ProductType : int32_t { Consumable, NonConsumable };

// What goes to the store with an item.
struct ItemPayload {
  std::string PlayerId;
  std::string Currency = GameCore::Adapters::CommercePrice::DollarUnit;
};

// What the store knows of a product, in the player's language and money.
struct ProductMetadata {
  std::string Title, Price, Currency;
};

class PurchasePELXItem {
 public:
  PurchasePELXItem() = default;
  PurchasePELXItem(const engine::Json& description, ItemPayload payload);
  PurchasePELXItem(std::string iapName, double dollarEquivalent, ProductType type, ItemPayload payload);
  virtual ~PurchasePELXItem() = default;

  ProductType Type() const { return type; }
  const std::string& IapName() const { return iapName; }
  const std::string& AndroidIapName() const { return androidIapName.empty() ? iapName : androidIapName; }
  const std::string& IosIapName() const { return iosIapName.empty() ? iapName : iosIapName; }
  const std::string& PlatformInAppName() const { return AndroidIapName(); }  // what our store calls it
  double DollarEquivalent() const { return dollarEquivalent; }
  const std::string& DefaultPrice() const { return defaultPrice; }

  // The store's words; until it has spoken, the default price and nothing else.
  const std::string& LocalizedPrice() const { return fromStore ? fromStore->Price : defaultPrice; }
  std::string LocalizedTitle() const { return fromStore ? fromStore->Title : ""; }
  std::string LocalizedCurrency() const { return fromStore ? fromStore->Currency : ""; }
  const engine::Event<>& OnUpdated() const { return *updated; }
  void Update(ProductMetadata metadata);

  ItemPayload Payload;
  std::optional<std::string> OfferId;

 private:
  ProductType type = ProductType::Consumable;
  std::string iapName, androidIapName, iosIapName, defaultPrice;
  double dollarEquivalent = 0;
  std::optional<ProductMetadata> fromStore;
  std::shared_ptr<engine::EventSource<>> updated = std::make_shared<engine::EventSource<>>();
};

// One product of the catalogue. The shop, the offers and the battle passes each derive their own.
struct PELXShopItem : PurchasePELXItem {
  PELXShopItem() = default;
  PELXShopItem(const engine::Json& description, std::string playerId);
  PELXShopItem(double dollarEquivalent, std::string iapName, ProductType type);

  int32_t Id() const { return id; }  // items of different kinds may share one
  const std::string& Name() const { return name; }

 private:
  int32_t id = 0;
  std::string name;
};

// What the buyer attaches to a purchase, for the reports.
struct PELXPurchaseAdditionalData {
  std::string Source;  // where the purchase began
  std::optional<GameCore::Adapters::CommerceOrder> Order;
  GameCore::Adapters::PurchasePayload AdditionalInformation;

  void AddCustomInfo(const std::string& key, std::string value) {
    AdditionalInformation[key] = std::move(value);
  }
};

GameCore::Adapters::CommerceProduct ToCommerceProduct(const PELXShopItem& item);
GameCore::Adapters::CommerceOrder ToCommerceOrder(const PELXShopItem& item);

// The crossed-out price of a sale, written as the device's country writes prices: twice "$4.99" is "$10.00".
std::string ReplaceLocalizedPriceWithMultiplier(const PurchasePELXItem* item, double multiplier);
std::string RemoveExtraDelimiters(std::string text);  // of all points and commas only the last stays

}  // namespace Tovaru::PELX
