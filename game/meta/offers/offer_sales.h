#pragma once
#include "framework/backend/shop/shop_item.h"

namespace Tovaru::Game {

// What the offers sell, as the shop sees it. Found in "core".
class IOfferSales {
 public:
  virtual ~IOfferSales() = default;
  virtual std::vector<PELX::PELXShopItem*> ShopItems() const = 0;
  virtual void OfferItemPurchased(PELX::PELXShopItem& item, const std::string& activationId) = 0;
};

}  // namespace Tovaru::Game
