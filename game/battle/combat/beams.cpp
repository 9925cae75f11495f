/*
 * Defines RegisterBeams with an empty body, so calling it registers nothing.
 */
#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterBeams() {}

}  // namespace Tovaru::Game
