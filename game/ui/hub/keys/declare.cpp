/*
 * Enters the alert of the keys' storage and the two screens of the keys' box in the engine's
 * component types, by class name.
 */
#include "game/ui/hub/keys/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/hub/keys/keys_alert.h"
#include "game/ui/hub/keys/keys_box_screens.h"

namespace Tovaru::Game {

void DeclareKeysScreens() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<KeysAlertCanvas>("KeysAlertCanvas");
  types.Add<KeysBoxAlertCanvas>("KeysBoxAlertCanvas");
  types.Add<KeysBoxInfoCanvas>("KeysBoxInfoCanvas");
}

}  // namespace Tovaru::Game
