#include "tests/screens/sample.h"

// The first overlays, in all sizes. tests/tutorial_test.cpp looks at every step, upright.
namespace app {
namespace {

void TapOnUntil(PlayedGame& game, int taps) {
  for (game.driver->WaitFor("Target"); taps > 0; --taps) {
    game.driver->Tap("Target");
    game.driver->Step(2);
    game.driver->WaitFor("Target");
  }
}

SCREEN(Welcome, "tutorial/steps/welcome", .players = {TestPlayer::New}) { TapOnUntil(game, 0); }
SCREEN(Loot, "tutorial/steps/loot", .players = {TestPlayer::New}) { TapOnUntil(game, 1); }
SCREEN(FirstUpgrade, "tutorial/steps/battle_upgrade", .players = {TestPlayer::New}) { TapOnUntil(game, 2); }

}  // namespace
}  // namespace app
