#pragma once
#include "game/battle/combat/units/unit_blueprint.h"

// Which look a unit wears. Looks go by their ids in UnitsViewConfig.
namespace Tovaru::Game::Components {

// The look that a unit is to get. It goes when the unit has its view.
struct SkeletonAsset {
  std::string rigId;

  static void Fields(auto& self, auto& field) { field("data", self.rigId, {.required = true, .key = ""}); }
};
using SkeletonAssetComponent = RecordComponent<SkeletonAsset>;

std::string DefaultRigIdOf(const UnitBlueprintData& unit);  // "" when its blueprint names none

enum class BuildingKind : int32_t { Castle, Tower };

// On a building that carries defenders. They are a unit of their own, which stands on it and plays its
// attacks.
struct GroupRigObject {
  BuildingKind kind = BuildingKind::Castle;
  std::string idRig;                           // their look
  const UnitBlueprintData* rigData = nullptr;  // what they are
  Entity attachEntity;                         // nobody before they have come
};

class EquipSlotUnitRigComponent : public TypedEcsComponent<GroupRigObject> {
 public:
  explicit EquipSlotUnitRigComponent(BuildingKind kind) : kind(kind) {}
  GroupRigObject GetComponent(Entity, const OverridesContainer&) const override {
    return {kind, idRig, rigData, {}};
  }

  static void Fields(auto& self, auto& field) {
    field("idRig", self.idRig, {.required = true, .key = ""});
    field("rigData", self.rigData, {.required = true, .key = ""});
  }

  BuildingKind kind;
  std::string idRig;
  const UnitBlueprintData* rigData = nullptr;
};
// Who stands on the castle.
struct CastleEquipSlotUnitRigComponent final : EquipSlotUnitRigComponent {
  CastleEquipSlotUnitRigComponent() : EquipSlotUnitRigComponent(BuildingKind::Castle) {}
};
// Who stands on a tower.
struct TowerEquipSlotUnitRigComponent final : EquipSlotUnitRigComponent {
  TowerEquipSlotUnitRigComponent() : EquipSlotUnitRigComponent(BuildingKind::Tower) {}
};

// The look that the player has chosen for his towers. Found in "core".
class ITowerLook {
 public:
  virtual ~ITowerLook() = default;
  virtual std::string TowerRigId() const = 0;  // may be empty
};
std::string PlayerTowerRigId();  // "" also while nobody offers one

}  // namespace Tovaru::Game::Components
