#pragma once
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game {

struct CurrenciesConfig;

// The wallet of the battle that is being fought, or was last. In "core" once the game's scene is there.
class BattleCurrencyManager final : public BaseCurrencyManager {
 public:
  explicit BattleCurrencyManager(const CurrenciesConfig& config) : config(config) {}

  void Init(std::shared_ptr<CurrencyAmounts> next);  // with the start amount, and nobody is told

  const engine::Event<CurrencyType, double>& OnAddCurrency() const { return added; }  // with what was added

  const CurrencyAmounts& Currencies() const { return *amounts; }
  bool HasCurrency(CurrencyType type) const override { return amounts->contains(type); }
  double GetCurrency(CurrencyType type) const override { return AmountIn(*amounts, type); }
  void SetCurrency(CurrencyType type, double value, bool isUpdateView = false);  // and tells, when asked to
  bool Buy(const Price& price) override;
  bool AddCurrency(CurrencyType type, double amount) override;

 private:
  const CurrenciesConfig& config;
  std::shared_ptr<CurrencyAmounts> amounts = std::make_shared<CurrencyAmounts>();
  engine::EventSource<CurrencyType, double> added;
};

}  // namespace Tovaru::Game
