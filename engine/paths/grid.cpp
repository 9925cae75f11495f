/*
 * Builds a walkable ground out of square cells and answers where its nearest free place is,
 * whether a straight line is clear and where a blocked step ends. Both constructors go through
 * Build, which fixes the position of node 0, marks each cell as 0 or 1 and then lets flood fills
 * replace the marks with area numbers. The queries work in cell units, where cell x covers x up to
 * x + 1, so flooring a coordinate gives its cell.
 */
#include "engine/paths/grid.h"

namespace engine::paths {

namespace {

constexpr float kFar = 1e6f;          // in cells; keeps wild points within what an integer holds
constexpr float kOffTheEdge = 1e-3f;  // in cells; a point on the very edge might count to the neighbour

// Rounding down rather than towards zero puts -0.2 into cell -1, outside the grid. A NaN comes out
// of fmax as -kFar and so never reaches the integer cast.
int32_t CellOf(float at) { return int32_t(std::floor(std::fmin(std::fmax(at, -kFar), kFar))); }

int32_t WidthOf(const GridPlan& plan) {
  size_t width = 0;
  for (const std::string& row : plan.rows) width = std::max(width, row.size());
  return int32_t(width);
}

}  // namespace

Grid::Grid(const GridPlan& plan)
    : width(WidthOf(plan)), height(int32_t(plan.rows.size())), step(plan.step), lowest(plan.center) {
  Build([&](int32_t x, int32_t y) {
    const std::string& row = plan.rows[size_t(height - 1 - y)];
    return size_t(x) < row.size() && row[size_t(x)] == '.';
  });
}

Grid::Grid(int32_t width, int32_t height, float step, Vec2 center, const std::function<bool(Vec2)>& canWalkAt)
    : width(width), height(height), step(step), lowest(center) {
  Build([&](int32_t x, int32_t y) { return canWalkAt(Center(y * this->width + x)); });
}

void Grid::Build(const std::function<bool(int32_t x, int32_t y)>& canWalk) {
  if (!(step > 0)) throw std::invalid_argument("The step of a path grid must be above 0");
  // Until here `lowest` held the center. It must become node 0 before canWalk runs, as one
  // constructor asks Center() from there. With 3 columns, step 0.5 and center 10, x becomes 10 - 2
  // * 0.25 = 9.5.
  lowest -= Vec2{float(width - 1), float(height - 1)} * (step / 2);
  areas.resize(size_t(Count()));
  for (int32_t node = 0; node < Count(); ++node) {
    areas[size_t(node)] = canWalk(node % width, node / width);
  }
  FindAreas();
}

void Grid::FindAreas() {
  constexpr int32_t kNoAreaYet = -1;
  for (int32_t& area : areas) area = area == 0 ? 0 : kNoAreaYet;
  int32_t area = 0;
  for (int32_t node = 0; node < Count(); ++node) {
    if (areas[size_t(node)] == kNoAreaYet) Flood(node, ++area);
  }
}

void Grid::Flood(int32_t start, int32_t area) {
  std::vector<int32_t> open{start};
  areas[size_t(start)] = area;
  while (!open.empty()) {
    const int32_t x = open.back() % width, y = open.back() / width;
    open.pop_back();
    for (auto [nextX, nextY] : {std::pair{x - 1, y}, {x + 1, y}, {x, y - 1}, {x, y + 1}}) {
      const int32_t next = nextY * width + nextX;
      if (!CanWalk(nextX, nextY) || Area(next) == area) continue;
      // Marked when pushed, not when popped, so no cell is put on the list twice.
      areas[size_t(next)] = area;
      open.push_back(next);
    }
  }
}

Grid Grid::Without(std::span<const Circle> places) const {
  Grid left = *this;
  for (const auto& [center, radius] : places) {
    const Vec2 low = ToCells(center - Vec2{radius, radius}), high = ToCells(center + Vec2{radius, radius});
    for (int32_t y = std::max(CellOf(low.y), 0); y <= std::min(CellOf(high.y), height - 1); ++y) {
      for (int32_t x = std::max(CellOf(low.x), 0); x <= std::min(CellOf(high.x), width - 1); ++x) {
        const int32_t node = y * width + x;
        if (Distance(Center(node), center) < radius) left.areas[size_t(node)] = 0;
      }
    }
  }
  // Taking cells away can cut an area in two, and whoever searches relies on one number meaning
  // one connected piece.
  left.FindAreas();
  return left;
}

std::optional<Spot> Grid::Nearest(Vec2 point, int32_t area) const {
  if (Count() == 0 || !std::isfinite(point.x) || !std::isfinite(point.y)) return std::nullopt;
  const Vec2 at = ToCells(point);
  const int32_t middleX = std::clamp(CellOf(at.x), 0, width - 1);
  const int32_t middleY = std::clamp(CellOf(at.y), 0, height - 1);
  const Vec2 inside{std::clamp(at.x, 0.0f, float(width)), std::clamp(at.y, 0.0f, float(height))};
  const float outside = (at - inside).LengthSquared();

  int32_t best = -1;
  Vec2 bestPoint;
  std::pair bestDistance{0.0f, 0.0f};  // to the cell, and among equals to its middle
  auto consider = [&](int32_t x, int32_t y) {
    if (!CanWalk(x, y) || (area != 0 && Area(y * width + x) != area)) return;
    const Vec2 low{float(x), float(y)};
    const Vec2 nearest{std::clamp(at.x, low.x, low.x + 1), std::clamp(at.y, low.y, low.y + 1)};
    const std::pair distance{(nearest - at).LengthSquared(), (low + Vec2{0.5f, 0.5f} - at).LengthSquared()};
    if (best >= 0 && distance >= bestDistance) return;
    best = y * width + x;
    bestPoint = nearest;
    bestDistance = distance;
  };

  // Square rings around the point, until none further out can be nearer.
  for (int32_t ring = 0; ring < std::max(width, height); ++ring) {
    // Cells in ring 3 lie at least 2 cells from any point in the middle cell. For a point outside
    // the grid the squared way to the edge comes on top, so the sum is never more than the true
    // squared distance.
    const float gap = float(std::max(0, ring - 1));
    if (best >= 0 && outside + gap * gap >= bestDistance.first) break;
    for (int32_t y = middleY - ring; y <= middleY + ring; ++y) {
      const bool isEdge = y == middleY - ring || y == middleY + ring;
      // Rows between the top and bottom of the ring visit just its two ends. Ring 0 counts as an
      // edge, which keeps the stride from being 0.
      for (int32_t x = middleX - ring; x <= middleX + ring; x += isEdge ? 1 : 2 * ring) consider(x, y);
    }
  }
  if (best < 0) return std::nullopt;
  const Vec2 center = Center(best);
  if (bestDistance.first == 0) return Spot{best, center, point};
  const Vec2 fromCenter = bestPoint - Vec2{float(best % width), float(best / width)} - Vec2{0.5f, 0.5f};
  // Drawn in slightly towards the middle, an offset of 0.5 becoming 0.499, so that the point falls
  // into this cell when it is asked about again.
  return Spot{best, center, center + fromCenter * (step * (1 - 2 * kOffTheEdge))};
}

bool Grid::IsClear(Vec2 from, Vec2 to) const {
  const Vec2 start = ToCells(from), end = ToCells(to);
  int32_t x = CellOf(start.x), y = CellOf(start.y);
  const int32_t endX = CellOf(end.x), endY = CellOf(end.y);
  if (!CanWalk(x, y) || !CanWalk(endX, endY)) return false;

  const int32_t stepX = endX > x ? 1 : -1, stepY = endY > y ? 1 : -1;
  int32_t leftX = std::abs(endX - x), leftY = std::abs(endY - y);
  const Vec2 way{std::abs(end.x - start.x), std::abs(end.y - start.y)};
  // How far along the line the next column and the next row begin, both measured in way.x * way.y.
  float nextX = (stepX > 0 ? float(x + 1) - start.x : start.x - float(x)) * way.y;
  float nextY = (stepY > 0 ? float(y + 1) - start.y : start.y - float(y)) * way.x;
  while (leftX > 0 || leftY > 0) {
    const bool intoColumn = leftY == 0 || (leftX > 0 && nextX <= nextY);
    const bool intoRow = leftX == 0 || (leftY > 0 && nextY <= nextX);
    // Both are true when the line meets a corner exactly; then both cells beside the corner must
    // be free, not just the one across.
    if (intoColumn && intoRow && (!CanWalk(x + stepX, y) || !CanWalk(x, y + stepY))) return false;
    if (intoColumn) x += stepX, --leftX, nextX += way.y;
    if (intoRow) y += stepY, --leftY, nextY += way.x;
    if (!CanWalk(x, y)) return false;
  }
  return true;
}

// Tries the whole step, then its x part, then its y part, and stays put if none is clear.
Vec2 Grid::Slide(Vec2 from, Vec2 to) const {
  const Vec2 at = ToCells(from);
  if (!CanWalk(CellOf(at.x), CellOf(at.y)) || IsClear(from, to)) return to;
  if (const Vec2 along{to.x, from.y}; IsClear(from, along)) return along;
  if (const Vec2 along{from.x, to.y}; IsClear(from, along)) return along;
  return from;
}

}  // namespace engine::paths
