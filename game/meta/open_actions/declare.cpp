#include "game/meta/open_actions/declare.h"

#include "game/battle/combat/units/unit_blueprint.h"
#include "game/meta/open_actions/castle_actions.h"

namespace Tovaru::Game {

void DeclareOpenActions() {
  auto& actions = The<engine::TypeTable<OpenAction>>();
  actions.Add<Prototype<OpenAction, Upgrade::SetPlayerCastleSkinAction>>("SetPlayerCastleSkinComponent");
  actions.Add<Prototype<OpenAction, Upgrade::SetPlayerTowerSkinAction>>("SetPlayerTowerSkinComponent");
  actions.Add<Prototype<OpenAction, Upgrade::SetPlayerCastleSlotAction>>("SetPlayerCastlePeopleComponent");
  actions.Add<Prototype<OpenAction, SpawnVFXEffectSkinAction>>("SpawnVFXEffectSkinComponent");
  actions.Add<Prototype<OpenAction, TimerSkinAction>>("TimerSkinComponent");
}

}  // namespace Tovaru::Game
