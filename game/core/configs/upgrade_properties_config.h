#pragma once
#include "game/api/format_type.h"
#include "game/api/keys.h"
#include "game/core/configs/common.h"

// What the levels of the castle's properties are worth and cost: "upgrade_properties_config".
namespace Tovaru::Game {

struct UpgradePropertyLevelData {
  std::vector<std::string> FindFaults() const;

  std::string id;  // nobody reads it
  float value = 0;
  int32_t battlePrice = 0;  // of the upgrade during a battle that has this level's place among them
  int32_t metaPrice = 0;    // of the next level, between battles
  FormatType formatType{};

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("value", self.value, {.required = true});
    field("battle_price", self.battlePrice, {.required = true, .min = 0});
    field("meta_price", self.metaPrice, {.required = true, .min = 0});
    field("formatType", self.formatType);
  }
};

inline std::string FormatValueUpgradeProp(const UpgradePropertyLevelData& level) {
  return FormatValue(level.formatType, level.value);
}

struct UpgradePropertyData {
  std::vector<std::string> FindFaults() const;

  UnitPropertyKey key;
  std::string type;                              // nobody reads it
  bool byCrystalsUpgradeBlock = false;           // never offered for crystals
  std::vector<UpgradePropertyLevelData> levels;  // from level 0 on

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true});
    field("type", self.type);
    field("by_crystals_upgrade_block", self.byCrystalsUpgradeBlock);
    field("levels", self.levels, {.required = true});
  }
};

struct UpgradePropertiesConfig {
  std::vector<std::string> FindFaults() const;

  std::vector<UpgradePropertyData> properties;

  const UpgradePropertyData* GetProperty(const UnitPropertyKey& key) const {
    return FindBy(properties, &UpgradePropertyData::key, key);
  }

  static void Fields(auto& self, auto& field) { field("properties", self.properties, {.required = true}); }
};

}  // namespace Tovaru::Game
