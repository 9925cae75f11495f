#pragma once
#include "foundation/base/app_events.h"
#include "foundation/base/di.h"
#include "game/api/battle_flow.h"
#include "game/api/time_manager.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// The game's time: frames, seconds, and the speed of the battle, which is the time scale of the whole engine.
class TimeManager final : public ITimeManager, public engine::Referable {
 public:
  explicit TimeManager(const TimeState& state);

  // The game goes on. Whatever time its start has taken until now counts like that of a pause.
  void Begin();
  void Tick(float scaledSeconds);  // once a frame, before the entity world
  void FixedTick();                // once a fixed step

  const engine::Event<float>& OnTick() const override { return ticks; }
  const engine::Event<float>& OnScaledTick() const { return scaledTicks; }
  const engine::Event<float>& OnFixedTick() const { return fixedTicks; }
  const engine::Event<>& OnSecondPassed() const override { return seconds; }
  const engine::Event<>& OnHubSecond() const override { return hubSeconds; }
  const engine::Event<float>& OnTimeScaleChanged() const { return scaleChanges; }
  const engine::Event<float>& OnTimeScaleChangedAsync() const override { return lateScaleChanges; }
  // After a resume: how long it lasted.
  const engine::Event<int64_t>& OnAppPauseTick() const { return pauses; }
  const engine::Event<bool>& OnOffset() const { return offsets; }  // enemies wait while there is one

  float DeltaTime() const override { return deltaTime; }
  float ScaledDeltaTime() const override { return scaledDeltaTime; }
  int64_t AppPauseAppTime() const { return pausedSeconds; }
  int64_t OfflineTime() const override { return state.OfflineTime() + startSeconds; }

  float TimeScale() const override;
  void SetTimeScale(float scale);  // 0 pauses the battle
  void SetCustomTimeScale(float scale);
  void ResetCustomTimeScale() { SetCustomTimeScale(kNoCustomScale); }
  float TimeScaleOffset() const { return offset; }
  void SetTimeScaleOffset(float value, bool isScaledByTimeScale) override;
  void ResetTimeScaleOffset() { SetTimeScaleOffset(0, true); }

 private:
  static constexpr float kNoCustomScale = -1;
  void ApplyTimeScale();
  void TellLateListeners();
  void TellHubSecond(float realSeconds);

  const TimeState& state;
  float deltaTime = 0, scaledDeltaTime = 0;
  float missedSeconds = 0;  // those of a pause that no frame has told yet
  float timeScale = 0, customTimeScale = kNoCustomScale;
  float offset = 0;
  bool isScaledOffset = true;
  float minDeltaTime;  // the shortest frame so far
  float secondTimer = 1, hubSecondTimer = 0;
  int32_t ticksUntilLate = 0;  // 0: nothing to tell
  bool afterPause = false;
  const int64_t madeAt;      // in total time, when the states learnt how long the player was away
  int64_t startSeconds = 0;  // from then on, until the game went on
  int64_t totalTimeCache = 0, pausedSeconds = 0;

  engine::EventSource<float> ticks, scaledTicks, fixedTicks, scaleChanges, lateScaleChanges;
  engine::EventSource<> seconds, hubSeconds;
  engine::EventSource<int64_t> pauses;
  engine::EventSource<bool> offsets;
  LazyInject<IBattleFlow> battles;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
