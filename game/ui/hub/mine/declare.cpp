/*
 * Registers the mine's three components with the engine's component types, each under its class
 * name as text.
 */
#include "game/ui/hub/mine/declare.h"

#include "game/ui/hub/mine/mining_canvas.h"

namespace Tovaru::Game {

void DeclareMine() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<GoldProgressContainer>("GoldProgressContainer");
  types.Add<MiningBuildContainer>("MiningBuildContainer");
  types.Add<MiningCanvas>("MiningCanvas");
}

}  // namespace Tovaru::Game
