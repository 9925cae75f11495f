/*
 * Makes a unit of an entity from its UnitInfo, and provides such records. SetupUnit marks the side
 * first, because the blueprint reads AITag when it sets up skills. Upgrades and the look follow
 * once the blueprint's components are in place.
 */
#include "game/battle/combat/units/unit_info.h"

#include "foundation/base/di.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/units/looks.h"
#include "game/battle/combat/units/view.h"

namespace Tovaru::Game::Components {

void SetupUnit(Entity entity, const std::shared_ptr<const UnitInfo>& info, World& world) {
  if (info->isPlayer) {
    entity.Add<PlayerTag>();
  } else {
    entity.Add<AITag>();
  }
  entity.Add<IdleTag>().Add<StopMoveTag>().Replace(UnitData{info});
  info->blueprint.SetupEntity(entity, world);
  if (info->upgrade) info->upgrade->Apply(entity);

  // A tower look found here stays in the shared record, so later units made from it reuse it.
  const auto* building = entity.TryGet<GroupRigObject>();
  if (info->rigId.empty() && info->isPlayer && building && building->kind == BuildingKind::Tower)
    info->rigId = PlayerTowerRigId();
  // With an empty id, the look that the blueprint's components gave stays.
  if (!info->rigId.empty()) entity.Replace(SkeletonAsset{info->rigId});
}

std::shared_ptr<const UnitInfo> CreateUnitInfo(const UnitBlueprintData& data, bool isPlayer) {
  auto* records = FindThe<IUnitRecords>();
  return records ? records->CreateUnit(data, isPlayer) : std::make_shared<UnitInfo>(&data, isPlayer);
}

}  // namespace Tovaru::Game::Components
