/*
 * Keeps the amounts of a battle in a map shared with whoever passed it to Init. Buy and
 * AddCurrency store the new amount first and raise their events afterwards, so listeners read the
 * new value.
 */
#include "game/meta/currencies/battle_currency_manager.h"

#include "foundation/base/logger.h"
#include "game/core/configs/hub_config.h"

namespace Tovaru::Game {

void BattleCurrencyManager::Init(std::shared_ptr<CurrencyAmounts> next) {
  // The map must not be null, as the next line writes to it. Entries other than Battle keep their
  // values.
  amounts = std::move(next);
  SetCurrency(CurrencyType::Battle, config.GetStartBattleCurrency(CurrencyType::Battle));
}

void BattleCurrencyManager::SetCurrency(CurrencyType type, double value, bool isUpdateView) {
  (*amounts)[type] = value;
  if (isUpdateView) updated.Raise(type);
}

bool BattleCurrencyManager::Buy(const Price& price) {
  if (!CanBuy(price)) return false;
  SetCurrency(price.currency, GetCurrency(price.currency) - price.value, true);
  return true;
}

bool BattleCurrencyManager::AddCurrency(CurrencyType type, double amount) {
  if (!std::isfinite(amount)) {
    DebugUtils::Warning("BattleCurrencyManager",
                        "Corrupted value on adding currency of type " + engine::NameOf(type));
    return false;
  }
  SetCurrency(type, GetCurrency(type) + amount, true);
  added.Raise(type, amount);
  return true;
}

}  // namespace Tovaru::Game
