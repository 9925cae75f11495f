#include "framework/ui/declare.h"

#include "engine/scene/templates.h"
#include "framework/ui/alert_view.h"

namespace Tovaru::GameCore {

void DeclareCoreUi() {
  engine::ComponentTypes& types = engine::The<engine::ComponentTypes>();
  types.Add<Features::Alerts::AlertView>("AlertView");
}

}  // namespace Tovaru::GameCore
