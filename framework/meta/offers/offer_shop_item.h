#pragma once
#include "engine/data/fields.h"
#include "framework/backend/shop/shop_item.h"

namespace Tovaru::GameCore::Features::Offers {

struct OfferProduct : PELX::ProductRecord {
  std::optional<float> discount;  // the share that is taken off the price, 0 to 1
  std::string replacedOfferName;

  static void Fields(auto& self, auto& field) {
    ProductRecord::Fields(self, field);
    field("discount", self.discount);
    field("replaced_offer_name", self.replacedOfferName);
  }
};

// A product of the store that an offer sells.
struct OfferShopItem : PELX::PELXShopItem {
  explicit OfferShopItem(const OfferProduct& product, std::string playerId = {})
      : PELXShopItem(product, std::move(playerId)),
        Discount(product.discount),
        ReplacedOfferName(product.replacedOfferName) {}
  explicit OfferShopItem(const engine::Json& description)
      : OfferShopItem(engine::Read<OfferProduct>(description)) {}

  std::optional<float> Discount;
  std::string ReplacedOfferName;
};

}  // namespace Tovaru::GameCore::Features::Offers
