/*
 * Builds the player's categories and properties from the tuning and the saved levels, and writes
 * the levels back. Loading walks the config rather than the save, so saved entries that the tuning
 * no longer knows are ignored, and saving leaves them untouched. Which properties are open follows
 * from the category levels alone: each level opens one more group in config order. The properties
 * ask the categories for this, so the categories must be loaded first.
 */
#include "game/meta/upgrades/properties_info.h"

namespace Tovaru::Game {

namespace {

// A saved level above the top stays for as long as the player is at the top.
void NoteLevel(SavedLevel& saved, int32_t level, int32_t top) {
  // With 12 saved, a top of 10 and the player at 10, UpTo gives 10 and nothing is written. The 12
  // survives and counts again if the tuning raises the top.
  if (saved.UpTo(top) != level) saved.saved = level;
}

int32_t LastGroup(const UnitPropertyCategory& category) { return int32_t(category.groups.size()) - 1; }

template <class Key, class Item>
std::shared_ptr<Item> ItemOf(const std::vector<std::pair<Key, std::shared_ptr<Item>>>& items,
                             const Key& key) {
  for (const auto& [each, item] : items) {
    if (each.Equals(key)) return item;
  }
  return nullptr;
}

}  // namespace

void PropertiesCategoriesInfo::Load(const SavedUpgrades& saved) {
  categories.clear();
  for (const UnitPropertyCategory& category : config.categories) {
    const UpgradeCategoryData* data = prices.GetCategory(category.id);
    if (!data) continue;
    const SavedUpgrade* entry = saved.Find(category.id);
    // A category absent from the save begins at its start level, and both sources are held to the
    // last group, so the level is a valid index into the groups.
    const int32_t level = (entry ? entry->level : SavedLevel{category.startLevel}).UpTo(LastGroup(category));
    categories.emplace_back(
        category.id, std::make_shared<PropertyUpgradeCategory>(data->prices, int32_t(category.groups.size()),
                                                               config.categoryCurrency, level));
  }
}

void PropertiesCategoriesInfo::Save(SavedUpgrades& saved) const {
  for (const auto& [key, category] : categories) {
    if (const auto* definition = GetPropertyCategory(key))
      NoteLevel(saved[key].level, category->Level(), LastGroup(*definition));
  }
}

PropertyUpgradeCategory* PropertiesCategoriesInfo::GetCategory(const UnitPropertyCategoryKey& key) const {
  // The pointer outlives the temporary because the list shares ownership, but the next Load
  // replaces the object.
  return ItemOf(categories, key).get();
}

// Searches the whole config, closed groups and categories without prices included. The first match
// wins if several categories list the property.
UnitPropertyCategoryKey PropertiesCategoriesInfo::GetPropertyCategoryKey(const UnitPropertyKey& key) const {
  for (const UnitPropertyCategory& category : config.categories) {
    for (const UnitPropertyGroup& group : category.groups) {
      if (group.Has(key)) return category.id;
    }
  }
  return {};
}

std::span<const UnitPropertyGroup> PropertiesCategoriesInfo::OpenGroups(
    const UnitPropertyCategoryKey& key) const {
  const PropertyUpgradeCategory* category = GetCategory(key);
  if (!category) return {};
  const std::span groups = GetPropertyCategory(key)->groups;
  // Level 0 opens one group and level 2 opens three. The result is a view into the config, not a
  // copy.
  return groups.first(std::min(groups.size(), size_t(category->Level()) + 1));
}

bool PropertiesCategoriesInfo::IsOpenGroup(const UnitPropertyCategoryKey& category,
                                           std::string_view groupId) const {
  const auto open = OpenGroups(category);
  return std::any_of(open.begin(), open.end(), [&](const auto& group) { return group.id == groupId; });
}

bool PropertiesCategoriesInfo::IsAvailableProperty(const UnitPropertyCategoryKey& category,
                                                   const UnitPropertyKey& key) const {
  const auto open = OpenGroups(category);
  return std::any_of(open.begin(), open.end(), [&](const auto& group) { return group.Has(key); });
}

bool PropertiesCategoriesInfo::IsAvailableProperty(const UnitPropertyKey& key) const {
  return std::any_of(categories.begin(), categories.end(),
                     [&](const auto& each) { return IsAvailableProperty(each.first, key); });
}

void MetaPropertiesInfo::Load(const SavedUpgrades& saved) {
  props.clear();
  for (const UpgradePropertyData& data : levels.properties) {
    // An empty list would give a top level of -1. For a key listed twice, the first record wins.
    if (data.levels.empty() || HasProperty(data.key)) continue;
    const SavedUpgrade* entry = saved.Find(data.key);
    const int32_t level = entry ? entry->level.UpTo(int32_t(data.levels.size()) - 1) : 0;
    props.emplace_back(data.key, std::make_shared<MetaUpgradeProperty>(data.key, data.levels,
                                                                       config.metaPropCurrency, level));
  }
}

void MetaPropertiesInfo::Save(SavedUpgrades& saved) const {
  for (const auto& [key, property] : props)
    NoteLevel(saved[key].level, property->Level(), property->MaxLevel());
}

std::shared_ptr<MetaUpgradeProperty> MetaPropertiesInfo::Find(const UnitPropertyKey& key) const {
  return ItemOf(props, key);
}

// Keys follow the order of categories and groups in the config, and one listed in two groups
// appears twice.
std::vector<UnitPropertyKey> MetaPropertiesInfo::GetOrderOpensKeysFromConfig() const {
  std::vector<UnitPropertyKey> keys;
  for (const UnitPropertyCategory& category : config.categories) {
    for (const UnitPropertyGroup& group : category.groups) {
      std::copy_if(group.properties.begin(), group.properties.end(), std::back_inserter(keys),
                   [&](const UnitPropertyKey& key) { return IsOpened(key); });
    }
  }
  return keys;
}

}  // namespace Tovaru::Game
