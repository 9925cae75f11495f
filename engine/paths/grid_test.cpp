/*
 * Checks the grid on small drawings whose answers can be worked out by hand, and the search on top
 * of it. Drawings made with Draw have their middle at (0, 0), so with the default step a cell
 * reaches 0.5 to each side of its node. One test compares Nearest with a plain scan over all
 * nodes.
 */
#include "engine/paths/grid.h"

#include <gtest/gtest.h>

#include "engine/data/fields.h"
#include "engine/paths/search.h"

namespace engine::paths {
namespace {

Grid Draw(std::vector<std::string> rows, float step = 1) { return Grid(GridPlan{step, {}, std::move(rows)}); }

TEST(Grid, IsReadAsItIsDrawn) {
  const Json drawing = Json::Parse(R"({"step": 0.5, "center": [10, 0], "rows": ["..#", "..."]})");
  const Grid grid(Read<GridPlan>(drawing));
  ASSERT_EQ(grid.Count(), 6);
  // Three columns and two rows at step 0.5 put node 0 at 10 - 0.5 and 0 - 0.25. Nodes count from
  // the lower left, so the '#' of the top row is node 5.
  EXPECT_EQ(grid.Center(0), (Vec2{9.5f, -0.25f}));
  EXPECT_TRUE(grid.CanWalk(2));
  EXPECT_FALSE(grid.CanWalk(5));
}

TEST(Grid, FindsTheNearestGround) {
  const Grid grid = Draw({".....",  //
                          ".###.",  //
                          ".###.",  //
                          ".###.",  //
                          "....."});
  struct Case {
    Vec2 asked;
    int32_t node;
    Vec2 point;
  };
  // The grid covers -2.5 to 2.5. From (0.9, 0.1) the right edge of the block is 0.6 away and its
  // top 1.4, hence node 14.
  for (const Case& c : {Case{{-2.2f, 0.3f}, 10, {-2.2f, 0.3f}},  // on the ground: the point itself
                        Case{{0.9f, 0.1f}, 14, {1.5f, 0.1f}},    // inside the block
                        Case{{-50, 0.4f}, 10, {-2.5f, 0.4f}},    // far outside
                        Case{{1e30f, 1e30f}, 24, {2.5f, 2.5f}}}) {
    const std::optional<Spot> spot = grid.Nearest(c.asked);
    ASSERT_TRUE(spot);
    EXPECT_EQ(spot->node, c.node);
    EXPECT_EQ(spot->center, grid.Center(c.node));
    EXPECT_NEAR(Distance(spot->point, c.point), 0, 0.01f);
    EXPECT_EQ(grid.Nearest(spot->point)->node, c.node);
  }
  EXPECT_FALSE(grid.Nearest({std::nanf(""), 0}));
  EXPECT_FALSE(Draw({"##"}).Nearest({}));
  EXPECT_FALSE(Grid().Nearest({}));
}

// The same answer as asking every node.
TEST(Grid, NearestIsReallyTheNearest) {
  auto canWalk = [](Vec2 p) { return int32_t(std::abs(p.x * 7 + p.y * 13)) % 11 == 0; };
  const Grid grid(30, 20, 1, {}, canWalk);
  for (int32_t i = 0; i < 500; ++i) {
    const Vec2 asked{float(i * 37 % 400) / 10 - 20, float(i * 53 % 300) / 10 - 15};
    float nearest = std::numeric_limits<float>::max();
    for (int32_t node = 0; node < grid.Count(); ++node) {
      if (!grid.CanWalk(node)) continue;
      const Vec2 away = asked - grid.Center(node);
      // Distance to the square, not to its node: half a cell comes off on each axis, and never
      // less than 0 remains.
      const Vec2 gap{std::max(0.0f, std::abs(away.x) - 0.5f), std::max(0.0f, std::abs(away.y) - 0.5f)};
      nearest = std::min(nearest, gap.Length());
    }
    EXPECT_NEAR(Distance(grid.Nearest(asked)->point, asked), nearest, 0.01f);
  }
}

TEST(Grid, NobodySlipsBetweenTwoCorners) {
  const Grid grid = Draw({"..#",  //
                          ".#.",  //
                          "..."});
  EXPECT_TRUE(grid.IsClear({-1, 1}, {-1, -1}));
  // This line runs exactly through the corner shared by the blocked cells at (0, 0) and (1, 1).
  EXPECT_FALSE(grid.IsClear({0, 1}, {1, 0}));
  EXPECT_EQ(grid.Slide({-1, 0}, {-0.2f, 0.2f}), (Vec2{-1, 0.2f}));
}

TEST(Search, WalksRoundWhatIsInTheWay) {
  const Grid grid = Draw({".......",  //
                          ".#####.",  //
                          ".....#.",  //
                          ".###.#.",  //
                          "...#..."});
  std::vector<Vec2> corners;
  Search search;
  int32_t effort = 1000;
  const Vec2 from{-1, 0}, to{1, -2};
  search.Find(grid, from, to, corners, effort);
  ASSERT_FALSE(corners.empty());
  EXPECT_EQ(corners.back(), to);
  Vec2 at = from;
  float length = 0;
  for (Vec2 corner : corners) {
    EXPECT_TRUE(grid.IsClear(at, corner));
    length += Distance(at, corner);
    at = corner;
  }
  // The shortest way turns at (1, 0): 2 to the right and 2 down make 4.
  EXPECT_LT(length, 4.5f);
}

TEST(Search, GoesAsNearAsItCan) {
  const Grid grid = Draw({"...#..."});
  std::vector<Vec2> corners;
  Search search;
  int32_t effort = 1000;
  search.Find(grid, {-3, 0}, {3, 0}, corners, effort);
  ASSERT_EQ(corners.size(), 1u);
  // The block covers -0.5 to 0.5, and the goal is sought only in the start's own area.
  EXPECT_NEAR(corners[0].x, -0.5f, 0.01f);
  // From off the ground the nearest way onto it comes first.
  search.Find(grid, {-3, 4}, {-1, 0}, corners, effort);
  ASSERT_EQ(corners.size(), 2u);
  EXPECT_NEAR(corners[0].y, 0.5f, 0.01f);
}

}  // namespace
}  // namespace engine::paths
