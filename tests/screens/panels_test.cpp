#include "framework/ui/panels/core_screens.h"
#include "tests/screens/sample.h"

using namespace Tovaru::GameCore::Features::Screens;

SCREEN(ArenaLeagues, "arena/leagues_panel", .players = {app::TestPlayer::Late}) {
  CoreScreens()->OpenPVPArenaLeaguesPanel();
}
