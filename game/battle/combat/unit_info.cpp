/*
 * Puts a unit's side, its idle and standing state and its record on an entity, then lets the
 * unit's blueprint do the rest.
 */
#include "game/battle/combat/unit_info.h"

#include "game/battle/combat/movement.h"
#include "game/battle/combat/view.h"

namespace Tovaru::Game::Components {

void SetupUnit(Entity entity, const std::shared_ptr<const UnitInfo>& info, World& world) {
  if (info->isPlayer) {
    entity.Add<PlayerTag>();
  } else {
    entity.Add<AITag>();
  }
  entity.Add<IdleTag>().Add<StopMoveTag>().Replace(UnitData{info});
  info->blueprint.SetupEntity(entity, world);
}

}  // namespace Tovaru::Game::Components
