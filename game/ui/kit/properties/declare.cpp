/*
 * Registers the component types for property rows, their skin icon, the tab buttons and the tabs'
 * container, each under its class name as a string.
 */
#include "game/ui/kit/properties/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/kit/properties/property_tabs.h"

namespace Tovaru::Game {

void DeclarePropertyTabs() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<CastleSkinPropertyIconItem>("CastleSkinPropertyIconItem");
  types.Add<UpgradePropertyItem>("UpgradePropertyItem");
  types.Add<SelectTabButton>("SelectTabButton");
  types.Add<PropertyTabsContainer>("PropertyTabsContainer");
}

}  // namespace Tovaru::Game
