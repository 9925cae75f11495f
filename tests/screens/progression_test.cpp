/*
 * Opens the heroes page for a late player through its tab.
 */
#include "tests/screens/sample.h"

SCREEN(Heroes, "progression/heroes/page", .players = {app::TestPlayer::Late}) {
  game.driver->Tap("HeroesTab");
}
