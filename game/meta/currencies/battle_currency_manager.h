#pragma once
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game {

struct CurrenciesConfig;

// What one battle has in its wallet.
struct BattleCurrenciesInfo {
  void SetCurrency(CurrencyType type, double value) {
    prevValuesCurrencies[type] = std::exchange(currencies[type], value);
  }

  CurrencyAmounts currencies;
  CurrencyAmounts prevValuesCurrencies;  // before the latest change
};

// The wallet of the battle that is being fought, or was last. In "core" once the game's scene is there.
class BattleCurrencyManager final : public BaseCurrencyManager {
 public:
  explicit BattleCurrencyManager(const CurrenciesConfig& config) : config(config) {}

  void Init(std::shared_ptr<BattleCurrenciesInfo> next);  // with the start amount, and nobody is told

  const CurrencyAmounts* Currencies() const override { return &info->currencies; }
  using BaseCurrencyManager::SetCurrency;
  void SetCurrency(CurrencyType type, double value) override { info->SetCurrency(type, value); }
  double GetDiffByOld(CurrencyType type) const override { return GetCurrency(type) - GetOldCurrency(type); }
  double GetOldCurrency(CurrencyType type) const override {
    return AmountIn(info->prevValuesCurrencies, type);
  }

 private:
  const CurrenciesConfig& config;
  std::shared_ptr<BattleCurrenciesInfo> info = std::make_shared<BattleCurrenciesInfo>();
};

}  // namespace Tovaru::Game
