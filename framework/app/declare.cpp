#include "framework/app/declare.h"

#include "engine/scene/templates.h"
#include "foundation/scene_injector.h"
#include "framework/app/root_scene.h"
#include "framework/features/declare.h"
#include "framework/ui/declare.h"

namespace Tovaru::GameCore {

void DeclareFramework() {
  engine::ComponentTypes& types = engine::The<engine::ComponentTypes>();
  types.Add<SceneInjector>("SceneInjector");
  types.Add<GCBehaviour>("GCBehaviour");
  types.Add<CoreCanvasController>("CoreCanvasController");
  DeclareCoreFeatures();
  DeclareCoreUi();
}

}  // namespace Tovaru::GameCore
