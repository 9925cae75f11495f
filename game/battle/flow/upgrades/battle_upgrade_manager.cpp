#include "game/battle/flow/upgrades/battle_upgrade_manager.h"

namespace Tovaru::Game {

UpgradeCheck BattleUpgradeManager::CheckUpgrade(const UnitPropertyKey& key, int32_t levelsCount,
                                                bool free) const {
  return Game::CheckUpgrade(Find(key).get(), levelsCount, free ? nullptr : &wallet);
}

bool BattleUpgradeManager::Upgrade(const UnitPropertyKey& key, const std::string&, int32_t levelsCount,
                                   bool free) {
  const UpgradeCheck check = CheckUpgrade(key, levelsCount, free);
  const auto property = Find(key);
  if (!property) WarnOfUpgrade("BattleUpgradeManager", "not existing property", key);
  if (!check || (!free && !wallet.Buy(check.price))) return false;
  property->Upgrade(levelsCount);
  upgraded.Raise(*property);
  return true;
}

std::shared_ptr<IUpgradeProperty> BattleUpgradeManager::Find(const UnitPropertyKey& key) const {
  return state.PropertiesInfo() ? state.PropertiesInfo()->GetProperty(key) : nullptr;
}

}  // namespace Tovaru::Game
