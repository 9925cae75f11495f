#include "game/meta/currencies/currencies_state.h"

#include "game/core/configs/hub_config.h"

namespace Tovaru::Game {

namespace {
constexpr const char* kList = "cur_stt_arr";
constexpr const char* kType = "cur_stt_tp";
constexpr const char* kValue = "cur_stt_vl";
}  // namespace

void CurrenciesState::SetCurrency(CurrencyType type, double amount) {
  auto [at, isNew] = currencies.try_emplace(type, 0);
  prevValuesCurrencies[type] = at->second;
  at->second = amount;
}

// A currency that is missing in the save starts as it does for a new player.
void CurrenciesState::ReadSaveData(const engine::Json& data) {
  currencies.clear();
  for (auto type : {CurrencyType::Soft, CurrencyType::Soft2, CurrencyType::Hard, CurrencyType::SpeedTickets,
                    CurrencyType::Keys}) {
    currencies[type] = 0;
  }
  if (const auto* hub = DI::Get<HubConfig>()) {
    for (const RewardPtr& start : hub->currencies.startCurrencies) {
      if (auto* reward = dynamic_cast<const CurrencyReward*>(start.get()))
        currencies[reward->currency] = reward->amount;
    }
  }
  for (const engine::Json& entry : data[kList].AsList()) {
    currencies[CurrencyType(entry[kType].AsInt())] = entry[kValue].AsDouble();
  }
  prevValuesCurrencies = currencies;
}

void CurrenciesState::CreateSaveData(engine::Json& object) {
  engine::Json& list = object.At(kList) = engine::Json::List();
  for (const auto& [type, amount] : currencies) {
    list.Add(engine::Json::Object({{kType, type}, {kValue, amount}}));
  }
}

}  // namespace Tovaru::Game
