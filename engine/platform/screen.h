#pragma once
#include "engine/core/context.h"
#include "engine/core/event.h"
#include "engine/core/geometry.h"
#include "engine/data/fields.h"

namespace engine {

enum class Orientation : int32_t {
  Unknown,
  Portrait,
  PortraitUpsideDown,
  LandscapeLeft,
  LandscapeRight,
  AutoRotation,
};
inline NameTable<Orientation> EnumNames(Orientation) {
  return {{"portrait", Orientation::Portrait}, {"landscape", Orientation::LandscapeLeft}};
}

// The screen the game is seen on, in pixels with y up. The window tells its size.
class Screen {
 public:
  int32_t Width() const { return width; }
  int32_t Height() const { return height; }
  // Where nothing is hidden by notches and rounded corners.
  Rect SafeArea() const;
  float DotsPerInch() const { return dotsPerInch; }
  engine::Orientation Orientation() const;
  const Event<>& OnChange() const { return changed; }

  void Resize(int32_t width, int32_t height);
  // As if the device had a notch: pixels that are hidden at each edge.
  void SetHiddenEdges(float left, float bottom, float right, float top);
  void SetDotsPerInch(float dots) { dotsPerInch = dots; }

 private:
  int32_t width = 720, height = 1280;
  std::array<float, 4> hidden{};
  float dotsPerInch = 160;
  EventSource<> changed;
};

}  // namespace engine
