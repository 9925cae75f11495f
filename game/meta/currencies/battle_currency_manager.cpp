#include "game/meta/currencies/battle_currency_manager.h"

#include "game/core/configs/hub_config.h"

namespace Tovaru::Game {

void BattleCurrencyManager::Init(std::shared_ptr<CurrencyAmounts> next) {
  amounts = std::move(next);
  SetCurrency(CurrencyType::Battle, config.GetStartBattleCurrency(CurrencyType::Battle));
}

}  // namespace Tovaru::Game
