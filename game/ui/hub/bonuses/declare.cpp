/*
 * Registers the component classes of the three bonus screens and their rows with the engine, each
 * under a name spelled like its class.
 */
#include "game/ui/hub/bonuses/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/hub/bonuses/global_bonuses.h"
#include "game/ui/hub/bonuses/gold_bonus_canvas.h"
#include "game/ui/hub/bonuses/player_status_canvas.h"

namespace Tovaru::Game {

void DeclareBonusScreens() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<GBonusCanvas>("GBonusCanvas");
  types.Add<GBonusItem>("GBonusItem");
  types.Add<GoldBonusCanvas>("GoldBonusCanvas");
  types.Add<GoldBonusRow>("GoldBonusRow");
  types.Add<PlayerStatusCanvas>("PlayerStatusCanvas");
}

}  // namespace Tovaru::Game
