#pragma once

namespace Tovaru::Game {

// The tutorial, for a control that finishes its own lesson. Found in "core", if there is one.
class ITutorialEpisodes {
 public:
  virtual ~ITutorialEpisodes() = default;
  virtual bool IsTutorialComplete() const = 0;
  virtual void CompleteCurrentEpisode() = 0;  // without a change of screen; the input is free again
};

}  // namespace Tovaru::Game
