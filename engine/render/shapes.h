#pragma once
#include "engine/render/draw_list.h"
#include "engine/render/spans.h"

namespace engine {

// A part of what a draw list shows: a triangle, or the two that make up an upright rectangle.
struct Shape {
  // The one that begins with these indices of the batch, as far as it lies on the target.
  Shape(const DrawList::Batch& batch, const Vertex* corners, std::span<const int> indices,
        const PixelArea& target);

  void Paint(spans::Brush& brush, const PixelArea& part, Pixels& target) const;
  bool HidesAll() const;  // that lies below, as far as it reaches itself

  const DrawList::Batch* batch;
  const Vertex *a, *b, *c;  // from the top down
  bool isRectangle;
  float size = 0;  // twice that of the triangle; below 0 when its corners go the other way round
  PixelArea area;  // the pixels that it may touch
};

}  // namespace engine
