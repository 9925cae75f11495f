/*
 * Defines a registration step for effect tasks that registers nothing.
 */
#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterEffectTasks() {}

}  // namespace Tovaru::Game
