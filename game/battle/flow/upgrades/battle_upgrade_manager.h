#pragma once
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/upgrades/property_upgrade_manager.h"

namespace Tovaru::Game {

// Sells levels for the battle's own currency. They last until it ends. Found in "core".
class BattleUpgradeManager final : public IPropertyUpgradeManager {
 public:
  BattleUpgradeManager(BattleCurrencyManager& wallet, const BattleState& state)
      : wallet(wallet), state(state) {}

  UpgradeCheck CheckUpgrade(const UnitPropertyKey& key, int32_t levelsCount, bool free) const override;
  bool Upgrade(const UnitPropertyKey& key, const std::string& nameTab, int32_t levelsCount,
               bool free) override;
  bool UpgradeByCrystals(const UnitPropertyKey&, const std::string&) override {
    return false;
  }  // only the hub does

 private:
  std::shared_ptr<IUpgradeProperty> Find(const UnitPropertyKey& key) const;

  BattleCurrencyManager& wallet;
  const BattleState& state;
};

}  // namespace Tovaru::Game
