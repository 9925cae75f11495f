/*
 * Declares nothing; the empty body lets the call in RegisterCombat link.
 */
#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterPush() {}

}  // namespace Tovaru::Game
