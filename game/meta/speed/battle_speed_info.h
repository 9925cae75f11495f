#pragma once
#include "engine/data/fields.h"
#include "game/core/configs/battle_reward_config.h"

namespace Tovaru::Game {

// The double speed of battles: whether it is on, and how much of it the player has left.
class BattleSpeedInfo {
 public:
  using IsOffered = void;

  double Timer() const { return timer; }  // seconds
  bool IsActive() const { return isActive; }

  void AddTime(const BattleRewardConfig& config, int32_t package);  // one of those that are sold
  void AddTimeValue(double seconds) { timer += seconds; }
  void TickTimer(float seconds) { timer -= seconds; }
  void ResetTimer() { timer = 0; }
  void SetSpeedState(bool isOn) { isActive = isOn; }

  static void Fields(auto& self, auto& field) {
    field("btl_spd_time", self.timer);
    field("btl_spd_active", self.isActive);
  }

 private:
  double timer = 0;
  bool isActive = false;
};

}  // namespace Tovaru::Game
