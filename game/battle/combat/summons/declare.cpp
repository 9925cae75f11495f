/*
 * Declares both groups of summon tasks through a single call.
 */
#include "game/battle/combat/summons/declare.h"

namespace Tovaru::Game {

void DeclareSummons() {
  DeclareRadiusSummons();
  DeclareSummonTasks();
}

}  // namespace Tovaru::Game
