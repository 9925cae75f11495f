/*
 * Fills the table of open action types: each name is tied to a prototype, which holds the fields
 * as content wrote them and copies itself for whoever runs the action.
 */
#include "game/meta/open_actions/declare.h"

#include "game/battle/combat/units/unit_blueprint.h"
#include "game/meta/open_actions/castle_actions.h"

namespace Tovaru::Game {

namespace {

template <class T>
void AddOpenAction(std::string name) {
  The<engine::TypeTable<OpenAction>>().Add<Prototype<OpenAction, T>>(std::move(name));
}

}  // namespace

void DeclareOpenActions() {
  AddOpenAction<Upgrade::SetPlayerCastleSkinAction>("SetPlayerCastleSkinComponent");
  AddOpenAction<Upgrade::SetPlayerTowerSkinAction>("SetPlayerTowerSkinComponent");
  // The name says people where the class says slot.
  AddOpenAction<Upgrade::SetPlayerCastleSlotAction>("SetPlayerCastlePeopleComponent");
  AddOpenAction<SpawnVFXEffectSkinAction>("SpawnVFXEffectSkinComponent");
  AddOpenAction<TimerSkinAction>("TimerSkinComponent");
}

}  // namespace Tovaru::Game
