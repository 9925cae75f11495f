#pragma once
#include "game/battle/ui/upgrades/hero_slot_item.h"
#include "game/ui/kit/properties/property_tab.h"

namespace Tovaru::Game {

// Sells levels that last until the battle ends. Its counter tells how many of its rows can be bought now.
class BattlePropertyTabItem : public BasePropertyTabItem {
 protected:
  void UpdateState() override;

 private:
  std::shared_ptr<IPropertiesInfo> PropertiesInfo() const final;
  IPropertyUpgradeManager& PropertyUpgradeManager() const final;
  const BaseCurrencyManager& Wallet() const final;
  void Upgrade(const UnitPropertyKey& key, Payment) final { UpgradeByMoney(key); }
};

// It has no category, but a row for each slot with a hero in it.
class BattleHeroesSlotsTabItem final : public BattlePropertyTabItem {
 public:
  void Init(const PropertyTabViewConfig& config) override;
  void Disable() override;
  bool IsAvailable() const override { return hasHeroes; }

  static void Fields(auto& self, auto& field) {
    BasePropertyTabItem::Fields(self, field);
    field("slotTemplate", self.slotTemplate);
  }

 private:
  void UpdateState() override;

  engine::Ref<UpgradePropertyHeroSlotItem> slotTemplate;
  std::vector<engine::Ref<UpgradePropertyHeroSlotItem>> slotItems;
  bool hasHeroes = false;
};

}  // namespace Tovaru::Game
