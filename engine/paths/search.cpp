/*
 * Finds a way over the grid with A* and shortens it to the corners where a straight walk has to
 * turn. Find picks start and goal within one area and calls Explore only if the straight line
 * between them is blocked and effort is left. Explore leaves its nodes in `way`, goal first, which
 * Find then walks backwards. The visit table lives on between searches; the search number tells
 * old entries from new ones.
 */
#include "engine/paths/search.h"

namespace engine::paths {

namespace {

// Lengths of one step in whole numbers, so that equal ways are exactly equal.
constexpr int32_t kStraight = 70;
constexpr int32_t kDiagonal = 99;

// Length over open ground: 5 across and 2 up give 70 * 3 + 99 * 2 = 408. No real way is shorter,
// so the first time the goal is taken from the heap its way is the shortest.
int32_t Estimate(int32_t x, int32_t y) {
  x = std::abs(x);
  y = std::abs(y);
  return kStraight * std::abs(x - y) + kDiagonal * std::min(x, y);
}

}  // namespace

void Search::Find(const Grid& grid, Vec2 from, Vec2 to, std::vector<Vec2>& corners, int32_t& effort) {
  corners.clear();
  const std::optional<Spot> start = grid.Nearest(from);
  if (!start) return;
  // Staying in the start's area guarantees that Explore can reach the goal.
  const std::optional<Spot> goal = grid.Nearest(to, grid.Area(start->node));
  if (!goal) return;
  if (start->point != from) corners.push_back(start->point);  // back onto the ground first

  // Effort is checked only before the search, which then runs on to its goal and may take it below
  // 0.
  if (effort > 0 && !grid.IsClear(start->point, goal->point)) {
    Explore(grid, start->node, goal->node, effort);
    Vec2 corner = start->point;
    for (size_t i = way.size(); i-- > 1;) {  // the way stands from the goal back to the start
      const Vec2 next = i == 1 ? goal->point : grid.Center(way[i - 1]);
      if (grid.IsClear(corner, next)) continue;
      corner = grid.Center(way[i]);
      corners.push_back(corner);
    }
  }
  corners.push_back(goal->point);
}

void Search::Explore(const Grid& grid, int32_t start, int32_t goal, int32_t& effort) {
  const int32_t width = grid.Width(), goalX = goal % width, goalY = goal / width;
  visits.resize(size_t(grid.Count()));
  ++current;
  open.clear();
  auto reach = [&](int32_t x, int32_t y, int32_t previous, int32_t cost) {
    const int32_t node = y * width + x;
    Visit& visit = visits[size_t(node)];
    if (visit.search == current && visit.cost <= cost) return;
    visit = {current, cost, previous};
    const int32_t left = Estimate(goalX - x, goalY - y);
    // The total sits in the upper 32 bits, so among equal totals the node with less left to go
    // comes first.
    open.push_back({uint64_t(cost + left) << 32 | uint64_t(left), node, cost});
    std::push_heap(open.begin(), open.end());
  };

  reach(start % width, start / width, start, 0);
  while (!open.empty()) {
    const auto [rank, node, cost] = open.front();
    std::pop_heap(open.begin(), open.end());
    open.pop_back();
    if (node == goal) break;
    if (visits[size_t(node)].cost < cost) continue;  // a shorter way here was followed already
    --effort;

    const int32_t x = node % width, y = node / width;
    const bool left = grid.CanWalk(x - 1, y), right = grid.CanWalk(x + 1, y);
    const bool below = grid.CanWalk(x, y - 1), above = grid.CanWalk(x, y + 1);
    if (left) reach(x - 1, y, node, cost + kStraight);
    if (right) reach(x + 1, y, node, cost + kStraight);
    if (below) reach(x, y - 1, node, cost + kStraight);
    if (above) reach(x, y + 1, node, cost + kStraight);
    if (left && below && grid.CanWalk(x - 1, y - 1)) reach(x - 1, y - 1, node, cost + kDiagonal);
    if (right && below && grid.CanWalk(x + 1, y - 1)) reach(x + 1, y - 1, node, cost + kDiagonal);
    if (left && above && grid.CanWalk(x - 1, y + 1)) reach(x - 1, y + 1, node, cost + kDiagonal);
    if (right && above && grid.CanWalk(x + 1, y + 1)) reach(x + 1, y + 1, node, cost + kDiagonal);
  }
  way.clear();
  for (int32_t node = goal; way.empty() || way.back() != start; node = visits[size_t(node)].previous) {
    way.push_back(node);
  }
}

}  // namespace engine::paths
