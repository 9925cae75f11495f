#include "game/battle/combat/castle/declare.h"

namespace Tovaru::Game {

void DeclareCastle() {
  DeclareCastleBuffs();
  DeclareCastleGuards();
  DeclareCastleMoves();
}

}  // namespace Tovaru::Game
