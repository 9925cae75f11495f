#pragma once
#include "engine/core/event.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game {

struct Price {
  CurrencyType currency = CurrencyType::Soft;
  double value = 0;

  bool operator==(const Price&) const = default;
};

using CurrencyAmounts = std::map<CurrencyType, double>;

inline double AmountIn(const CurrencyAmounts& amounts, CurrencyType type) {  // 0 without an entry
  const auto at = amounts.find(type);
  return at == amounts.end() ? 0 : at->second;
}

// The currencies of a battle, or those that the player keeps. Screens that show money work on either.
class BaseCurrencyManager {
 public:
  virtual ~BaseCurrencyManager() = default;

  const engine::Event<CurrencyType>& OnCurrencyUpdated() const { return updated; }

  virtual bool HasCurrency(CurrencyType type) const = 0;
  virtual double GetCurrency(CurrencyType type) const = 0;  // 0 for one that it does not have

  bool CanBuy(const Price& price) const {
    return std::isfinite(price.value) && HasCurrency(price.currency) &&
           price.value <= GetCurrency(price.currency);
  }
  virtual bool Buy(const Price& price) = 0;  // false, and nothing is taken, when there is not enough
  virtual bool AddCurrency(CurrencyType type, double amount) = 0;

 protected:
  engine::EventSource<CurrencyType> updated;
};

}  // namespace Tovaru::Game
