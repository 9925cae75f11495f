/*
 * Turns the engine's frames and fixed steps into the game's time signals, and sets the speed of
 * the engine's clock. Tick reports real time, with the seconds missed in pauses, apart from scaled
 * time. The setters of the speed all end in ApplyTimeScale, which sets the clock, tells listeners
 * at once and starts the countdown for the late ones.
 */
#include "game/core/time_manager.h"

#include "engine/core/clock.h"
#include "foundation/base/logger.h"
#include "framework/time/time_module.h"

namespace Tovaru::Game {

namespace {
int64_t TotalTime() { return The<Chronometer::TimeModule>().TotalTime(); }
constexpr float kShortestFramesPerStep = 7;  // a slowed battle still moves in steps of this many frames
}  // namespace

TimeManager::TimeManager(const TimeState& state)
    : state(state), minDeltaTime(The<engine::Clock>().UnscaledDelta()), madeAt(TotalTime()) {
  bag += DI::Offer<ITimeManager>(this);
  bag += The<AppEvents>().OnResume(AppEventPriority::LocalNotification, [this] { afterPause = true; });
  bag += The<Chronometer::TimeModule>().Ticked().Subscribe([this](const auto& tick) {
    if (tick.OfflineTick) missedSeconds += float(tick.DeltaSeconds);
  });
}

void TimeManager::Begin() {
  startSeconds = TotalTime() - madeAt;
  // Assigned, not added: the whole span since madeAt takes the place of what offline ticks have
  // collected so far.
  missedSeconds = float(startSeconds);
}

// A custom scale of 0 or more replaces the base, yet a scaled offset and the floor still follow
// timeScale: base 2, custom 1 and a scaled offset of 0.5 give 1 + 0.5 * 2 = 2.
float TimeManager::TimeScale() const {
  const float value = customTimeScale >= 0 ? customTimeScale : timeScale;
  const float added = isScaledOffset ? offset * timeScale : offset;
  const float floor = timeScale == 0 ? 0 : kShortestFramesPerStep * minDeltaTime;
  return std::max(value + added, floor);
}

void TimeManager::SetTimeScale(float scale) {
  timeScale = scale;
  ApplyTimeScale();
}

void TimeManager::SetCustomTimeScale(float scale) {
  customTimeScale = scale;
  ApplyTimeScale();
}

void TimeManager::SetTimeScaleOffset(float value, bool isScaledByTimeScale) {
  offset = value;
  isScaledOffset = isScaledByTimeScale;
  // Raised while the engine's clock still runs at the old speed.
  offsets.Raise(offset != 0);
  ApplyTimeScale();
}

void TimeManager::ApplyTimeScale() {
  The<engine::Clock>().SetTimeScale(TimeScale());
  scaleChanges.Raise(TimeScale());
  ticksUntilLate = 2;
}

void TimeManager::TellLateListeners() {
  if (ticksUntilLate > 0 && --ticksUntilLate == 0) lateScaleChanges.Raise(deltaTime);
}

void TimeManager::Tick(float scaledSeconds) {
  deltaTime = The<engine::Clock>().UnscaledDelta();
  scaledDeltaTime = scaledSeconds;
  secondTimer -= scaledSeconds;
  minDeltaTime = std::min(minDeltaTime, deltaTime);
  TellLateListeners();
  // A window that others cover may be drawn only once a second, and yet the player's time passes.
  const float realSeconds = The<engine::Clock>().WholeDelta() + std::exchange(missedSeconds, 0.0f);
  ticks.Raise(realSeconds);
  TellHubSecond(realSeconds);
  scaledTicks.Raise(scaledDeltaTime);
  if (secondTimer >= 0) return;
  secondTimer = 1;
  seconds.Raise();
}

// Outside the hub the timer rests at 0, so the first frame inside signals at once, and later
// signals are at least a real second apart.
void TimeManager::TellHubSecond(float realSeconds) {
  const bool isInHub = battles && (battles->IsLocationOpen() || battles->IsHubChanging());
  hubSecondTimer = isInHub ? hubSecondTimer - realSeconds : 0;
  if (!isInHub || hubSecondTimer > 0) return;
  hubSecondTimer = 1;
  hubSeconds.Raise();
}

void TimeManager::FixedTick() {
  fixedTicks.Raise(engine::Clock::kFixedStep);
  if (std::exchange(afterPause, false)) {
    const int64_t gap = TotalTime() - totalTimeCache;
    pausedSeconds += gap;
    pauses.Raise(gap);
    DebugUtils::Log("TimeManager", "AppPauseAppTime: " + std::to_string(pausedSeconds));
  }
  // Brought up to date only after the gap is taken: with 100 stored before the pause and 130 at
  // the first step after it, the gap is 30.
  totalTimeCache = TotalTime();
}

}  // namespace Tovaru::Game
