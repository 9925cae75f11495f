#pragma once
#include "engine/core/task.h"

namespace Tovaru::GameCore {

// The feature of the consent to tracking, as a game sees it after its start.
class ITrackingPrompt {
 public:
  virtual ~ITrackingPrompt() = default;
  // Asks the player, if that is due. True when tracking is authorized now, or needs no consent here.
  virtual engine::Task<bool> AskForTracking() = 0;
};

}  // namespace Tovaru::GameCore
