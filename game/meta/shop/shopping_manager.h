#pragma once
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "game/meta/currencies/currencies_state.h"

namespace Tovaru::Game {

// Every change of the player's currencies goes through here.
class ShoppingManager final : public engine::Referable {
 public:
  explicit ShoppingManager(CurrenciesState& state) : state(state), currencies(state.Currencies()) {}

  // Raised when the amount has changed, but before the change is recorded: GetOldValue still tells of the one
  // before.
  const engine::Event<CurrencyType>& OnCurrencyUpdate() const { return updated; }

  bool AddCurrency(CurrencyType type, double amount);   // refuses what is not above 0
  bool TakeCurrency(CurrencyType type, double amount);  // ask AvailableCurrency first: it may go below 0
  void ReplaceCurrency(CurrencyType type, double amount);

  bool HasCurrency(CurrencyType type) const { return currencies.count(type) > 0; }
  bool AvailableCurrency(CurrencyType type, double amount) const { return amount <= GetCurrencyValue(type); }
  double GetCurrencyValue(CurrencyType type) const { return AmountIn(currencies, type); }
  double GetOldValue(CurrencyType type) const { return AmountIn(state.PrevValuesCurrencies(), type); }
  double GetChangeValue(CurrencyType type) const;

 private:
  static double AmountIn(const CurrenciesState::Amounts& amounts, CurrencyType type);
  void Change(CurrencyType type, double by);

  CurrenciesState& state;
  CurrenciesState::Amounts currencies;
  engine::EventSource<CurrencyType> updated;
};

}  // namespace Tovaru::Game
