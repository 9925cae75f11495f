/*
 * Declares the targeting parts through the function of each.
 */
#include "game/battle/combat/targeting/declare.h"

namespace Tovaru::Game {

void DeclareTargeting() {
  DeclareTargetSearch();
  DeclareTargetSelection();
  DeclareTargetFilters();
}

}  // namespace Tovaru::Game
