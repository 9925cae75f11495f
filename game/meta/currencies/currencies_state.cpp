/*
 * Turns the saved list into the map of amounts and back. Reading lays three sources over each
 * other, the later one winning: zeros, the hub's start amounts, the save.
 */
#include "game/meta/currencies/currencies_state.h"

#include "game/core/configs/hub_config.h"

namespace Tovaru::Game {

// A currency that is missing in the save starts as it does for a new player.
void CurrenciesState::AfterRead() {
  currencies.clear();
  for (auto type : {CurrencyType::Soft, CurrencyType::Soft2, CurrencyType::Hard, CurrencyType::SpeedTickets,
                    CurrencyType::Keys}) {
    currencies[type] = 0;
  }
  if (const auto* hub = FindThe<HubConfig>()) {
    for (const RewardPtr& start : hub->currencies.startCurrencies) {
      if (auto* reward = dynamic_cast<const CurrencyReward*>(start.get()))
        currencies[reward->currency] = reward->amount;
    }
  }
  for (const Entry& entry : saved) currencies[entry.type] = entry.amount;
}

void CurrenciesState::BeforeWrite() {
  const Earnings more = unpaid ? unpaid() : Earnings();
  saved.clear();
  for (const auto& [type, amount] : currencies) {
    const double coming = more.Get(type);
    // Only the saved copy includes unpaid earnings: with 100 owned and 20 coming, 120 is written
    // while the map stays at 100.
    saved.push_back({type, std::isfinite(coming) && coming > 0 ? amount + coming : amount});
  }
}

}  // namespace Tovaru::Game
