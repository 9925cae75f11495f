/*
 * Enters the example page and its list row in the engine's component types, each under its class
 * name.
 */
#include "game/ui/hub/example/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/hub/example/locations_page.h"

namespace Tovaru::Game {

void DeclareExample() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<LocationsPage>("LocationsPage");
  types.Add<LocationRow>("LocationRow");
}

}  // namespace Tovaru::Game
