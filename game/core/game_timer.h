#pragma once

namespace Tovaru::Game {

// Waits for a moment of the game's clock, which counts whole seconds and goes on while the game is closed.
// Its owner ticks it.
//
//   GameTimer refill(3600, [this] { Refill(); });
//   bag += time.OnSecondPassed().Subscribe([this] { refill.Tick(); });
//
// It fires once, and is stopped from then on.
class GameTimer {
 public:
  GameTimer(double startTime, double endTime, std::function<void()> onElapsed);
  GameTimer(double delay, std::function<void()> onElapsed);  // from now

  void SetTime(double endTime);  // never before 0.1
  void AddTime(double seconds) { SetTime(endTime + seconds); }
  void Reset() { SetTime(endTime); }
  bool Tick();      // whether it fired
  void Complete();  // it fires at its next tick, unless it is stopped
  void Stop() { stopped = true; }
  void Resume() { stopped = false; }

  float NormalizedProgress() const;  // what is left, from 1 to 0
  int64_t TimerValue() const;        // seconds left
  int64_t CountdownValue() const;    // seconds gone by

 private:
  std::function<void()> callback;
  double startTime, endTime = 0;
  bool stopped = false;
};

}  // namespace Tovaru::Game
