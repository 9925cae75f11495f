/*
 * Gives a battle its own property for each one the player brings, and keeps the set in step with
 * what changes outside the battle. The constructor fills the list and subscribes to three sources:
 * the upgrade of a property, the level of a category and, where there is a laboratory manager, its
 * research. The callbacks use this object, and the bag that holds them is its own member.
 */
#include "game/battle/flow/records/battle_properties_info.h"

#include "game/battle/combat/stats/upgrade_tasks.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/meta/upgrades/unit_properties_config.h"

namespace Tovaru::Game {

BattlePropertiesInfo::BattlePropertiesInfo(const MetaProperties& metaProperties,
                                           const UnitPropertiesConfig& config, const MetaState& meta)
    : config(config), meta(meta) {
  for (const auto& each : metaProperties) {
    // Find needs no null check here: the property is added on the next line, and nothing takes one
    // out again.
    bag += each.second->OnUpgrade().Subscribe([this, key = each.first] { Find(key)->NotifyUpgrade(); });
    Add(each.first, each.second);
    openedProperties.push_back(each.first);
  }
  for (const auto& each : meta.CategoriesInfo().Categories()) {
    bag += each.second->OnUpgrade().Subscribe(
        [this, key = each.first, category = each.second.get()] { OpenGroups(key, category->Level()); });
  }
  if (const auto* labs = FindThe<ILabsUpgradeManager>())
    bag += labs->OnUpgradeLab().Subscribe([this, labs](const LabPropertyKey&) { TellResearched(*labs); });
}

// A research may end in the middle of a battle, and screens show at once what it gives. At home the player
// may have bought levels since this was made.
void BattlePropertiesInfo::TellResearched(const ILabsUpgradeManager& labs) const {
  const Blueprints::Upgrades upgrades;
  // The key of the research is not used, so each property that has a laboratory bonus is gone
  // through. Zero levels are asked for, as nothing was bought.
  for (const auto& [key, property] : properties) {
    const auto current = upgrades.FindProperty(key);
    if (current && labs.GetUnitPropertyUpgradePercent(key) > 0) current->Upgrade(0);
  }
}

float BattlePropertiesInfo::LevelValue(const UnitPropertyKey& key) const {
  const auto property = Find(key);
  return property ? property->CurrentValue().value_or(0) : 0;
}

std::shared_ptr<BattleUpgradeProperty> BattlePropertiesInfo::Find(const UnitPropertyKey& key) const {
  const auto* found = FindBy(properties, &All::value_type::first, key);
  return found ? found->second : nullptr;
}

void BattlePropertiesInfo::Add(const UnitPropertyKey& key,
                               std::shared_ptr<const MetaUpgradeProperty> metaProperty) {
  properties.emplace_back(key, std::make_shared<BattleUpgradeProperty>(key, std::move(metaProperty),
                                                                       config.battlePropCurrency, 0));
}

void BattlePropertiesInfo::OpenGroups(const UnitPropertyCategoryKey& key, int32_t level) {
  const UnitPropertyCategory* category = config.FindCategory(key);
  if (!category) return;
  // The level is inclusive: level 0 opens the first group, level 1 the first two. A property that
  // is already there is not added again, so it keeps its battle level and is only notified.
  for (size_t i = 0; i < category->groups.size() && int32_t(i) <= level; ++i) {
    for (const UnitPropertyKey& opened : category->groups[i].properties) {
      const auto metaProperty = meta.PropertiesInfo()->Find(opened);
      if (!Find(opened) && metaProperty) Add(opened, metaProperty);
      if (const auto property = Find(opened)) property->NotifyUpgrade();
    }
  }
}

}  // namespace Tovaru::Game
