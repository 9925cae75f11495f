/*
 * Books what is earned in a battle and works out the factors for rewards. Factors are sums of a
 * property's value, the player's bonuses and, for soft currency, the location's share; a source
 * that is absent counts as 0.
 */
#include "game/battle/flow/rewards/currency_multiply_manager.h"

#include "game/api/global_bonuses.h"
#include "game/api/quest_events.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

void CurrencyMultiplyManager::SetCurrency(CurrencyType type, double amount) {
  if (!battle.IsBattle() || !state.Info()) return;
  if (wallet.HasCurrency(type)) wallet.AddCurrency(type, amount);
  // The record takes the amount even when the battle's wallet does not have this currency.
  state.Info()->AddBattleReward(type, amount);
  if (quests) quests->OnEvent(type, amount);
}

float CurrencyMultiplyManager::GetUpgradeFactor(const UnitPropertyKey& key, CurrencyType type) const {
  const float sum =
      LevelValue(key) + (type == CurrencyType::Soft ? LocationFactor() : 0) + GBonusFactor(type);
  // The parts are added, not multiplied: 1.5, 0.5 and 0.25 give 2.25, while 0.2 and 0.5 give 0.7,
  // which is raised to 1.
  return std::clamp(sum, 1.0f, std::numeric_limits<float>::max());
}

float CurrencyMultiplyManager::GetUpgradeValue(const UnitPropertyKey& key, CurrencyType type) const {
  return LevelValue(key) + GBonusFactor(type);
}

float CurrencyMultiplyManager::GBonusFactor(CurrencyType type) const {
  return bonuses ? bonuses->GetCurrencyUpgradePercent(type) : 0;
}

float CurrencyMultiplyManager::LocationFactor() const {
  return state.Info() ? state.Info()->Location().RewardFactor() : 0;
}

CurrencyMultiplyManager::Property CurrencyMultiplyManager::Find(const UnitPropertyKey& key) const {
  return state.PropertiesInfo() ? state.PropertiesInfo()->GetProperty(key) : nullptr;
}

float CurrencyMultiplyManager::LevelValue(const UnitPropertyKey& key) const {
  return state.PropertiesInfo() ? state.PropertiesInfo()->LevelValue(key) : 0;
}

}  // namespace Tovaru::Game
