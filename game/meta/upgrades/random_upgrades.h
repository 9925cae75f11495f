#pragma once
#include "game/core/configs/main_config.h"
#include "game/core/saved_state.h"
#include "game/meta/upgrades/properties_info.h"

namespace Tovaru::Game {

class MetaCurrencyManager;
class RewardsManager;

// Now and then a property that was just raised is offered for crystals, several levels at once.
class RandomByHardUpgradePropertiesInfo final : public BaseSubState {
 public:
  RandomByHardUpgradePropertiesInfo(const MainConfig& main, const UpgradePropertiesConfig& levels,
                                    const MetaPropertiesInfo& properties)
      : rules(main.crystalsPaidPropertyUpgrade), levels(levels), properties(properties) {}
  std::string Key() const override { return "rnd_hrd_upgr"; }

  const UnitPropertyKey& UpgradeByCrystalsKey() const { return offered; }  // empty without an offer
  int32_t LevelsToUpgrade() const { return levelsToUpgrade; }
  Price ByCrystalsPrice() const;                     // follows the property's level and the rate of crystals
  bool IsBlocked(const UnitPropertyKey& key) const;  // never offered

  void VerifyUpgradeByCrystalsKey();  // once the properties are loaded
  void OnUpgradeByGold(const UnitPropertyKey& key);
  void OnUpgradeByCrystals() { Withdraw(); }
  void OnEndBattle();

 protected:
  void ReadSaveData(const engine::Json& data) override;
  void CreateSaveData(engine::Json& object) override;

 private:
  int32_t LevelsLeft(const UnitPropertyKey& key) const;
  void Draw(const UnitPropertyKey& key);
  void Withdraw();

  const CrystalsPaidPropertyUpgrade& rules;
  const UpgradePropertiesConfig& levels;
  const MetaPropertiesInfo& properties;
  LazyInject<MetaCurrencyManager> currencies;
  int32_t battleCounter = 0;
  UnitPropertyKey offered;
  int32_t levelsToUpgrade = 0;
};

// Levels that laboratories have won, until the player takes them. Those of a property that today's tuning
// lacks, or shows at its top, are kept but not shown.
class RandomFreePropertiesUpgradeInfo {
 public:
  RandomFreePropertiesUpgradeInfo(const MetaPropertiesInfo& properties, const UnitPropertiesConfig& config)
      : properties(properties), config(config) {}
  void Init();  // once the properties are loaded

  bool Contains(const UnitPropertyKey& key) const { return GetLevel(key) > 0; }
  int32_t GetLevel(const UnitPropertyKey& key) const;
  int32_t GetCountUpgrades(const UnitPropertyCategoryKey& key) const;  // its properties that have any
  void Add(const UnitPropertyKey& key, int32_t levels);
  void ApplyRewards(const UnitPropertyKey& key);

  const engine::Event<const UnitPropertyKey&, int32_t>& OnAddFreeUpgrade() const { return added; }
  const engine::Event<const UnitPropertyKey&, int32_t>& OnRemoveFreeUpgrade() const { return removed; }

  static void Fields(auto& self, auto& field) { field("items", self.pending); }

 private:
  void Verify(const MetaUpgradeProperty& property);

  const MetaPropertiesInfo& properties;
  const UnitPropertiesConfig& config;
  LazyInject<RewardsManager> rewards;
  InText<std::map<std::string, int32_t>> pending;
  engine::EventSource<const UnitPropertyKey&, int32_t> added, removed;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
