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

  void LoadSaveData(const engine::Json& saved);
  engine::Json CreateSaveData() const;

 private:
  double timer = 0;
  bool isActive = false;
};

}  // namespace Tovaru::Game

template <>
struct engine::Codec<Tovaru::Game::BattleSpeedInfo> {
  static void Read(const Json& json, Tovaru::Game::BattleSpeedInfo& value, Reading&) {
    value.LoadSaveData(json);
  }
  static Json Write(const Tovaru::Game::BattleSpeedInfo& value) { return value.CreateSaveData(); }
};
