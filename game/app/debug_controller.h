#pragma once
#include "engine/ui/toggle.h"
#include "framework/meta_ui/debug/debug_mode_controller.h"

namespace Tovaru::Game {

// This game's panel on the debug screen: the switch of the log console. Its cheats have a screen in the hub.
class DebugController final : public GameCore::Features::DebugMode::DebugModeController {
 public:
  void Inject(const engine::Json& debugModeData) override;

  static void Fields(auto& self, auto& field) { field("consoleSwitch", self.consoleSwitch); }

 private:
  engine::Ref<engine::ui::Toggle> consoleSwitch;
};

}  // namespace Tovaru::Game
