#pragma once
#include "game/api/tutorial_triggers.h"

namespace Tovaru::Game {

class UIButton;

// A screen or widget that a step of the tutorial can point into. Asking may change the game.
class ITutorialTarget {
 public:
  virtual ~ITutorialTarget() = default;
  virtual UIButton* GetTriggerTarget(TutorialTriggerKey key) = 0;  // none for a key that it does not know
};

// A screen that behaves differently during some steps.
class ITutorialDataReceiver {
 public:
  virtual ~ITutorialDataReceiver() = default;
  virtual void SetStartEvent(TutorialTriggerKey key) = 0;
  virtual void Reset() = 0;
};

// The tutorial, as screens see it. Found in "core" once the game's scene is loaded.
class ITutorialController {
 public:
  virtual ~ITutorialController() = default;
  virtual bool IsActive() const = 0;  // a lesson is under way
  virtual bool IsTutorialComplete() const = 0;
  virtual void CompleteCurrentEpisode() = 0;  // without a change of screen; the input is free again
};

bool IsTutorialActive();

}  // namespace Tovaru::Game
