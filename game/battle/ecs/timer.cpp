/*
 * Takes the passed seconds off all running timers, and off watching timers the seconds of an
 * offline tick. Both clock systems share one loop and differ in their filters alone. An offline
 * tick is marked for destruction once it has been handed out.
 */
#include "game/battle/ecs/timer.h"

#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Components {

void Timer::Init(float total, float left, bool scalable, bool listenerPaused) {
  // Keeps Percent from dividing by 0. The time left is not cut to the total.
  totalTime = std::max(total, 0.01f);
  timeLeft = left;
  isScalable = scalable;
  isListenerPaused = listenerPaused;
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

namespace {

template <class Timers>
void TickAll(const Timers& timers, const ITimeManager& time) {
  const float real = time.DeltaTime();
  const float scaled = time.ScaledDeltaTime();
  const bool isPaused = time.TimeScale() == 0;
  for (auto entity : timers) {
    Timer& timer = entity.template Get<Timer>();
    if (timer.isPause || (isPaused && timer.isListenerPaused)) continue;
    timer.Tick(timer.isScalable ? scaled : real);
  }
}

}  // namespace

void TimerSystem::Run() { TickAll(timers, *time.operator->()); }
void BattleTimerSystem::Run() { TickAll(timers, *time.operator->()); }

void OfflineSystem::Run() {
  for (auto tick : ticks) {
    for (auto timer : observers) timer.Get<Timer>().TickWithoutTimescale(tick.Get<OfflineTick>().value);
    tick.Add<Destroy>();
  }
}

}  // namespace Tovaru::Game::Systems
