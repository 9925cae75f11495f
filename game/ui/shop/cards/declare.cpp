/*
 * Registers the component classes of the shop cards under their names. The strings are the keys of
 * the registry, separate from the class names, so renaming a class does not change its key, and a
 * new card component needs a line here.
 */
#include "game/ui/shop/cards/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/shop/cards/card_blocks.h"
#include "game/ui/shop/cards/price_info_button.h"

namespace Tovaru::Game {

void DeclareShopCards() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<ShopCardItem>("ShopCardItem");
  types.Add<GoldShopCardItem>("GoldShopCardItem");
  types.Add<ChestShopCardItem>("ChestShopCardItem");
  types.Add<ChestProfitContainer>("ChestProfitContainer");
  types.Add<CurrencyIconByCountContainer>("CurrencyIconByCountContainer");
  types.Add<PlayerStatusBonusController>("PlayerStatusBonusController");
  types.Add<ShopCardsContainer>("ShopCardsContainer");
  types.Add<GoldShopCardsContainer>("GoldShopCardsContainer");
  types.Add<PriceInfoButton>("PriceInfoButton");
}

}  // namespace Tovaru::Game
