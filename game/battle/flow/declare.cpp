/*
 * Registers the battle flow's components and its locations view config under string names, then
 * calls the declare function of each of its parts. DeclareFlowBlueprints comes last in that, and
 * can also be called alone where just the wave, reward and upgrade actions are wanted.
 */
#include "game/battle/flow/declare.h"

#include "engine/scene/templates.h"
#include "game/battle/flow/cameras/cameras_controller.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/battle/flow/locations/locations_controller.h"

namespace Tovaru::Game {

void DeclareBattleFlow() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<BattleController>("BattleController");
  types.Add<CamerasController>("CamerasController");
  types.Add<LocationsController>("LocationsController");
  types.Add<LocationController>("LocationController");
  types.Add<TiledGround>("TiledGround");
  The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<LocationsViewConfig>("LocationsViewConfig");

  DeclareBattleLifecycle();
  DeclarePlayerArmy();
  DeclareEnemyWaves();
  DeclareBattleRewards();
  DeclareLuck();
  DeclareUnitUpgrades();
  DeclareUpgradeEffects();
  DeclareFlowBlueprints();
}

// An action group added here is also registered by DeclareBattleFlow, so it must not be listed
// there again.
void DeclareFlowBlueprints() {
  DeclareWaveActions();
  DeclareRewardActions();
  DeclareUpgradeActions();
}

}  // namespace Tovaru::Game
