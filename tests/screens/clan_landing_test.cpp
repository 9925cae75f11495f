#include "clans/core/clan_core.h"
#include "tests/screens/sample.h"

using app::TestPlayer;

SCREEN(NoClan, "clans/landing/panel", .players = {TestPlayer::Late}) {
  game.WaitForHome();
  Tovaru::Clans::Core()->Show();
}
