/*
 * Compares a clock of whole seconds with endTime whenever the owner calls Tick; nothing runs in
 * between.
 */
#include "game/core/game_timer.h"

#include "engine/core/numbers.h"
#include "framework/time/time_module.h"

namespace Tovaru::Game {

static double Now() { return double(engine::The<Chronometer::TimeModule>().TotalTime()); }

GameTimer::GameTimer(double startTime, double endTime, std::function<void()> onElapsed)
    : callback(std::move(onElapsed)), startTime(startTime) {
  SetTime(endTime);
}

GameTimer::GameTimer(double delay, std::function<void()> onElapsed)
    : GameTimer(Now(), Now() + delay, std::move(onElapsed)) {}

void GameTimer::SetTime(double time) {
  // The lower bound keeps an end of 0 from being due while the clock still reads 0.
  endTime = std::clamp(time, double(0.1f), std::numeric_limits<double>::max());
}

bool GameTimer::Tick() {
  if (stopped || Now() < endTime) return false;
  // Set before the callback runs, so that the callback can call Resume for another round.
  stopped = true;
  const auto told = callback;  // it may end the timer
  if (told) told();
  return true;
}

void GameTimer::Complete() { endTime = Now(); }

float GameTimer::NormalizedProgress() const {
  if (endTime <= startTime) return 0;
  // With start 0, end 4 and the clock at 1 this is 1 - 1/4 = 0.75.
  return float(std::clamp(1 - (Now() - startTime) / (endTime - startTime), 0.0, 1.0));
}

// An end near the largest double exceeds int64_t, hence the cap.
int64_t GameTimer::TimerValue() const { return engine::Saturate<int64_t>(std::max(0.0, endTime - Now())); }
int64_t GameTimer::CountdownValue() const {
  return engine::Saturate<int64_t>(std::max(0.0, Now() - startTime));
}

}  // namespace Tovaru::Game
