#pragma once
#include "engine/core/event.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game {

struct Price {
  CurrencyType currency = CurrencyType::Soft;
  double value = 0;
};

// The currencies of a battle, or those that the player keeps. Screens that show or take money work on either.
class BaseCurrencyManager {
 public:
  virtual ~BaseCurrencyManager() = default;

  const engine::Event<CurrencyType>& OnCurrencyUpdated() const { return updated; }
  const engine::Event<CurrencyType, double>& OnAddCurrency() const { return added; }  // with what was added

  virtual bool HasCurrency(CurrencyType type) const = 0;
  virtual double GetCurrency(CurrencyType type) const = 0;   // 0 for one that it does not have
  virtual double GetDiffByOld(CurrencyType type) const = 0;  // what the latest change made of it
  virtual double GetOldCurrency(CurrencyType type) const = 0;
  virtual bool CanBuy(const Price& price) const = 0;
  virtual bool Buy(const Price& price) = 0;  // false, and nothing is taken, when there is not enough
  virtual bool AddCurrency(CurrencyType type, double amount) = 0;

 protected:
  engine::EventSource<CurrencyType> updated;
  engine::EventSource<CurrencyType, double> added;
};

}  // namespace Tovaru::Game
