#pragma once
#include "engine/scene/component.h"

namespace Tovaru::Game {

// One of the controllers of the game's scene. The battle's controller calls Init on each of them, once, when
// all of them exist.
class BaseController : public engine::Component {
 public:
  virtual void Init() {}
};

}  // namespace Tovaru::Game
