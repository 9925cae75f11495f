/*
 * Registers three component types by name, then calls the declare functions of the framework's
 * areas, so that content can refer to what they add.
 */
#include "framework/app/declare.h"

#include "engine/scene/templates.h"
#include "foundation/base/scene_injector.h"
#include "framework/alerts/declare.h"
#include "framework/analytics/declare.h"
#include "framework/app/root_scene.h"
#include "framework/backend/declare.h"
#include "framework/device/declare.h"
#include "framework/localization/declare.h"
#include "framework/meta_ui/declare.h"
#include "framework/save/declare.h"
#include "framework/time/declare.h"
#include "framework/ui/declare.h"

namespace Tovaru::GameCore {

void DeclareFramework() {
  engine::ComponentTypes& types = engine::The<engine::ComponentTypes>();
  // The string is the registered name, whatever the C++ class is called: the class can be renamed
  // freely, but a new string no longer matches content written with the old one.
  types.Add<SceneInjector>("SceneInjector");
  types.Add<GCBehaviour>("GCBehaviour");
  types.Add<CoreCanvasController>("CoreCanvasController");
  DeclareAlerts();
  DeclareDevice();
  DeclareLocalization();
  DeclareSave();
  DeclareTime();
  DeclareCoreUi();
  DeclareBackend();
  DeclareAnalytics();
  DeclareMetaUi();
}

}  // namespace Tovaru::GameCore
