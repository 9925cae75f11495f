#pragma once
#include "game/core/configs/common.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// What the player owns of each currency, and what he owned before the latest change. Others ask the
// ShoppingManager.
class CurrenciesState final : public BaseState {
 public:
  using Amounts = std::map<CurrencyType, double>;

  std::string Key() const override { return "cur_stt_sk"; }
  const Amounts& Currencies() const { return currencies; }
  const Amounts& PrevValuesCurrencies() const { return prevValuesCurrencies; }
  void SetCurrency(CurrencyType type, double amount);

 protected:
  void ReadSaveData(const engine::Json& data) override;
  void CreateSaveData(engine::Json& object) override;

 private:
  Amounts currencies, prevValuesCurrencies;
};

}  // namespace Tovaru::Game
