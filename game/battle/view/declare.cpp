#include "game/battle/view/declare.h"

#include "game/battle/view/animation/declare.h"
#include "game/battle/view/clicks/declare.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/effects/hit_impact.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/battle/view/projectiles/unseen_projectiles.h"
#include "game/battle/view/units/declare.h"

namespace Tovaru::Game {

void DeclareViewBlueprints() {
  Animation::DeclareAnimationActions();
  DeclareClickActions();
}

void DeclareBattleViews() {
  DeclareViewBlueprints();
  Animation::DeclareAnimationMachine();
  Animation::DeclareStateSystems();
  Animation::DeclareAnimationEvents();
  DeclareUnitViews();
  DeclareHitImpact();
  DeclareUnseenProjectiles();
  DeclareClickSystems();

  auto& types = The<engine::ComponentTypes>();
  types.Add<BattlePreloadController>("BattlePreloadController");
  types.Add<BattleVfxController>("BattleVfxController");
}

}  // namespace Tovaru::Game
