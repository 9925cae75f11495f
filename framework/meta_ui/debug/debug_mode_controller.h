#pragma once
#include "engine/data/json.h"
#include "engine/scene/component.h"

namespace Tovaru::GameCore::Features::DebugMode {

// A game's own panel on the debug screen.
class DebugModeController : public engine::Component {
 public:
  virtual void Inject(const engine::Json& debugModeData) = 0;  // what the game's adapter has to tell
};

}  // namespace Tovaru::GameCore::Features::DebugMode
