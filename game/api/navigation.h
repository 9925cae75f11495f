#pragma once
#include <any>

#include "engine/core/task.h"
#include "foundation/base/keys.h"

namespace Tovaru::Game {

// The screens, as far as rules may open them. Found in "core".
class INavigation {
 public:
  using Arguments = std::vector<std::pair<std::string, std::any>>;
  virtual ~INavigation() = default;

  // Done when the screen is open. False when the router refused; fails when it cannot be opened.
  virtual engine::Task<bool> Open(RoutKey rout, Arguments arguments = {}) = 0;
};

}  // namespace Tovaru::Game
