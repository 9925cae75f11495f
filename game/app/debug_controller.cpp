/*
 * Keeps the debug panel's console switch and the framework's debug mode feature in step.
 */
#include "game/app/debug_controller.h"

#include "framework/core/tqgc.h"
#include "framework/meta_ui/debug/debug_mode_feature.h"

namespace Tovaru::Game {

void DebugController::Inject(const engine::Json&) {
  auto* debugMode = FindThe<GameCore::Features::DebugMode::DebugModeFeature>();
  // Set silently and before subscribing, so that showing the present state is not written back as
  // a change.
  consoleSwitch->SetOnSilently(debugMode->DebugConsoleEnabled());
  bag +=
      consoleSwitch->OnChanged().Subscribe([debugMode](bool on) { debugMode->SetDebugConsoleEnabled(on); });
}

}  // namespace Tovaru::Game
