/*
 * Passes the time of each tick to the saved energy, and puts a check before both a battle and a
 * purchase, so that a refused one changes nothing.
 */
#include "game/meta/hell_mode/hell_mode_manager.h"

#include "game/api/battle_flow.h"
#include "game/api/time_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

HellModeManager::HellModeManager(HellModeState& state, const ITimeManager& time)
    : state(state), ticks(time.OnTick().Subscribe([&state](float seconds) { state.Tick(seconds); })) {}

bool HellModeManager::CanStartBattle() const {
  return state.HasEnergyToAttack() && battles && !battles->IsBattle();
}

bool HellModeManager::HellModeBattleStart() {
  if (!CanStartBattle()) return false;
  battles->StartHellModeBattle();  // which takes the energy once it has loaded
  return true;
}

PurchaseCheck HellModeManager::CheckBuyEnergy() const {
  return PurchaseCheck::Of({CurrencyType::Hard, state.Config().energyHardPrice}, *money);
}

bool HellModeManager::BuyEnergy() {
  const PurchaseCheck check = CheckBuyEnergy();
  // Evaluated left to right: the price is taken before the refill, which for anything but an ad
  // cannot be refused.
  return check && money->Buy(check.price, "hell_mode") && state.RestoreEnergy(false);
}

}  // namespace Tovaru::Game
