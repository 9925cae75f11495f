/*
 * A registration step with an empty body, so calling it changes nothing.
 */
#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterLastingSkills() {}

}  // namespace Tovaru::Game
