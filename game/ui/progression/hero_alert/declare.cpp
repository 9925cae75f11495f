/*
 * Enters the component classes of the single-hero screen into the engine's ComponentTypes, each
 * under a text equal to its class name, so a renamed class and its text have to be changed
 * separately.
 */
#include "game/ui/progression/hero_alert/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/progression/hero_alert/hero_stat_alert.h"

namespace Tovaru::Game {

void DeclareHeroAlert() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<HeroStatAlert>("HeroStatAlert");
  types.Add<HeroTitleContainer>("HeroTitleContainer");
  types.Add<HeroFactsContainer>("HeroFactsContainer");
  types.Add<HeroFactItem>("HeroFactItem");
  types.Add<HeroProgressContainer>("HeroProgressContainer");
  types.Add<SelectHeroButton>("SelectHeroButton");
  types.Add<UpgradeHeroButton>("UpgradeHeroButton");
}

}  // namespace Tovaru::Game
