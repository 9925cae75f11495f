#include "game/meta/currencies/battle_currency_manager.h"

#include "game/core/configs/hub_config.h"

namespace Tovaru::Game {

void BattleCurrencyManager::Init(std::shared_ptr<BattleCurrenciesInfo> next) {
  info = std::move(next);
  info->SetCurrency(CurrencyType::Battle, config.GetStartBattleCurrency(CurrencyType::Battle));
}

}  // namespace Tovaru::Game
