/*
 * Declares the effects module by calling its five parts in turn.
 */
#include "game/battle/combat/effects/declare.h"

namespace Tovaru::Game {

void DeclareCombatEffects() {
  DeclareEffectRecords();
  DeclareEffectSystems();
  DeclareTimeScale();
  DeclareIceBlock();
  DeclareEffectTasks();
}

}  // namespace Tovaru::Game
