#include "framework/ui/widgets/declare.h"

#include "engine/scene/templates.h"
#include "framework/ui/widgets/ads_debug_mode_controller.h"
#include "framework/ui/widgets/icon_editor.h"

namespace Tovaru::GameCore {

void DeclareWidgets() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<Features::DebugMode::AdsDebugModeController>("AdsDebugModeController");
  types.Add<IconEditController>("IconEditController");
}

}  // namespace Tovaru::GameCore
