/*
 * Registers the two components of the shop pages with the engine's registry of component types,
 * under string names.
 */
#include "game/ui/shop/page/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/shop/page/extra_money_alert.h"
#include "game/ui/shop/page/shop_canvas.h"

namespace Tovaru::Game {

void DeclareShopPages() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<ShopCanvas>("ShopCanvas");
  types.Add<ExtraMoneyAlert>("ExtraMoneyAlert");
}

}  // namespace Tovaru::Game
