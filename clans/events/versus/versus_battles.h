#pragma once
#include "clans/core/results.h"
#include "clans/events/versus/versus_state.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::Clans {

class VersusEvent;

// The attacks on the points of a map. The server lets each begin, the game fights it, and the server is told
// how it ended.
class VersusBattles {
 public:
  VersusBattles(VersusEvent& event, VersusEventState& state) : event(event), state(state) {}

  int64_t LockLeft(int32_t pointId) const;  // seconds; 0 when it may be attacked
  // Over when the game has been handed the battle, or the server has refused it.
  Outcome StartBattle(int32_t pointId, Block<> onEnd = {}, bool canDecreaseEnergy = true);
  engine::Task<> SendBattleFinished(int32_t pointId, std::string battleId, bool win, int32_t score);
  Outcome ConfirmBattleEnd();                     // calls onEnd, and hands the game the data after the battle
  bool LoadBattle() const { return loadBattle; }  // a start waits for the server
  bool BattleStarted() const { return battleStarted; }

  Outcome ReportBattle(Deal deal);

 private:
  VersusEvent& event;
  VersusEventState& state;
  bool loadBattle = false, battleStarted = false;
  Block<> endBattle;
};

}  // namespace Tovaru::Clans
