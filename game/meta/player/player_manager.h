#pragma once
#include "foundation/base/callbacks.h"

namespace Tovaru::Game {

// The player as the game's server knows him. He can play without a profile there.
class PlayerManager {
 public:
  const std::string& PlayerId() const { return id; }
  AsyncResult ValidatePlayer() const;  // fails as long as nobody can say what time it is

 private:
  std::string id;
};

}  // namespace Tovaru::Game
