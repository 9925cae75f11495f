/*
 * Declares the four damage parts through one call.
 */
#include "game/battle/combat/damage/declare.h"

namespace Tovaru::Game {

void DeclareDamage() {
  DeclareDamageChain();
  DeclareDeath();
  DeclareHealthChange();
  DeclareDamageRecords();
}

}  // namespace Tovaru::Game
