/*
 * Registers the component types of the skin views, each under a text name. A new component of this
 * folder needs its own line here to be known by name.
 */
#include "game/ui/hub/skins/declare.h"

#include "game/ui/hub/skins/skin_alert.h"
#include "game/ui/hub/skins/skin_list.h"

namespace Tovaru::Game {

void DeclareSkinViews() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<CastleSkinsContainer>("CastleSkinsContainer");
  types.Add<CastleSkinViewItem>("CastleSkinViewItem");
  types.Add<SkinUpgradeItem>("SkinUpgradeItem");
  types.Add<SkinUpgradeContainer>("SkinUpgradeContainer");
  types.Add<SkinConditionItem>("SkinConditionItem");
  types.Add<SkinAlertCanvas>("SkinAlertCanvas");
}

}  // namespace Tovaru::Game
