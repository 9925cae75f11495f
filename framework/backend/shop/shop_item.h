#pragma once
#include "engine/core/event.h"
#include "engine/data/fields.h"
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

// A product as the files list it.
struct ProductRecord {
  int32_t id = 0;
  std::string name;
  ProductType type = ProductType::Consumable;
  std::string iap, androidIap, iosIap;  // what stores call it
  double equivalent = 0;                // dollars
  std::string defaultPrice;             // shown until the store says its own
  std::optional<std::string> offerId;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("name", self.name);
    field("product_type", self.type);
    field("iap", self.iap);
    field("iap_android", self.androidIap);
    field("iap_ios", self.iosIap);
    field("equivalent", self.equivalent, {.required = true, .min = 0});
    field("default_price", self.defaultPrice, {.required = true});
    field("offer_id", self.offerId);
  }
};

class PurchasePELXItem {
 public:
  PurchasePELXItem() = default;
  PurchasePELXItem(ProductRecord product, ItemPayload payload)
      : Payload(std::move(payload)), OfferId(product.offerId), product(std::move(product)) {}
  virtual ~PurchasePELXItem() = default;

  ProductType Type() const { return product.type; }
  const std::string& IapName() const { return product.iap; }
  const std::string& AndroidIapName() const { return Either(product.androidIap); }
  const std::string& IosIapName() const { return Either(product.iosIap); }
  const std::string& PlatformInAppName() const { return AndroidIapName(); }  // what our store calls it
  double DollarEquivalent() const { return product.equivalent; }
  const std::string& DefaultPrice() const { return product.defaultPrice; }

  // The store's words; until it has spoken, the default price and nothing else.
  const std::string& LocalizedPrice() const { return fromStore ? fromStore->Price : product.defaultPrice; }
  std::string LocalizedTitle() const { return fromStore ? fromStore->Title : ""; }
  std::string LocalizedCurrency() const { return fromStore ? fromStore->Currency : ""; }
  const engine::Event<>& OnUpdated() const { return *updated; }
  void Update(ProductMetadata metadata);

  ItemPayload Payload;
  std::optional<std::string> OfferId;

 protected:
  ProductRecord product;

 private:
  const std::string& Either(const std::string& ofPlatform) const {
    return ofPlatform.empty() ? product.iap : ofPlatform;
  }
  std::optional<ProductMetadata> fromStore;
  std::shared_ptr<engine::EventSource<>> updated = std::make_shared<engine::EventSource<>>();
};

// One product of the catalogue. The shop, the offers and the battle passes each derive their own.
struct PELXShopItem : PurchasePELXItem {
  PELXShopItem() = default;
  PELXShopItem(ProductRecord product, std::string playerId)
      : PurchasePELXItem(std::move(product), {std::move(playerId)}) {}
  PELXShopItem(const engine::Json& description, std::string playerId)
      : PELXShopItem(engine::Read<ProductRecord>(description), std::move(playerId)) {}
  PELXShopItem(double dollarEquivalent, std::string iapName, ProductType type)
      : PELXShopItem(ProductRecord{.type = type, .iap = std::move(iapName), .equivalent = dollarEquivalent},
                     "1") {}

  int32_t Id() const { return product.id; }  // items of different kinds may share one
  const std::string& Name() const { return product.name; }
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
