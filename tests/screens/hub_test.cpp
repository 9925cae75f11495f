#include "tests/screens/sample.h"

SCREEN(Home, "hub/home/page") { game.WaitForHome(); }
