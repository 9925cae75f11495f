#pragma once
#include "engine/core/task.h"

namespace Tovaru::Game {

// The player's profile on the game's server, as the way to the clans needs it. Found in "core", if there is a
// server.
class IPlayerRegistration {
 public:
  virtual ~IPlayerRegistration() = default;
  virtual bool IsRegistered() const = 0;
  virtual engine::Task<> RequestRegistration() = 0;  // done when he has answered; a yes opens the clans
  virtual void UpdatePlayer() = 0;
};

}  // namespace Tovaru::Game
