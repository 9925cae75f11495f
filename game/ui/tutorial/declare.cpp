/*
 * Registers the tutorial controller and its five concrete overlays with the engine's component
 * types, each under its class name, so it has to run before one is looked up by that name.
 */
#include "game/ui/tutorial/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/tutorial/pointer_canvas.h"
#include "game/ui/tutorial/tutorial_controller.h"

namespace Tovaru::Game {

void DeclareTutorial() {
  auto& types = The<engine::ComponentTypes>();
  // TutorialCanvas is left out, being abstract.
  types.Add<TutorialController>("TutorialController");
  types.Add<TutorialAlertCanvas>("TutorialAlertCanvas");
  types.Add<TutorialChooseAlertCanvas>("TutorialChooseAlertCanvas");
  types.Add<TutorialPointerCanvas>("TutorialPointerCanvas");
  types.Add<TutorialTapCurrencyCanvas>("TutorialTapCurrencyCanvas");
  types.Add<TutorialTapDogMopsCanvas>("TutorialTapDogMopsCanvas");
}

}  // namespace Tovaru::Game
