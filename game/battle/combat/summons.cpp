/*
 * Offers a registration function that registers nothing, so calling it changes nothing.
 */
#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterSummons() {}

}  // namespace Tovaru::Game
