/*
 * Declares combat by calling one function for each of its parts, from units down to the castle, so
 * that a single call from outside covers them; a new part joins by adding its own Declare call to
 * this list.
 */
#include "game/battle/combat/declare.h"

#include "game/battle/combat/castle/declare.h"
#include "game/battle/combat/damage/declare.h"
#include "game/battle/combat/effects/declare.h"
#include "game/battle/combat/movement/declare.h"
#include "game/battle/combat/projectiles/declare.h"
#include "game/battle/combat/skills/declare.h"
#include "game/battle/combat/stats/declare.h"
#include "game/battle/combat/summons/declare.h"
#include "game/battle/combat/targeting/declare.h"
#include "game/battle/combat/units/declare.h"

namespace Tovaru::Game {

void DeclareCombat() {
  DeclareUnits();
  DeclareStats();
  DeclareDamage();
  DeclareSkills();
  DeclareTargeting();
  DeclareCombatEffects();
  DeclareMovement();
  DeclareProjectiles();
  DeclareSummons();
  DeclareCastle();
}

}  // namespace Tovaru::Game
