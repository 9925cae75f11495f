/*
 * Opens the debug screen over the running game and settles its log console before the picture.
 */
#include "framework/ui/panels/core_screens.h"
#include "tests/screens/sample.h"

SCREEN(DebugMode, "debug/screen", .players = {app::TestPlayer::PastTutorial}) {
  using namespace Tovaru::GameCore::Features::Screens;
  CoreScreens()->OpenFragment(CoreFragmentKind::DebugMode);
  game.driver->WaitFor("ConsoleSwitch");
  game.driver->Wait(1);
  // Tapped only if the lines are there, as the switch would otherwise turn them on.
  if (game.driver->Find("LogConsole/Lines")) game.driver->Tap("ConsoleSwitch");
}
