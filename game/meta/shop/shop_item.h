#pragma once
#include "framework/backend/shop/shop_item.h"
#include "game/core/configs/shop_config.h"

namespace Tovaru::Game {

// An item of the game's own shop, sold for real money or for currency.
class ShopItem final : public PELX::PELXShopItem {
 public:
  ShopItem(const ShopItemData& data, std::string playerId)
      : PELXShopItem(data.StoreDescription(), std::move(playerId)), data(&data) {}

  const ShopItemData& Data() const { return *data; }
  bool Purchased() const { return purchased; }  // at least once
  void SetPurchasedState(bool value) { purchased = value; }

 private:
  const ShopItemData* data;
  bool purchased = false;
};

}  // namespace Tovaru::Game
