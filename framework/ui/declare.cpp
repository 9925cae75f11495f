#include "framework/ui/declare.h"

#include "engine/scene/templates.h"
#include "framework/ui/ads_debug_mode_controller.h"
#include "framework/ui/alert_views.h"
#include "framework/ui/bundler_manager.h"
#include "framework/ui/camera_scaler.h"
#include "framework/ui/graphic_settings.h"
#include "framework/ui/icon_editor.h"
#include "framework/ui/resource_cache.h"
#include "framework/ui/safe_area_elements.h"
#include "framework/ui/scalers.h"
#include "framework/ui/scales.h"

namespace Tovaru::GameCore {

void DeclareCoreUi() {
  engine::ComponentTypes& types = engine::The<engine::ComponentTypes>();
  Features::Alerts::DeclareAlertViews();
  types.Add<Features::DebugMode::AdsDebugModeController>("AdsDebugModeController");
  types.Add<Bundler::BundlerManager>("BundlerManager");
  types.Add<IconEditController>("IconEditController");
  SafeArea::DeclareSafeArea();

  Resolutor::DeclareScaleSelectors();
  engine::The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<Resolutor::GraphicSettings>(
      "GraphicSettings");
  types.Add<Scaling::CoreCache>("CoreCache");
  types.Add<Scaling::GameCache>("GameCache");
  types.Add<Scaling::DpiCanvasScaler>("DpiCanvasScaler");
  types.Add<Scaling::DpiPrefsScaler>("DpiPrefsScaler");
  types.Add<Scaling::SafeAreaCanvasScaler>("SafeAreaCanvasScaler");
  types.Add<Scaling::ImageScaler>("ImageScaler");
  types.Add<Scaling::ScalePreferences>("ScalePreferences");
  types.Add<Scaling::ScaleSetup>("ScaleSetup");
  types.Add<Scaling::OrthographicScaler>("OrthographicScaler");
}

}  // namespace Tovaru::GameCore
