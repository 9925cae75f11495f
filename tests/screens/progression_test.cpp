#include "tests/screens/sample.h"

SCREEN(Heroes, "progression/heroes/page") { game.driver->Tap("HeroesTab"); }
