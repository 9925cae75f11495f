/*
 * Gathers the declarations of stats behind a single call.
 */
#include "game/battle/combat/stats/declare.h"

namespace Tovaru::Game {

void DeclareStats() { DeclareStatComponents(); }

}  // namespace Tovaru::Game
