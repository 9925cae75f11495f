/*
 * Registers the hub's pages, hero row and currency counter in the shared component table, each
 * under the string of its class name.
 */
#include "game/hub/declare.h"

#include "engine/scene/templates.h"
#include "game/hub/currency_counter.h"
#include "game/hub/heroes_page.h"
#include "game/hub/home_page.h"

namespace Tovaru::Game {

void DeclareHub() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<HomePage>("HomePage");
  types.Add<HeroesPage>("HeroesPage");
  types.Add<HeroRow>("HeroRow");
  types.Add<CurrencyCounter>("CurrencyCounter");
}

}  // namespace Tovaru::Game
