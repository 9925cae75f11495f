/*
 * Runs the projectile registrations in sequence, so that one call sets up everything.
 */
#include "game/battle/combat/projectiles/declare.h"

namespace Tovaru::Game {

void DeclareProjectiles() {
  DeclareProjectileRecords();
  DeclareProjectileFlow();
  DeclareProjectileCreation();
  DeclareCirclingProjectiles();
  DeclareBeams();
}

}  // namespace Tovaru::Game
