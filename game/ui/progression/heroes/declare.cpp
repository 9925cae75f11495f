/*
 * Enters the component classes of the heroes page, from its canvases down to the hero cards, the
 * slots and their small parts, into the engine's ComponentTypes, each under a text equal to its
 * class name.
 */
#include "game/ui/progression/heroes/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/progression/heroes/heroes_canvas.h"

namespace Tovaru::Game {

void DeclareHeroesPage() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<HeroesCanvas>("HeroesCanvas");
  types.Add<HeroesInfoAlertCanvas>("HeroesInfoAlertCanvas");
  types.Add<HeroesContainer>("HeroesContainer");
  types.Add<HeroItem>("HeroItem");
  types.Add<HeroFrame>("HeroFrame");
  types.Add<TimerHeroItem>("TimerHeroItem");
  types.Add<LevelContainer>("LevelContainer");
  types.Add<SlotContainer>("SlotContainer");
  types.Add<SlotItem>("SlotItem");
  types.Add<SlotStat>("SlotStat");
}

}  // namespace Tovaru::Game
