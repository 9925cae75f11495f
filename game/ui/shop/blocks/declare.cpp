/*
 * Registers the components of the shop's blocks with the engine, each under a text name, in one
 * call.
 */
#include "game/ui/shop/blocks/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/shop/blocks/entry_cards.h"
#include "game/ui/shop/blocks/free_rewards.h"
#include "game/ui/shop/blocks/keys_box_item.h"
#include "game/ui/shop/blocks/speed_items.h"

namespace Tovaru::Game {

void DeclareShopBlocks() {
  auto& types = engine::The<engine::ComponentTypes>();
  // The names are plain text and not derived from the types, so renaming a class leaves the name
  // it is registered under unchanged.
  types.Add<DailyRewardsContainer>("DailyRewardsContainer");
  types.Add<FreeContainer>("FreeContainer");
  types.Add<FreeShopCardItem>("FreeShopCardItem");
  types.Add<FreeAdsShopCardItem>("FreeAdsShopCardItem");
  types.Add<KeysBoxItem>("KeysBoxItem");
  types.Add<SpeedItemContainer>("SpeedItemContainer");
  types.Add<SpeedItemController>("SpeedItemController");
  types.Add<RouletteContainer>("RouletteContainer");
  types.Add<ReferralInviteCardItem>("ReferralInviteCardItem");
}

}  // namespace Tovaru::Game
