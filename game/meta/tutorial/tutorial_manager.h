#pragma once
#include "engine/core/event.h"
#include "game/api/tutorial_triggers.h"

namespace Tovaru::Game {

// Through it the game and the overlays speak to the tutorial. When that is over, nobody listens.
class TutorialManager {
 public:
  using IsOffered = void;

  void StartTrigger(TutorialTriggerKey key) { triggered.Raise(key); }
  void ApplyStep() { applied.Raise(); }     // the current step is done
  void CancelStep() { cancelled.Raise(); }  // the player wants no more lessons

  const engine::Event<TutorialTriggerKey>& OnTrigger() const { return triggered; }
  const engine::Event<TutorialTriggerKey>& OnEvent() const { return events; }  // nothing raises it
  const engine::Event<>& OnApplyStep() const { return applied; }
  const engine::Event<>& OnCancelStep() const { return cancelled; }

 private:
  engine::EventSource<TutorialTriggerKey> triggered, events;
  engine::EventSource<> applied, cancelled;
};

}  // namespace Tovaru::Game
