/*
 * Answers which rig a unit falls back on, from its blueprint or from the player's choice of tower
 * look, and registers the look components and view configs by name. Both lookups give an empty id
 * instead of failing. Callers therefore have to test for an empty id.
 */
#include "game/battle/combat/units/looks.h"

#include "foundation/base/di.h"
#include "game/battle/combat/units/declare.h"
#include "game/core/configs/battle_config.h"
#include "game/core/configs/units_view_config.h"

namespace Tovaru::Game {

std::string Components::DefaultRigIdOf(const UnitBlueprintData& unit) {
  // Reads the first such component as it was written; overrides of the blueprint are not applied
  // here.
  const auto* skeleton = unit.GetComponent<SkeletonAssetComponent>();
  return skeleton ? skeleton->record.rigId : "";
}

std::string Components::PlayerTowerRigId() {
  const auto* chosen = FindThe<ITowerLook>();
  return chosen ? chosen->TowerRigId() : "";
}

void DeclareLooks() {
  using namespace Components;
  AddRecord<SkeletonAsset>("SkeletonAsset");
  AddEcsComponent<CastleEquipSlotUnitRigComponent>("CastleEquipSlotUnitRig");
  AddEcsComponent<TowerEquipSlotUnitRigComponent>("TowerEquipSlotUnitRig");

  auto& configs = The<engine::TypeTable<Providers::Configs::BaseConfig>>();
  configs.Add<UnitsViewConfig>("UnitsViewConfig");
  configs.Add<BattleConfig>("BattleConfig");
  configs.Add<PrepoolConfig>("PrepoolConfig");
}

}  // namespace Tovaru::Game
