#pragma once
#include "engine/core/task.h"
#include "foundation/base/keys.h"
#include "foundation/base/rout_args.h"

namespace Tovaru::Game {

// The screens, as far as rules may open them. Found in "core".
class INavigation {
 public:
  virtual ~INavigation() = default;

  // Done when the screen is open. False when the router refused; fails when it cannot be opened.
  virtual engine::Task<bool> Open(RoutKey rout, RoutArgs arguments = {}) = 0;
};

}  // namespace Tovaru::Game
