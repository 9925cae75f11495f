#pragma once
#include "framework/meta_ui/debug/debug_mode_controller.h"

namespace Tovaru::Game {

// The framework's tools are all that this game needs on the debug screen, so its panel shows no data.
class DebugController final : public GameCore::Features::DebugMode::DebugModeController {
 public:
  void Inject(const engine::Json&) override {}
};

}  // namespace Tovaru::Game
