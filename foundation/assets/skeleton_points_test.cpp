#include "foundation/assets/skeleton_points.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/scene/scenes.h"
#include "engine/skeletal/figure.h"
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
  skeletal::Figure figure(skeletal::ReadSkeleton(
      "unit", json,
      [](auto&) {
        return Rect{-1, -1, 2, 2};
      },
      reading));
  figure.Advance(0);
  Object& unit = CreateObject("Unit");
  unit.SetPosition({100, 50});

  auto hand = SkeletonUtils::GetPoint(figure.skeleton, "hand-2", &unit, {-2, 2, 1});
  ASSERT_TRUE(hand);
  EXPECT_EQ(hand->WorldVector2(), Vec2(108, 70));
  unit.SetScale(Vec3{-1, 1, 1});
  EXPECT_EQ(hand->WorldVector2(), Vec2(92, 70));
  EXPECT_EQ(SkeletonUtils::GetPoint(figure.skeleton, "head", &unit, {1, 1, 1})->WorldVector2(),
            Vec2(100, 50));
  EXPECT_FALSE(SkeletonUtils::GetPoint(figure.skeleton, "hand", &unit, {1, 1, 1}));

  auto hands = SkeletonUtils::GetPoints(figure.skeleton, "hand", &unit, {1, 1, 1});
  ASSERT_EQ(hands.size(), 2u);
  EXPECT_EQ(hands[0].Id(), 2);
  EXPECT_EQ(hands[1].Id(), 1);

  Object& sword = CreateObject("Sword");
  SkeletonUtils::CreatePointFollower(sword, *hand);
  The<Loop>().Step(0.02f);
  EXPECT_EQ(sword.Position().Flat(), Vec2(92, 70));
  SkeletonUtils::RemovePointFollower(sword, *hand);
  unit.Destroy();
  The<Loop>().Step(0.02f);
  EXPECT_EQ(sword.Position().Flat(), Vec2(92, 70));
  EXPECT_EQ(hand->WorldVector2(), Vec2());
}

}  // namespace
}  // namespace Tovaru
