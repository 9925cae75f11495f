#include "game/battle/ui/declare.h"

#include "engine/scene/templates.h"
#include "game/battle/ui/pages/battle_page.h"
#include "game/battle/ui/pages/end_battle_page.h"

namespace Tovaru::Game {

void DeclareBattleScreens() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<BattlePage>("BattlePage");
  types.Add<EndBattlePage>("EndBattlePage");
}

}  // namespace Tovaru::Game
