#pragma once
#include "foundation/base/di.h"
#include "game/ui/kit/properties/property_tab.h"
#include "game/ui/progression/castle/category_panel.h"

namespace Tovaru::Game {

class MetaUpgradeManager;

// Sells levels for good, and the category's next group. Its counter tells how many of its properties have
// free levels waiting.
class MetaPropertyTabItem final : public BasePropertyTabItem {
 public:
  void Init(const PropertyTabViewConfig& config) override;

  static void Fields(auto& self, auto& field) {
    BasePropertyTabItem::Fields(self, field);
    field("nextGroup", self.upgradeContainer);
  }

 private:
  std::shared_ptr<IPropertiesInfo> PropertiesInfo() const override;
  IPropertyUpgradeManager& PropertyUpgradeManager() const override;
  const BaseCurrencyManager& Wallet() const override;
  void Upgrade(const UnitPropertyKey& key, Payment payment) override;
  void UpdateState() override;

  bool Buy(const UnitPropertyKey& key, Payment payment);
  void UpgradeCategory();
  void GoToGroupInfoAlert() const;
  const UnitPropertyGroup* GroupOnSale() const;  // or none
  bool HasOpened(const std::string& groupId) const;

  engine::Ref<UpgradeCategoryContainer> upgradeContainer;
  LazyInject<MetaUpgradeManager> meta;
};

}  // namespace Tovaru::Game
