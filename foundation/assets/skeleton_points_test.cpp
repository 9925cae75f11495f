/*
 * Places a unit with a small skeleton and checks that points on its slots give world positions
 * that follow the unit's place and scale. The checks build on each other: the unit stays mirrored
 * from the first half on, so the sword is led to the mirrored hand.
 */
#include "foundation/assets/skeleton_points.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/scene/scenes.h"
#include "engine/skeletal/skeleton_file.h"

using namespace engine;

namespace Tovaru {
namespace {

TEST(SkeletonPointsTest, PointsFollowTheirFigure) {
  Context context;
  const Json json = Json::ParseContent(R"({
    "scale": 1,
    "bones": { "arm": { "at": [0, 10] } },
    "slots": { "hand-2": { "on": "arm", "point": [4, 0] }, "hand-1": { "on": "arm", "point": [2, 0] }, "head": {} }
  })");
  Reading reading;
  Object& unit = CreateObject("Unit");
  unit.SetPosition({100, 50});
  auto& player = unit.Add<SkeletonPlayer>();
  player.SetSkeleton(skeletal::ReadSkeleton(
      "unit", json,
      [](auto&) {
        return Rect{-1, -1, 2, 2};
      },
      reading));
  player.Advance(0);

  auto hand = SkeletonUtils::GetPoint(player, "hand-2");
  ASSERT_TRUE(hand);
  // The unit's (100, 50), the bone's (0, 10) and the point's (4, 0) add up to (104, 60). Mirrored,
  // the 4 is taken away instead: 96.
  EXPECT_EQ(hand->WorldVector2(), Vec2(104, 60));
  unit.SetScale(Vec3{-1, 1, 1});
  EXPECT_EQ(hand->WorldVector2(), Vec2(96, 60));
  EXPECT_EQ(SkeletonUtils::GetPoint(player, "head")->WorldVector2(), Vec2(100, 50));
  EXPECT_FALSE(SkeletonUtils::GetPoint(player, "hand"));

  auto hands = SkeletonUtils::GetPoints(player, "hand");
  ASSERT_EQ(hands.size(), 2u);
  // The ids are the numbers after the dash, and hand-2 comes first, as in the JSON.
  EXPECT_EQ(hands[0].Id(), 2);
  EXPECT_EQ(hands[1].Id(), 1);

  Object& sword = CreateObject("Sword");
  SkeletonUtils::CreatePointFollower(sword, *hand);
  The<Loop>().Step(0.02f);
  EXPECT_EQ(sword.Position().Flat(), Vec2(96, 60));
  SkeletonUtils::RemovePointFollower(sword, *hand);
  unit.Destroy();
  The<Loop>().Step(0.02f);
  EXPECT_EQ(sword.Position().Flat(), Vec2(96, 60));
  // A point whose unit is gone answers with zeros.
  EXPECT_EQ(hand->WorldVector2(), Vec2());
}

}  // namespace
}  // namespace Tovaru
