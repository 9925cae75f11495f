#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterCastleGuards() {}

}  // namespace Tovaru::Game
