#include "game/ui/progression/declare.h"

#include "game/ui/progression/heroes/declare.h"

namespace Tovaru::Game {

void DeclareProgression() { DeclareHeroesPage(); }

}  // namespace Tovaru::Game
