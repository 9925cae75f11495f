/*
 * Holds a registration function for triggers that registers nothing.
 */
#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterTriggers() {}

}  // namespace Tovaru::Game
