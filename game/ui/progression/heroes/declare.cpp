#include "game/ui/progression/heroes/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/progression/heroes/heroes_page.h"

namespace Tovaru::Game {

void DeclareHeroesPage() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<HeroesPage>("HeroesPage");
  types.Add<HeroRow>("HeroRow");
}

}  // namespace Tovaru::Game
