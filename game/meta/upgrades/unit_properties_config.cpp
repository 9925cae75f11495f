/*
 * Finds properties, categories and groups in the loaded config. The Get methods for a property and
 * a category run the silent Find ones and add an error to the log when nothing turns up, while a
 * group that is not found gives null without a message. Groups are handed out as pointers into the
 * config's own vectors, so such a pointer must not be kept across a change to them.
 */
#include "game/meta/upgrades/unit_properties_config.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

engine::NameTable<UpgradeEffectType> EnumNames(UpgradeEffectType) {
  using enum UpgradeEffectType;
  return {{"None", None},
          {"AttachedUnit", AttachedUnit},
          {"Castle", Castle},
          {"UpgradeTarget", UpgradeTarget},
          {"SkillEffect", SkillEffect},
          {"CastleChangeSkin", CastleChangeSkin}};
}

bool UnitPropertyGroup::Has(const UnitPropertyKey& key) const {
  return std::any_of(properties.begin(), properties.end(),
                     [&](const auto& each) { return each.Equals(key); });
}

const UnitPropertyView* UnitPropertiesConfig::FindProperty(const UnitPropertyKey& key) const {
  // An empty key is turned away before the search, so it cannot match an entry whose own id is
  // empty.
  return key.IsEmpty() ? nullptr : FindBy(properties, &UnitPropertyView::id, key);
}

const UnitPropertyCategory* UnitPropertiesConfig::FindCategory(const UnitPropertyCategoryKey& key) const {
  return key.IsEmpty() ? nullptr : FindBy(categories, &UnitPropertyCategory::id, key);
}

const UnitPropertyView* UnitPropertiesConfig::GetProperty(const UnitPropertyKey& key) const {
  const UnitPropertyView* found = FindProperty(key);
  if (!found)
    DebugUtils::Error("UnitPropertiesConfig", "Свойства с указанным ключом не существует: " + key.Text());
  return found;
}

const UnitPropertyCategory* UnitPropertiesConfig::GetCategory(const UnitPropertyCategoryKey& key) const {
  const UnitPropertyCategory* found = FindCategory(key);
  if (!found)
    DebugUtils::Error("UnitPropertiesConfig", "Категории с указанным ключом не существует: " + key.Text());
  return found;
}

const UnitPropertyGroup* UnitPropertiesConfig::GetPropertyGroup(std::string_view id) const {
  for (const UnitPropertyCategory& category : categories) {
    // Group ids are looked up across the categories in their order: if two categories repeat an
    // id, the earlier one's group is returned.
    if (const auto* group = FindBy(category.groups, &UnitPropertyGroup::id, id)) return group;
  }
  return nullptr;
}

const UnitPropertyGroup* UnitPropertiesConfig::FindGroupWith(const UnitPropertyKey& key) const {
  for (const UnitPropertyCategory& category : categories) {
    for (const UnitPropertyGroup& group : category.groups) {
      // A property listed in two groups belongs, for this lookup, to the first group that has it.
      if (group.Has(key)) return &group;
    }
  }
  return nullptr;
}

}  // namespace Tovaru::Game
