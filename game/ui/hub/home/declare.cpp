/*
 * Registers the home page and the widgets that go with it in the engine's component types. Each
 * type is entered under a string equal to its class name.
 */
#include "game/ui/hub/home/declare.h"

#include "game/ui/hub/home/home_page.h"
#include "game/ui/hub/widgets/clouds.h"
#include "game/ui/hub/widgets/keys_storage.h"
#include "game/ui/hub/widgets/pass_widgets.h"

namespace Tovaru::Game {

void DeclareHome() {
  auto& types = engine::The<engine::ComponentTypes>();
  // The compiler does not check that string and type agree here or below. Renaming a class leaves
  // its string as it was, so whatever refers to the type by that string has to be kept in step by
  // hand.
  types.Add<BattlePageCanvas>("BattlePageCanvas");

  types.Add<LocationContainer>("LocationContainer");
  types.Add<LocationSwipeContainer>("LocationSwipeContainer");
  types.Add<LocationChestContainer>("LocationChestContainer");
  types.Add<ChestNotificationContainer>("ChestNotificationContainer");
  types.Add<BattleButtonView>("BattleButtonView");

  types.Add<BattlePassButtons>("BattlePassButtons");
  types.Add<BattlePassButtonController>("BattlePassButtonController");
  types.Add<GoldBonusController>("GoldBonusController");
  types.Add<KeysBoxContainer>("KeysBoxContainer");
  types.Add<KeysStorageContainer>("KeysStorageContainer");
  types.Add<CalendarEventsButton>("CalendarEventsButton");
  types.Add<HellModeButtonView>("HellModeButtonView");
  types.Add<LabButton>("LabButton");
  types.Add<SpeedTimeSign>("SpeedTimeSign");
  types.Add<HomeRouteButton>("HomeRouteButton");
  types.Add<CloudsContainer>("CloudsContainer");
  types.Add<CloudItem>("CloudItem");
}

}  // namespace Tovaru::Game
