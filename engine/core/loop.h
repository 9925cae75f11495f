#pragma once
#include "engine/core/event.h"

namespace engine {

// The order of a frame. Modules hang their work on a phase; nothing else decides who comes first.
enum class Phase : int32_t {
  Answers,    // what has come in or ended since: replies of servers, sounds
  Input,      // what the player did
  Start,      // start hooks of what was created since
  FixedStep,  // 50 times a scaled second: none, one or several times a frame
  Frame,      // per-frame hooks
  Poses,      // of skeletons
  Work,       // routines and awaited work, in the order in which their waits began
  Tweens,
  Late,        // late hooks
  Cameras,     // where all has come to stand
  Layout,      // runs again after EndOfFrame, for what was changed there
  EndOfFrame,  // waits that need the finished layout
  Draw,
  Free,  // of what was destroyed
  Count,
};

// Runs frames. Between Pause and Resume none runs.
class Loop {
 public:
  // Actions of one phase run in the order in which they were added.
  [[nodiscard]] Subscription On(Phase phase, std::function<void()> action) {
    return phases[size_t(phase)].Subscribe(std::move(action));
  }
  void Step(float seconds);

  // Frames a second at most; 0: as many as the screen shows.
  int FrameRate() const { return frameRate; }
  void SetFrameRate(int perSecond) { frameRate = std::max(0, perSecond); }

  void Pause();
  void Resume();
  bool IsPaused() const { return paused; }
  void Quit();  // the program ends after the current frame
  bool IsQuitting() const { return quitting; }

  const Event<>& OnPause() const { return pauses; }
  const Event<>& OnResume() const { return resumes; }
  const Event<>& OnQuit() const { return quits; }

 private:
  void Run(Phase phase) { phases[size_t(phase)].Raise(); }
  EventSource<> phases[size_t(Phase::Count)];
  EventSource<> pauses, resumes, quits;
  int frameRate = 0;
  bool paused = false;
  bool quitting = false;
};

}  // namespace engine
