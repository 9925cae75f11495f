#include "game/meta/shop/shopping_manager.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

namespace {

bool Refuse(const char* doing, CurrencyType type) {
  DebugUtils::Warning("ShoppingManager", std::string("Corrupted value on ") + doing + " currency of type " +
                                             engine::NameOf(type));
  return false;
}

}  // namespace

double ShoppingManager::AmountIn(const CurrenciesState::Amounts& amounts, CurrencyType type) {
  auto at = amounts.find(type);
  return at == amounts.end() ? 0 : at->second;
}

double ShoppingManager::GetChangeValue(CurrencyType type) const {
  return state.PrevValuesCurrencies().count(type) ? GetCurrencyValue(type) - GetOldValue(type) : 0;
}

bool ShoppingManager::AddCurrency(CurrencyType type, double amount) {
  if (!std::isfinite(amount) || amount <= 0) return Refuse("adding", type);
  Change(type, amount);
  return true;
}

bool ShoppingManager::TakeCurrency(CurrencyType type, double amount) {
  if (!std::isfinite(amount) || amount < 0) return Refuse("taking", type);
  Change(type, -amount);
  return true;
}

void ShoppingManager::ReplaceCurrency(CurrencyType type, double amount) {
  TakeCurrency(type, GetCurrencyValue(type));
  AddCurrency(type, amount);
}

void ShoppingManager::Change(CurrencyType type, double by) {
  currencies[type] += by;
  updated.Raise(type);
  // A listener may have paid or spent meanwhile.
  state.SetCurrency(type, GetCurrencyValue(type));
}

}  // namespace Tovaru::Game
