#include "game/battle/flow/declare.h"

#include "engine/scene/templates.h"
#include "game/battle/flow/locations/location_controller.h"
#include "game/core/configs/locations_view_config.h"

namespace Tovaru::Game {

void DeclareBattleFlow() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<LocationController>("LocationController");
  types.Add<TiledGround>("TiledGround");
  engine::The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<LocationsViewConfig>(
      "LocationsViewConfig");
}

}  // namespace Tovaru::Game
