/*
 * Runs the declarations of the unit types, part by part.
 */
#include "game/battle/combat/units/declare.h"

namespace Tovaru::Game {

void DeclareUnits() {
  DeclareIdentity();
  DeclareBlueprintsConfig();
  DeclareEntityBlueprints();
  DeclareUnitReward();
  DeclareLooks();
}

}  // namespace Tovaru::Game
