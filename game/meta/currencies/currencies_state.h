#pragma once
#include "game/core/configs/common.h"
#include "game/core/saved_state.h"
#include "game/meta/story/battle_result_info.h"

namespace Tovaru::Game {

// What the player owns of each currency. Others ask the MetaCurrencyManager.
class CurrenciesState final : public StateOf<CurrenciesState> {
 public:
  using Amounts = std::map<CurrencyType, double>;

  std::string Key() const override { return "cur_stt_sk"; }
  const Amounts& Currencies() const { return currencies; }
  void SetCurrency(CurrencyType type, double amount) { currencies[type] = amount; }

  // A battle ends with the run, but the waves whose first rewards it has earned stay beaten. So a save counts
  // as the player's what the battle has yet to pay.
  void CountInUnpaid(std::function<Earnings()> source) { unpaid = std::move(source); }

  static void Fields(auto& self, auto& field) { field("cur_stt_arr", self.saved); }

 protected:
  void AfterRead() override;
  void BeforeWrite() override;

 private:
  struct Entry {
    CurrencyType type{};
    double amount = 0;

    static void Fields(auto& self, auto& field) {
      field("cur_stt_tp", self.type);
      field("cur_stt_vl", self.amount);
    }
  };

  std::vector<Entry> saved;
  Amounts currencies;
  std::function<Earnings()> unpaid;
};

}  // namespace Tovaru::Game
