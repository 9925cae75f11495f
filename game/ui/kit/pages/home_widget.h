#pragma once
#include "engine/core/event.h"

namespace Tovaru::Game {

// A component that stands anywhere on the home page and looks after itself, also while its object is off.
class IHomeWidget {
 public:
  virtual ~IHomeWidget() = default;
  // Each time the page is wired. Its bag ends when it hides, and before it is wired anew.
  virtual void InitOnHome(engine::Bag& disp) = 0;
  virtual void DisableOnHome() {}  // just before that bag ends; it may come twice
};

}  // namespace Tovaru::Game
