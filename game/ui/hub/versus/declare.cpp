/*
 * Registers the components of the clans' war, the views of its prizes and the notices of its
 * state, with the engine's component types, each under its own class name as text.
 */
#include "game/ui/hub/versus/declare.h"

#include "game/ui/hub/versus/notify.h"
#include "game/ui/hub/versus/prize_views.h"

namespace Tovaru::Game {

void DeclareVersusViews() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<ClansVersusChestInfoAlertCanvas>("ClansVersusChestInfoAlertCanvas");
  types.Add<VersusCastleSkinViewController>("VersusCastleSkinViewController");
  types.Add<ChestRewardChestContainer>("ChestRewardChestContainer");
  types.Add<VersusRewardCardView>("VersusRewardCardView");
  types.Add<ClansVersusNotify>("ClansVersusNotify");
  types.Add<ClansVersusNotifyActivation>("ClansVersusNotifyActivation");
}

}  // namespace Tovaru::Game
