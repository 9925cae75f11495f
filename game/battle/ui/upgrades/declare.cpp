/*
 * Registers the components of the battle upgrades by name. Data that uses these names depends on
 * them, whatever the classes are called.
 */
#include "game/battle/ui/upgrades/declare.h"

#include "engine/scene/templates.h"
#include "game/battle/ui/upgrades/battle_tabs.h"

namespace Tovaru::Game {

void DeclareBattleUpgrades() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<BattlePropertyTabItem>("BattlePropertyTabItem");
  types.Add<BattleHeroesSlotsTabItem>("BattleHeroesSlotsTabItem");
  types.Add<UpgradePropertyHeroSlotItem>("UpgradePropertyHeroSlotItem");
}

}  // namespace Tovaru::Game
