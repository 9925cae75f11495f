/*
 * Holds the player's permanent levels in two collections, one for categories and one for
 * properties, each filled by Load and written back by Save. A category's level decides which of
 * its groups are open, and the properties consult the categories to tell whether they are open
 * themselves. Both classes keep references to the configs, and the properties also to the
 * categories, so all of these must outlive them.
 */
#pragma once
#include "game/core/configs/prop_categories_config.h"
#include "game/core/saved_fields.h"
#include "game/meta/upgrades/unit_properties_config.h"
#include "game/meta/upgrades/upgradeable.h"

namespace Tovaru::Game {

// The level of a property or a category in the save.
struct SavedUpgrade {
  std::string id;
  // May lie above today's top level, so read it through UpTo with the current top.
  SavedLevel level;

  // These names are the keys in the save; renaming one would leave existing saves unread.
  static void Fields(auto& self, auto& field) {
    field("key", self.id);
    field("lvl", self.level);
  }
};
using SavedUpgrades = ById<SavedUpgrade>;

// The player's categories, and which properties they have opened.
class PropertiesCategoriesInfo {
 public:
  using All = std::vector<std::pair<UnitPropertyCategoryKey, std::shared_ptr<PropertyUpgradeCategory>>>;

  PropertiesCategoriesInfo(const UnitPropertiesConfig& config, const UpgradeCategoriesConfig& prices)
      : config(config), prices(prices) {}
  void Load(const SavedUpgrades& saved);  // those without prices are left out
  void Save(SavedUpgrades& saved) const;

  const All& Categories() const { return categories; }
  bool HasCategory(const UnitPropertyCategoryKey& key) const { return GetCategory(key) != nullptr; }
  PropertyUpgradeCategory* GetCategory(const UnitPropertyCategoryKey& key) const;  // or none
  // Looks in the config, so it also finds a category without prices, for which GetCategory answers
  // none.
  const UnitPropertyCategory* GetPropertyCategory(const UnitPropertyCategoryKey& key) const {
    return config.FindCategory(key);
  }
  UnitPropertyCategoryKey GetPropertyCategoryKey(const UnitPropertyKey& key) const;  // empty without one

  std::span<const UnitPropertyGroup> OpenGroups(const UnitPropertyCategoryKey& key) const;
  bool IsOpenGroup(const UnitPropertyCategoryKey& category, std::string_view groupId) const;
  bool IsAvailableProperty(const UnitPropertyCategoryKey& category, const UnitPropertyKey& key) const;
  bool IsAvailableProperty(const UnitPropertyKey& key) const;

 private:
  const UnitPropertiesConfig& config;
  const UpgradeCategoriesConfig& prices;
  All categories;
};

// The player's properties between battles, open or not.
class MetaPropertiesInfo final : public IPropertiesInfo {
 public:
  MetaPropertiesInfo(const UpgradePropertiesConfig& levels, const UnitPropertiesConfig& config,
                     const PropertiesCategoriesInfo& categories)
      : levels(levels), config(config), categories(categories) {}
  void Load(const SavedUpgrades& saved);  // those without levels are left out
  void Save(SavedUpgrades& saved) const;

  const MetaProperties& Properties() const { return props; }
  std::shared_ptr<MetaUpgradeProperty> Find(const UnitPropertyKey& key) const;  // or none
  std::shared_ptr<IUpgradeProperty> GetProperty(const UnitPropertyKey& key) const override {
    return Find(key);
  }
  // Openness does not depend on the property's own level: one at level 0 can be open. A property
  // in no category never is.
  bool IsOpened(const UnitPropertyKey& key) const override { return categories.IsAvailableProperty(key); }
  std::vector<UnitPropertyKey> GetOrderOpensKeysFromConfig() const;

 private:
  const UpgradePropertiesConfig& levels;
  const UnitPropertiesConfig& config;
  const PropertiesCategoriesInfo& categories;
  // Load replaces these objects, so a pointer kept from before it shows a level that is no longer
  // the player's.
  MetaProperties props;
};

}  // namespace Tovaru::Game
