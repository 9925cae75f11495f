#include "game/meta/upgrades/declare.h"

#include "game/meta/upgrades/unit_properties_config.h"
#include "game/meta/upgrades/upgrade_entity_data.h"

namespace Tovaru::Game {

namespace {

// A stat of a unit. The table reads the fields of the base by itself.
struct UpgradeUnitData final : UpgradeEntityData {
  static void Fields(auto&, auto&) {}
};

}  // namespace

void DeclareUpgrades() {
  The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<UnitPropertiesConfig>("UnitPropertiesConfig");
  auto& entries = The<engine::TypeTable<UpgradeEntityData>>();
  entries.Add<UpgradeUnitData>("UpgradeEntityData");
  entries.Add<UpgradeSkillData>("UpgradeSkillData");
  entries.Add<UpgradeTaskData>("UpgradeTaskData");
}

}  // namespace Tovaru::Game
