/*
 * Gathers the registrations of the battle's view in two steps. DeclareBattleViews runs them all
 * and begins with DeclareViewBlueprints, so a program calls one or the other: calling both would
 * register the blueprint names twice.
 */
#include "game/battle/view/declare.h"

#include "game/battle/view/animation/declare.h"
#include "game/battle/view/clicks/declare.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/effects/declare.h"
#include "game/battle/view/effects/hit_impact.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/battle/view/projectiles/projectile_view.h"
#include "game/battle/view/units/declare.h"
#include "game/battle/view/upgrades/declare.h"

namespace Tovaru::Game {

void DeclareViewBlueprints() {
  Animation::DeclareAnimationActions();
  DeclareClickActions();
  DeclareFxActions();
  DeclareFxRecords();
  DeclareProjectileLooks();
}

void DeclareBattleViews() {
  DeclareViewBlueprints();
  Animation::DeclareAnimationMachine();
  Animation::DeclareStateSystems();
  Animation::DeclareAnimationEvents();
  DeclareUnitViews();
  DeclareHitImpact();
  DeclareProjectileViews();
  DeclareFXConfig();
  DeclareFxSystems();
  DeclareFxControllers();
  DeclareFxContainers();
  DeclareFxAdjusters();
  DeclareRangeView();
  DeclarePropertyScalers();
  DeclareClickSystems();

  auto& types = The<engine::ComponentTypes>();
  // These strings are how the two classes are known by name, so they have to match what the
  // content writes as a component's type.
  types.Add<BattlePreloadController>("BattlePreloadController");
  types.Add<BattleVfxController>("BattleVfxController");
}

}  // namespace Tovaru::Game
