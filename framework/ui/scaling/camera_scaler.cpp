/*
 * Works out how many pixels a unit takes and sizes a camera to match. The width-or-height decision
 * travels through the shared ScreenMatch: ScalePreferences writes it, ScaleSetup copies it to its
 * neighbours once, and OrthographicScaler then applies it anew each frame. So the preferences must
 * be created before the setup.
 */
#include "framework/ui/scaling/camera_scaler.h"

#include "engine/platform/screen.h"
#include "engine/render/window.h"
#include "engine/scene/object.h"
#include "engine/ui/canvas.h"

using engine::The;
using engine::Vec2;

namespace Tovaru::GameCore::Scaling {

static Vec2 WindowSize() {
  const engine::Window& window = The<engine::Window>();
  return {float(window.Width()), float(window.Height())};
}

void ScalePreferences::OnCreated() {
  const Vec2 size = WindowSize();
  const float threshold = simpleCompare ? pref.y / pref.x : switchRatio;
  The<ScreenMatch>().matchWidthOrHeight = size.y / size.x > threshold ? lessMatchValue : greaterMatchValue;
}

void ScaleSetup::OnCreated() {
  const float match = The<ScreenMatch>().matchWidthOrHeight;
  if (auto* canvas = GetObject().Find<engine::ui::Canvas>())
    canvas->SetReference(canvas->ReferenceSize(), match);
  if (auto* camera = GetObject().Find<OrthographicScaler>()) camera->matchWidthOrHeight = match;
  Destroy();
}

// ---- Cameras ----

Vec2 OrthographicScaler::ScreenSize() const { return WindowSize() / ScreenScale(); }

void OrthographicScaler::OnCreated() {
  // Comes first because ScreenSize() divides by the scale that Handle() stores.
  Handle();
  if (!centerizePosition) return;
  const Vec2 centre = ScreenSize() / 2;
  GetObject().SetLocalPosition({centre, GetObject().LocalPosition().z});
}

void OrthographicScaler::OnDeactivated() { Show(1, 100); }

void OrthographicScaler::Handle() {
  constexpr float kUnitsPerInch[] = {2.54f, 25.4f, 1, 72, 6};
  switch (uiScaleMode) {
    case ScaleMode::ConstantPixelSize:
      return Show(scaleFactor, referencePixelsPerUnit);
    case ScaleMode::ScaleWithScreenSize:
      return Show(ScaleWithScreen(), referencePixelsPerUnit);
    case ScaleMode::ConstantPhysicalSize: {
      // With 96 dots per inch and points, the scale is 96 / 72 = 1.33 and the pixels per unit 72 *
      // 100 / 96 = 75, so ScreenScale() is 100.
      const float dots = The<engine::Screen>().DotsPerInch();
      const float units = kUnitsPerInch[std::clamp(int32_t(physicalUnit), 0, 4)];
      return Show((dots > 0 ? dots : fallbackScreenDPI) / units,
                  units * referencePixelsPerUnit / defaultSpriteDPI);
    }
  }
}

float OrthographicScaler::ScaleWithScreen() const {
  const Vec2 size = WindowSize();
  const float byWidth = size.x / referenceResolution.x, byHeight = size.y / referenceResolution.y;
  if (screenMatchMode == ScreenMatchMode::Expand) return std::min(byWidth, byHeight);
  if (screenMatchMode == ScreenMatchMode::Shrink) return std::max(byWidth, byHeight);
  // Blending logarithms treats doubling and halving alike: factors 4 and 1 at an even share give
  // 2, where a plain average gives 2.5.
  const float share = engine::Clamp01(matchWidthOrHeight);
  return std::exp2(engine::Lerp(std::log2(byWidth), std::log2(byHeight), share));
}

void OrthographicScaler::Show(float nextScale, float nextPixelsPerUnit) {
  scale = nextScale;
  pixelsPerUnit = nextPixelsPerUnit;
  // The size is half the visible height in units: a window 600 high at scale 2 gives 150.
  if (auto* camera = GetObject().Find<engine::Camera>()) camera->SetSize(WindowSize().y / (2 * scale));
}

}  // namespace Tovaru::GameCore::Scaling
