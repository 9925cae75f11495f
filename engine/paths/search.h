#pragma once
#include "engine/paths/grid.h"

namespace engine::paths {

// Finds ways over a grid. Keeps its memory from one search to the next.
class Search {
 public:
  // Fills `corners` with the points to walk to, one after the other in straight lines. The last one is the
  // destination or, when that cannot be reached, the nearest place that can. Empty without any ground.
  //
  // Looking for a way round something costs effort: one for each node looked at, taken from `effort`. With
  // none left the way leads straight on, into what blocks it; ask again later.
  void Find(const Grid& grid, Vec2 from, Vec2 to, std::vector<Vec2>& corners, int32_t& effort);

 private:
  struct Visit {
    uint32_t search = 0;  // in which search this node was last seen
    int32_t cost = 0;
    int32_t previous = 0;
  };
  struct Open {
    uint64_t rank = 0;  // expected length of the whole way, then of what is left of it
    int32_t node = 0;
    int32_t cost = 0;
    friend bool operator<(Open a, Open b) { return std::pair(a.rank, a.node) > std::pair(b.rank, b.node); }
  };
  void Explore(const Grid& grid, int32_t start, int32_t goal, int32_t& effort);

  uint32_t current = 0;
  std::vector<Visit> visits;
  std::vector<Open> open;
  std::vector<int32_t> way;
};

}  // namespace engine::paths
