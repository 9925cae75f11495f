/*
 * Adds the castle page, its tab, the panel for the next group and the property alerts to
 * ComponentTypes, each under its class name.
 */
#include "game/ui/progression/castle/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/progression/castle/castle_page.h"
#include "game/ui/progression/castle/meta_tab.h"
#include "game/ui/progression/castle/property_alerts.h"

namespace Tovaru::Game {

void DeclareCastlePage() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<CastleCanvas>("CastleCanvas");
  types.Add<MetaPropertyTabItem>("MetaPropertyTabItem");
  // This type arrives through meta_tab.h, whose tab item holds one.
  types.Add<UpgradeCategoryContainer>("UpgradeCategoryContainer");
  types.Add<PropertyAlertItem>("PropertyAlertItem");
  types.Add<UnitPropertyAlert>("UnitPropertyAlert");
  types.Add<CategoryPropertyAlert>("CategoryPropertyAlert");
}

}  // namespace Tovaru::Game
