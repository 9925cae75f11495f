/*
 * Adds the pop-up of hard mode, the fragment of hell mode with its leader row, and the two hell
 * mode alerts to the engine's component types, each under its class name.
 */
#include "game/ui/hub/modes/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/hub/modes/hard_mode_info.h"
#include "game/ui/hub/modes/hell_alerts.h"
#include "game/ui/hub/modes/hell_mode_fragment.h"

namespace Tovaru::Game {

void DeclareModes() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<HardModeInfoCanvas>("HardModeInfoCanvas");
  types.Add<HellModeFragment>("HellModeFragment");
  types.Add<HellModePlayerController>("HellModePlayerController");
  types.Add<HellModeBuyEnergyAlertCanvas>("HellModeBuyEnergyAlertCanvas");
  types.Add<HellModeInfoAlertCanvas>("HellModeInfoAlertCanvas");
}

}  // namespace Tovaru::Game
