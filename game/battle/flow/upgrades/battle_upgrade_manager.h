#pragma once
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/upgrades/property_upgrade_manager.h"

namespace Tovaru::Game {

// Sells levels for the battle's own currency. They last until it ends. Found in "core".
class BattleUpgradeManager final : public IPropertyUpgradeManager {
 public:
  BattleUpgradeManager(BattleCurrencyManager& wallet, const BattleState& state)
      : wallet(wallet), state(state) {}

  UpgradeCheck CheckUpgrade(const UnitPropertyKey& key) const override;
  bool Upgrade(const UnitPropertyKey& key, const std::string& nameTab = {}) override;
  bool GiveUpgrades(const UnitPropertyKey& key, int32_t levels, const std::string& nameTab = {}) override;
  // Only the hub takes crystals.
  bool UpgradeByCrystals(const UnitPropertyKey&, const std::string&) override { return false; }

 private:
  std::shared_ptr<IUpgradeProperty> Find(const UnitPropertyKey& key) const;

  BattleCurrencyManager& wallet;
  const BattleState& state;
};

namespace Components {
struct UnitPropertiesLevels {                                         // of one unit
  void SetPropertyLevel(const UnitPropertyKey& key, int32_t level) {  // only of those that it has
    if (const auto at = properties.find(key); at != properties.end()) at->second = level;
  }
  std::map<UnitPropertyKey, int32_t> properties;
};
}  // namespace Components

}  // namespace Tovaru::Game
