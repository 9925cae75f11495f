/*
 * Gathers the declarations of the progression screens, so that one call runs those of the castle,
 * cards, heroes, hero alert and quests.
 */
#include "game/ui/progression/declare.h"

#include "game/ui/progression/cards/declare.h"
#include "game/ui/progression/castle/declare.h"
#include "game/ui/progression/hero_alert/declare.h"
#include "game/ui/progression/heroes/declare.h"
#include "game/ui/progression/quests/declare.h"

namespace Tovaru::Game {

void DeclareProgression() {
  DeclareCastlePage();
  DeclareCardsPage();
  DeclareHeroesPage();
  DeclareHeroAlert();
  DeclareQuestsScreen();
}

}  // namespace Tovaru::Game
