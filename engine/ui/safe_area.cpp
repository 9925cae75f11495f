/*
 * Insets a rect by the parts of the screen that the system covers, and marks itself to be arranged
 * again whenever the screen changes.
 */
#include "engine/ui/safe_area.h"

#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"

namespace engine::ui {

void SafeArea::OnActivated() {
  screen = The<Screen>().OnChange().Subscribe([this] { Mark(); });
  Mark();
}

void SafeArea::OnDeactivated() {
  screen.End();
  LayoutDriver::OnDeactivated();
}

void SafeArea::Arrange(Axis) {
  const Canvas* canvas = GetObject().FindAbove<Canvas>();
  // Without a canvas on the screen there are no edges to keep away from, so it covers its parent.
  if (!canvas || canvas->Mode() == CanvasMode::World) return Rect().Fill();
  const Screen& device = The<Screen>();
  const engine::Rect safe = device.SafeArea();
  const Vec2 high = Vec2{float(device.Width()), float(device.Height())} - safe.High();
  // From pixels to canvas units: at a scale factor of 2, 60 covered pixels become an inset of 30.
  const float unit = 1 / canvas->ScaleFactor();
  Rect().SetAnchors({0, 0}, {1, 1});
  Rect().SetOffsetMin({left ? safe.x * unit : 0, bottom ? safe.y * unit : 0});
  Rect().SetOffsetMax({right ? -high.x * unit : 0, top ? -high.y * unit : 0});
}

}  // namespace engine::ui
