#pragma once
#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Components {

// Counts down to 0 and stays there. It fires nothing: whoever owns it asks.
struct Timer {
  void Init(float total, float left, bool scalable, bool listenerPaused);
  void Tick(float seconds) { timeLeft = std::max(timeLeft - seconds * timescale.value_or(1), 0.0f); }
  void TickWithoutTimescale(float seconds) { timeLeft = std::max(timeLeft - seconds, 0.0f); }
  void Complete() { timeLeft = 0; }
  bool IsCompleted() const { return timeLeft <= 0; }
  float Percent() const { return timeLeft / totalTime; }  // what is left, as a fraction

  float timeLeft = 0;  // seconds
  float totalTime = 0.01f;
  bool isPause = false;
  bool isScalable = true;          // follows the battle's speed; otherwise real time
  bool isListenerPaused = false;   // stands still while the battle is paused, also in real time
  std::optional<float> timescale;  // its own
};

// Seconds that passed between two sessions, for the timers that watch for them.
struct OfflineTick {
  float value = 0;
};
struct OfflineTickObserver {};

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

// Timers of what outlives battles run always, those of battle entities with the battle.
class TimerSystem final : public System {
 public:
  std::string_view Name() const override { return "TimerSystem"; }
  void Run() override;

 private:
  Filter<Timer> timers{Exclude<BattleEntity>()};
  LazyInject<ITimeManager> time;
};

class BattleTimerSystem final : public System {
 public:
  std::string_view Name() const override { return "BattleTimerSystem"; }
  void Run() override;

 private:
  Filter<Timer, BattleEntity> timers;
  LazyInject<ITimeManager> time;
};

class OfflineSystem final : public System {
 public:
  std::string_view Name() const override { return "OfflineSystem"; }
  void Run() override;

 private:
  Filter<OfflineTick> ticks;
  Filter<Timer, OfflineTickObserver> observers;
};

}  // namespace Tovaru::Game::Systems
