/*
 * Defines a registration step that registers nothing; calling it changes nothing.
 */
#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterProjectileFlow() {}

}  // namespace Tovaru::Game
