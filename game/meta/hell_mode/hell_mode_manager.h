#pragma once
#include "game/meta/currencies/purchase.h"
#include "game/meta/hell_mode/hell_mode_state.h"

namespace Tovaru::Game {

class IBattleFlow;
class ITimeManager;
class MetaCurrencyManager;

// Lets the energy of hell mode return, sells it, and starts its battles.
class HellModeManager {
 public:
  HellModeManager(HellModeState& state, const ITimeManager& time);

  HellModeState& State() const { return state; }
  bool CanStartBattle() const;  // there is energy, and no battle is on
  bool HellModeBattleStart();

  PurchaseCheck CheckBuyEnergy() const;  // all of it, for crystals
  bool BuyEnergy();

 private:
  HellModeState& state;
  LazyInject<IBattleFlow> battles;
  LazyInject<MetaCurrencyManager> money;
  engine::Subscription ticks;
};

}  // namespace Tovaru::Game
