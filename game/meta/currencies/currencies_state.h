#pragma once
#include "game/core/configs/common.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// What the player owns of each currency, and what he owned before the latest change. Others ask the
// ShoppingManager.
class CurrenciesState final : public StateOf<CurrenciesState> {
 public:
  using Amounts = std::map<CurrencyType, double>;

  std::string Key() const override { return "cur_stt_sk"; }
  const Amounts& Currencies() const { return currencies; }
  const Amounts& PrevValuesCurrencies() const { return prevValuesCurrencies; }
  void SetCurrency(CurrencyType type, double amount);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("cur_stt_arr", self.saved);
  }

 protected:
  void AfterRead() override;
  void BeforeWrite() override;

 private:
  struct Entry {
    CurrencyType type{};
    double amount = 0;

    template <class Self, class Visitor>
    static void Fields(Self& self, Visitor& field) {
      field("cur_stt_tp", self.type);
      field("cur_stt_vl", self.amount);
    }
  };

  std::vector<Entry> saved;
  Amounts currencies, prevValuesCurrencies;
};

}  // namespace Tovaru::Game
