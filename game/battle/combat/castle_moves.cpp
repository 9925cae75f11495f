#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterCastleMoves() {}

}  // namespace Tovaru::Game
