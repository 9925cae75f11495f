/*
 * Registers the plain and the advanced status badge with the engine, each under its class name as
 * a string.
 */
#include "game/ui/kit/status/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/kit/status/status_badge.h"

namespace Tovaru::Game {

void DeclareStatusBadges() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<PlayerStatusContainer>("PlayerStatusContainer");
  types.Add<AdvancedPlayerStatusContainer>("AdvancedPlayerStatusContainer");
}

}  // namespace Tovaru::Game
