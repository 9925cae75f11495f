#pragma once
#include "game/core/saved_state.h"

namespace Tovaru::Game {

class ITimeManager;

// Time in which the player earns more gold. It runs down, also while the game is closed.
class GoldBonusState final : public StateOf<GoldBonusState>, public IOfflineStateTick {
 public:
  std::string Key() const override { return "gld_bns"; }
  bool IsActive() const { return time > 0; }
  void Tick(float seconds) { time = std::max(time - seconds, 0.0); }
  void OfflineTick(float timeOffline) override { Tick(timeOffline); }

  static void Fields(auto& self, auto& field) {
    field("time", self.time);
    field("is_need_open_info", self.isNeedOpenInfo);
    field("is_start_gold_madness", self.isStartGoldMadness);
  }

  double time = 0;                  // seconds left
  bool isNeedOpenInfo = false;      // its screen is to explain the next gold madness
  bool isStartGoldMadness = false;  // that pass has been started
};

class GoldBonusManager {
 public:
  GoldBonusManager(GoldBonusState& state, const ITimeManager& time);

  GoldBonusState& State() const { return state; }
  void AddGoldBonusTime(float seconds);  // to what is left

 private:
  GoldBonusState& state;
  engine::Subscription ticks;
};

}  // namespace Tovaru::Game
