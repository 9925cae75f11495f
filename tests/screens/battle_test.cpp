#include "tests/screens/sample.h"

SCREEN(Battle, "battle/pages/battle") {
  game.StartBattle(0);
  game.driver->Wait(5);
}

SCREEN(EndOfBattle, "battle/pages/end") {
  game.StartBattle(0);
  game.driver->Tap("GiveUp");
  game.driver->WaitFor("EndBattle");
}
