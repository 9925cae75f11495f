#pragma once
#include "engine/core/geometry.h"

namespace engine::paths {

// A ground as a person draws it in a content file:
//
//   { "step": 0.5, "center": [0, 2], "rows": [
//     "........",
//     "..####..",
//     "........" ] }
//
struct GridPlan {
  float step = 1;                 // distance between neighbouring nodes
  Vec2 center;                    // where the middle of the drawing lies
  std::vector<std::string> rows;  // the top one first; only '.' can be walked on

  static void Fields(auto& self, auto& field) {
    field("step", self.step, {.min = 0.01});
    field("center", self.center);
    field("rows", self.rows, {.required = true});
  }
};

// A place that can be walked on.
struct Spot {
  int32_t node = 0;  // index of its node: for one grid always the same
  Vec2 center;       // where that node lies
  Vec2 point;        // the place itself, somewhere around its node
};

struct Circle {
  Vec2 center;
  float radius = 0;
};

// The ground on which agents walk: square cells around nodes, row by row from the lowest left one.
class Grid {
 public:
  Grid() = default;  // no ground at all
  explicit Grid(const GridPlan& plan);
  Grid(int32_t width, int32_t height, float step, Vec2 center, const std::function<bool(Vec2)>& canWalkAt);

  int32_t Width() const { return width; }
  int32_t Height() const { return height; }
  int32_t Count() const { return width * height; }
  Vec2 Center(int32_t node) const { return lowest + Vec2{float(node % width), float(node / width)} * step; }
  bool CanWalk(int32_t node) const { return areas[size_t(node)] != 0; }
  bool CanWalk(int32_t column, int32_t row) const {  // false outside
    return column >= 0 && row >= 0 && column < width && row < height && CanWalk(row * width + column);
  }

  // Nodes of one area can reach each other. 0 is the area of those that cannot be walked on.
  int32_t Area(int32_t node) const { return areas[size_t(node)]; }

  Grid Without(std::span<const Circle> places) const;  // the same ground, but for what is taken

  // The walkable place nearest to a point; of one area if asked. None when there is no ground.
  std::optional<Spot> Nearest(Vec2 point, int32_t area = 0) const;

  // Whether one can walk there in a straight line. Never between two blocked cells that touch at a corner.
  bool IsClear(Vec2 from, Vec2 to) const;

  // Where a step ends: it slides along what is in its way. Who stands off the ground steps freely.
  Vec2 Slide(Vec2 from, Vec2 to) const;

 private:
  void Build(const std::function<bool(int32_t x, int32_t y)>& canWalk);
  void FindAreas();  // of all nodes that can be walked on
  void Flood(int32_t start, int32_t area);
  Vec2 ToCells(Vec2 point) const { return (point - lowest) / step + Vec2{0.5f, 0.5f}; }

  int32_t width = 0;
  int32_t height = 0;
  float step = 1;
  Vec2 lowest;  // the node with index 0
  std::vector<int32_t> areas;
};

}  // namespace engine::paths
