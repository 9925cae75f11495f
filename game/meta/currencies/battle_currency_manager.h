#pragma once
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game {

struct CurrenciesConfig;

// The wallet of the battle that is being fought, or was last. In "core" once the game's scene is there.
class BattleCurrencyManager final : public BaseCurrencyManager {
 public:
  explicit BattleCurrencyManager(const CurrenciesConfig& config) : config(config) {}

  void Init(std::shared_ptr<CurrencyAmounts> next);  // with the start amount, and nobody is told

  const CurrencyAmounts* Currencies() const override { return amounts.get(); }
  using BaseCurrencyManager::SetCurrency;
  void SetCurrency(CurrencyType type, double value) override { (*amounts)[type] = value; }

 private:
  const CurrenciesConfig& config;
  std::shared_ptr<CurrencyAmounts> amounts = std::make_shared<CurrencyAmounts>();
};

}  // namespace Tovaru::Game
