#include "game/battle/combat/targeting/declare.h"

namespace Tovaru::Game {

void DeclareTargeting() {
  DeclareTargets();
  DeclareTargetSelection();
  DeclareTargetFilters();
}

}  // namespace Tovaru::Game
