/*
 * Wallet rules on top of the map that Currencies() gives, where a null map counts as an empty
 * wallet. Buy and AddCurrency write through SetCurrency, which stores the amount before it raises
 * updated.
 */
#include "game/meta/currencies/currency_manager.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

bool BaseCurrencyManager::HasCurrency(CurrencyType type) const {
  const CurrencyAmounts* amounts = Currencies();
  return amounts && amounts->contains(type);
}

double BaseCurrencyManager::GetCurrency(CurrencyType type) const {
  const CurrencyAmounts* amounts = Currencies();
  return amounts ? AmountIn(*amounts, type) : 0;
}

void BaseCurrencyManager::SetCurrency(CurrencyType type, double value, bool isUpdateView) {
  SetCurrency(type, value);
  if (isUpdateView) updated.Raise(type);
}

bool BaseCurrencyManager::CanBuy(const Price& price) const {
  // Minus infinity would pass the comparison, hence the test for a finite price. A currency
  // without an entry cannot pay even a price of 0.
  return std::isfinite(price.value) && HasCurrency(price.currency) &&
         price.value <= GetCurrency(price.currency);
}

bool BaseCurrencyManager::Buy(const Price& price) {
  if (!CanBuy(price)) return false;
  SetCurrency(price.currency, GetCurrency(price.currency) - price.value, true);
  return true;
}

bool BaseCurrencyManager::AddCurrency(CurrencyType type, double amount) {
  if (!std::isfinite(amount)) {
    DebugUtils::Warning("BaseCurrencyManager",
                        "Corrupted value on adding currency of type " + engine::NameOf(type));
    return false;
  }
  SetCurrency(type, GetCurrency(type) + amount, true);
  // Raised after updated, with the amount added and not the new total.
  added.Raise(type, amount);
  return true;
}

}  // namespace Tovaru::Game
