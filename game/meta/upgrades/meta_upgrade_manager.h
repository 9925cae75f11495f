#pragma once
#include "game/meta/upgrades/meta_state.h"
#include "game/meta/upgrades/property_upgrade_manager.h"

namespace Tovaru::Game {

class AnalyticsManager;

// Raises properties and categories for good. It does not ask whether a property is open: screens offer only
// those that are.
class MetaUpgradeManager final : public IPropertyUpgradeManager, public IMetaUpgradeManager {
 public:
  // Runs the open actions of all that is open.
  MetaUpgradeManager(MetaState& state, AnalyticsManager& analytics);
  MetaState& State() const { return state; }

  UpgradeCheck CheckUpgrade(const UnitPropertyKey& key) const override;
  bool Upgrade(const UnitPropertyKey& key, const std::string& nameTab = {}) override;
  bool GiveUpgrades(const UnitPropertyKey& key, int32_t levels, const std::string& nameTab = {}) override;
  UpgradeCheck CheckUpgradeByCrystals(const UnitPropertyKey& key) const;
  bool UpgradeByCrystals(const UnitPropertyKey& key, const std::string& nameTab) override;
  UpgradeCheck CheckUpgradeCategory(const UnitPropertyCategoryKey& key, bool free) const;
  bool UpgradeCategory(const UnitPropertyCategoryKey& key, bool free);

  // Let the castle behind the hub show an upgrade. Whoever upgrades calls them when the moment has come.
  void SendUpgradeEvent(const UnitPropertyKey& key, const IUpgradeProperty& property);
  void SetUpgradeCategoryEffect(const UnitPropertyCategoryKey& key, int32_t level);

  const engine::Event<const UnitPropertyCategoryKey&>& OnUpgradeCategory() const { return categoryUpgraded; }
  const engine::Event<const UnitPropertyCategoryKey&>& OnUpgradeCategoryEvent() const {
    return categoryShown;
  }

  // These answer none for an unknown key.
  std::shared_ptr<MetaUpgradeProperty> GetProperty(const UnitPropertyKey& key) const {
    return state.PropertiesInfo()->Find(key);
  }
  PropertyUpgradeCategory* GetCategory(const UnitPropertyCategoryKey& key) const {
    return state.CategoriesInfo().GetCategory(key);
  }
  const UnitPropertyCategory* GetPropertyCategory(const UnitPropertyCategoryKey& key) const {
    return state.CategoriesInfo().GetPropertyCategory(key);
  }

  bool IsOpenGroup(const UnitPropertyCategoryKey& category, std::string_view groupId) const {
    return state.CategoriesInfo().IsOpenGroup(category, groupId);
  }
  bool IsAvailableUnitPropertyInCategory(const UnitPropertyKey& key) const override {
    return state.CategoriesInfo().IsAvailableProperty(key);
  }
  bool IsAvailableUnitPropertyInCategory(const UnitPropertyCategoryKey& category,
                                         const UnitPropertyKey& key) const {
    return state.CategoriesInfo().IsAvailableProperty(category, key);
  }

 private:
  const char* WhyNotByCrystals(const UnitPropertyKey& key) const;  // for the log; none when it is on offer
  void Announce(MetaUpgradeProperty& property);

  MetaState& state;
  AnalyticsManager& analytics;
  LazyInject<MetaCurrencyManager> currencies;
  engine::EventSource<const UnitPropertyCategoryKey&> categoryUpgraded, categoryShown;
};

}  // namespace Tovaru::Game
