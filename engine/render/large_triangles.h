#pragma once
#include "engine/render/draw_list.h"

namespace engine {

// The software renderer loses count, and reads beyond the texture, in triangles that are large on the screen
// as well as in their texture. This cuts them along a grid of pixels. Small ones stay as they are.
class TriangleCutter {
 public:
  void Cut(std::span<const Vertex> corners, std::span<const int> triangles, Vec2 target);
  const std::vector<Vertex>& Vertices() const { return vertices; }
  const std::vector<int>& Indices() const { return indices; }

 private:
  using Shape = std::vector<Vertex>;  // convex
  void Add(const Shape& shape);
  Vec2 target;
  std::vector<Vertex> vertices;
  std::vector<int> indices;
};

}  // namespace engine
