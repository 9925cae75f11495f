/*
 * Keeps the size of the screen and its hidden edges, derives the safe area and orientation from
 * them, and raises an event on changes.
 */
#include "engine/platform/screen.h"

namespace engine {

Rect Screen::SafeArea() const {
  // With a width of 720, 30 hidden on the left and 40 on the right leave 650.
  const auto [left, bottom, right, top] = hidden;
  return {left, bottom, std::max(0.0f, float(width) - left - right),
          std::max(0.0f, float(height) - bottom - top)};
}

Orientation Screen::Orientation() const {
  return width > height ? engine::Orientation::LandscapeLeft : engine::Orientation::Portrait;
}

void Screen::Resize(int32_t newWidth, int32_t newHeight) {
  if (newWidth == width && newHeight == height) return;
  width = newWidth;
  height = newHeight;
  changed.Raise();
}

void Screen::SetHiddenEdges(float left, float bottom, float right, float top) {
  hidden = {left, bottom, right, top};
  changed.Raise();
}

}  // namespace engine
