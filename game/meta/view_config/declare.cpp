/*
 * Registers the view configs of the screens in the shared table of config types, each under a name
 * equal to that of its type.
 */
#include "game/meta/view_config/declare.h"

#include "game/meta/view_config/battle_pass_view_config.h"
#include "game/meta/view_config/game_alerts_params.h"
#include "game/meta/view_config/ui_config.h"

namespace Tovaru::Game {

void DeclareViewConfig() {
  auto& configs = The<engine::TypeTable<Providers::Configs::BaseConfig>>();
  configs.Add<UiConfig>("UiConfig");
  configs.Add<BattlePassViewConfig>("BattlePassViewConfig");
  configs.Add<GameAlertsParams>("GameAlertsParams");
}

}  // namespace Tovaru::Game
