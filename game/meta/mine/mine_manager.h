#pragma once
#include "game/core/configs/hub_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

class IGBonusUpgradeManager;
class ITimeManager;
class MetaCurrencyManager;
class StorylineState;

class MineState final : public StateOf<MineState>, public IOfflineStateTick {
 public:
  std::string Key() const override { return "mne"; }
  void OfflineTick(float timeOffline) override { accumulatedTick += timeOffline; }

  static void Fields(auto& self, auto& field) {
    field("mnepusaptm", self.pauseAppTime);
    field("mneaccumt", self.accumulatedTick);
    field("mnecurSft", self.softCurrent);
  }

  float softCurrent = 0;       // gold that waits in the mine
  double accumulatedTick = 0;  // seconds that are not paid yet

 private:
  [[maybe_unused]] int64_t pauseAppTime = 0;  // only carried along
};

// The mine makes gold, also while the game is closed, until it is full. Found in "core".
class IMineManager {
 public:
  virtual ~IMineManager() = default;
  virtual const engine::Event<float>& OnRewardsUpdate() const = 0;  // with the gold in it
  virtual const engine::Event<float>& OnMineComplete() const = 0;   // at every payout that does not fit
  virtual float SoftCurrent() const = 0;
  virtual float SoftCurrentMaxCapacity() const = 0;
  virtual float SoftCurrentTickTime() const = 0;  // seconds between two payouts
  virtual float SoftCurrentTickSize() const = 0;  // what such a payout brings
  virtual float TakeReward(bool ads) = 0;  // twice as much for an ad; returns the amount before rounding
  virtual void SetTutorialCapacity() = 0;  // a little gold, for the tutorial to point at
};

class MineManager final : public IMineManager {
 public:
  MineManager(MineState& state, const MiningConfig& config, const StorylineState& storyline,
              const ITimeManager& time);

  const engine::Event<float>& OnRewardsUpdate() const override { return updated; }
  const engine::Event<float>& OnMineComplete() const override { return completed; }
  float SoftCurrent() const override { return state.softCurrent; }
  float SoftCurrentMaxCapacity() const override;
  float SoftCurrentTickTime() const override { return config.softTickSizeTime; }
  float SoftCurrentTickSize() const override;
  float TakeReward(bool ads) override;
  void SetTutorialCapacity() override;

  void AddGold(float value);

 private:
  void OnTick(float seconds);

  MineState& state;
  const LevelData& config;
  const StorylineState& storyline;
  LazyInject<IGBonusUpgradeManager> bonuses;
  LazyInject<MetaCurrencyManager> money;
  bool hasComplained = false;
  engine::EventSource<float> updated, completed;
  engine::Subscription ticks;
};

}  // namespace Tovaru::Game
