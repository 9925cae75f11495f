/*
 * Runs one frame as a fixed row of phases, and tells listeners of a pause, resume or quit once per
 * change.
 */
#include "engine/core/loop.h"

#include "engine/core/clock.h"
#include "engine/core/context.h"

namespace engine {

void Loop::Step(float seconds) {
  // Looked at only here: a pause from within a phase lets the frame finish.
  if (paused) return;
  Clock& clock = The<Clock>();
  clock.BeginFrame(seconds);
  Run(Phase::Answers);
  Run(Phase::Input);
  Run(Phase::Start);
  for (int steps = clock.TakeFixedSteps(); steps > 0; --steps) Run(Phase::FixedStep);
  Run(Phase::Frame);
  Run(Phase::Poses);
  Run(Phase::Work);
  Run(Phase::Tweens);
  Run(Phase::Late);
  Run(Phase::Cameras);
  Run(Phase::Layout);
  Run(Phase::EndOfFrame);
  Run(Phase::Layout);
  Run(Phase::Draw);
  Run(Phase::Free);
}

void Loop::Pause() {
  // The flag is set before listeners hear of it, so a second Pause from one of them does nothing.
  if (std::exchange(paused, true)) return;
  pauses.Raise();
}

void Loop::Resume() {
  if (!std::exchange(paused, false)) return;
  resumes.Raise();
}

void Loop::Quit() {
  if (std::exchange(quitting, true)) return;
  quits.Raise();
}

}  // namespace engine
