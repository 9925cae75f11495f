/*
 * Checks, sells and gives levels of the battle's properties, which are looked up in the battle
 * state on each call and may be missing.
 */
#include "game/battle/flow/upgrades/battle_upgrade_manager.h"

namespace Tovaru::Game {

UpgradeCheck BattleUpgradeManager::CheckUpgrade(const UnitPropertyKey& key) const {
  return Game::CheckUpgrade(Find(key).get(), 1, &wallet);
}

bool BattleUpgradeManager::Upgrade(const UnitPropertyKey& key, const std::string& nameTab) {
  const UpgradeCheck check = CheckUpgrade(key);
  if (check.refusal == Refusal::Unknown) WarnOfUpgrade("BattleUpgradeManager", "not existing property", key);
  // The order matters: money is taken only after the check has passed, and the level is given only
  // once it is paid.
  return check && wallet.Buy(check.price) && GiveUpgrades(key, 1, nameTab);
}

bool BattleUpgradeManager::GiveUpgrades(const UnitPropertyKey& key, int32_t levels, const std::string&) {
  const auto property = Find(key);
  if (!property) WarnOfUpgrade("BattleUpgradeManager", "not existing property", key);
  // No wallet is passed, so the price plays no part.
  if (!Game::CheckUpgrade(property.get(), levels, nullptr)) return false;
  property->Upgrade(levels);
  // Raised after the level has changed, so listeners find the new one.
  upgraded.Raise(*property);
  return true;
}

std::shared_ptr<IUpgradeProperty> BattleUpgradeManager::Find(const UnitPropertyKey& key) const {
  return state.PropertiesInfo() ? state.PropertiesInfo()->GetProperty(key) : nullptr;
}

}  // namespace Tovaru::Game
