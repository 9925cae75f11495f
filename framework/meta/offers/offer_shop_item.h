#pragma once
#include "engine/data/fields.h"
#include "framework/backend/shop/shop_item.h"

namespace Tovaru::GameCore::Features::Offers {

// A product of the store that an offer sells.
struct OfferShopItem : PELX::PELXShopItem {
  explicit OfferShopItem(const engine::Json& description, std::string playerId = {})
      : PELXShopItem(description, std::move(playerId)),
        Discount(engine::Read<std::optional<float>>(description["discount"])),
        ReplacedOfferName(description["replaced_offer_name"].AsText()) {}

  std::optional<float> Discount;  // the share that is taken off the price, 0 to 1
  std::string ReplacedOfferName;
};

}  // namespace Tovaru::GameCore::Features::Offers
