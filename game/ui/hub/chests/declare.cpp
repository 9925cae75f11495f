#include "game/ui/hub/chests/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/hub/chests/chest_info_canvas.h"
#include "game/ui/hub/chests/chest_rewards_canvas.h"

namespace Tovaru::Game {

void DeclareChestScreens() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<ChestInfoCanvas>("ChestInfoCanvas");
  types.Add<ChestContentsView>("ChestContentsView");
  types.Add<ChestRewardsCanvas>("ChestRewardsCanvas");
  types.Add<ChestRewardsContainer>("ChestRewardsContainer");
  types.Add<ChestEffectsContainer>("ChestEffectsContainer");
}

}  // namespace Tovaru::Game
