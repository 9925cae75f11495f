#pragma once
#include "engine/core/event.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game {

struct Price {
  CurrencyType currency = CurrencyType::Soft;
  double value = 0;
};

using CurrencyAmounts = std::map<CurrencyType, double>;

inline double AmountIn(const CurrencyAmounts& amounts, CurrencyType type) {  // 0 without an entry
  const auto at = amounts.find(type);
  return at == amounts.end() ? 0 : at->second;
}

// The currencies of a battle, or those that the player keeps. Screens that show or take money work on either.
class BaseCurrencyManager {
 public:
  virtual ~BaseCurrencyManager() = default;

  const engine::Event<CurrencyType>& OnCurrencyUpdated() const { return updated; }
  const engine::Event<CurrencyType, double>& OnAddCurrency() const { return added; }  // with what was added

  virtual const CurrencyAmounts* Currencies() const = 0;  // none when it keeps no table of its own
  virtual bool HasCurrency(CurrencyType type) const;
  virtual double GetCurrency(CurrencyType type) const;  // 0 for one that it does not have
  virtual void SetCurrency(CurrencyType type, double value) = 0;
  void SetCurrency(CurrencyType type, double value, bool isUpdateView);  // and tells, when asked to

  virtual bool CanBuy(const Price& price) const;
  virtual bool Buy(const Price& price);  // false, and nothing is taken, when there is not enough
  virtual bool AddCurrency(CurrencyType type, double amount);

 protected:
  engine::EventSource<CurrencyType> updated;
  engine::EventSource<CurrencyType, double> added;
};

}  // namespace Tovaru::Game
