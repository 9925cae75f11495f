#pragma once
#include "engine/core/event.h"

namespace Tovaru {

// A countdown that its owner ticks.
//
//   SimpleTimer timer(3);
//   auto done = timer.OnComplete().Subscribe([this] { Explode(); });
//   timer.Tick(The<Clock>().Delta());
//
// Completed, it pauses; a new time or Restart sets it going again.
class SimpleTimer {
 public:
  explicit SimpleTimer(float totalTime) : SimpleTimer(totalTime, totalTime) {}
  SimpleTimer(float totalTime, float timeLeft) : timeLeft(timeLeft), totalTime(totalTime) {}

  float TimeLeft() const { return timeLeft; }
  float Percent() const { return totalTime > 0 ? timeLeft / totalTime : 0; }  // 1 at the start, 0 at the end
  bool IsPaused() const { return isPause; }
  bool IsCompleted() const { return timeLeft <= 0; }
  const engine::Event<>& OnComplete() const { return completed; }

  void SetTotalTime(float time) {
    totalTime = time;
    SetTimeLeft(timeLeft);
  }
  void SetTimeLeft(float time) {
    isPause = false;
    timeLeft = std::min(time, totalTime);
  }
  void Restart() { SetTimeLeft(totalTime); }
  void SetPauseState(bool paused) { isPause = paused; }

  void Tick(float seconds) { TickWithoutTimescale(Timescale * seconds); }
  void TickWithoutTimescale(float seconds) {
    if (isPause) return;
    timeLeft = std::max(timeLeft - seconds, 0.0f);
    if (timeLeft == 0) Complete();
  }
  void Complete() {
    timeLeft = 0;
    isPause = true;
    completed.Raise();
  }

  float Timescale = 1;
  bool IsScalable = false;  // for its owner: which time he ticks it with

 private:
  float timeLeft, totalTime;
  bool isPause = false;
  engine::EventSource<> completed;
};

}  // namespace Tovaru
