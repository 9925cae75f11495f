#pragma once
#include "game/meta/hell_mode/hell_mode_state.h"

namespace Tovaru::Game {

class IBattleFlow;
class ITimeManager;

// Lets the energy of hell mode return, and starts its battles.
class HellModeManager {
 public:
  HellModeManager(HellModeState& state, const ITimeManager& time);

  HellModeState& State() const { return state; }
  bool CanStartBattle() const;  // there is energy, and no battle is on
  bool HellModeBattleStart();

 private:
  HellModeState& state;
  LazyInject<IBattleFlow> battles;
  engine::Subscription ticks;
};

}  // namespace Tovaru::Game
