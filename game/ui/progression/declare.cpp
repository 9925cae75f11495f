#include "game/ui/progression/declare.h"

#include "game/ui/progression/cards/declare.h"
#include "game/ui/progression/castle/declare.h"
#include "game/ui/progression/heroes/declare.h"

namespace Tovaru::Game {

void DeclareProgression() {
  DeclareCastlePage();
  DeclareCardsPage();
  DeclareHeroesPage();
}

}  // namespace Tovaru::Game
