/*
 * Declares all movement parts by calling the function of each in turn.
 */
#include "game/battle/combat/movement/declare.h"

namespace Tovaru::Game {

void DeclareMovement() {
  DeclareMoveToTarget();
  DeclareWalking();
  DeclarePush();
}

}  // namespace Tovaru::Game
