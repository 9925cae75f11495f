#pragma once
#include "game/api/keys.h"
#include "game/core/configs/common.h"

// What it costs to open more of the castle's properties: "prop_categories_config".
namespace Tovaru::Game {

struct UpgradeCategoryData {
  UnitPropertyCategoryKey key;
  std::string type;             // nobody reads it
  std::vector<int32_t> prices;  // of the next level, from level 0 on

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true});
    field("type", self.type);
    field("prices", self.prices, {.required = true});
  }
};

struct UpgradeCategoriesConfig {
  std::vector<UpgradeCategoryData> categories;

  const UpgradeCategoryData* GetCategory(const UnitPropertyCategoryKey& key) const {
    return FindBy(categories, &UpgradeCategoryData::key, key);
  }

  static void Fields(auto& self, auto& field) {
    field("upgrade_categories", self.categories, {.required = true});
  }
};

}  // namespace Tovaru::Game
