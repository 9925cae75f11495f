/*
 * Enters the scaling types into the engine's tables under fixed names: the scale selectors, the
 * graphic settings and then the components. It creates none of them, and has to run before one is
 * looked up by name.
 */
#include "framework/ui/scaling/declare.h"

#include "engine/scene/templates.h"
#include "framework/ui/scaling/camera_scaler.h"
#include "framework/ui/scaling/graphic_settings.h"
#include "framework/ui/scaling/resource_cache.h"
#include "framework/ui/scaling/scalers.h"
#include "framework/ui/scaling/scales.h"

namespace Tovaru::GameCore {

void DeclareScaling() {
  Resolutor::DeclareScaleSelectors();
  // Derives from BaseConfig and is no component, so it goes into the table of configs.
  engine::The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<Resolutor::GraphicSettings>(
      "GraphicSettings");
  auto& types = engine::The<engine::ComponentTypes>();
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
