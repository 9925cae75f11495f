/*
 * Checks the camera's conversions and how virtual cameras steer it, in a window of 600 by 1000
 * pixels. The main camera's default size of 5 shows 6 by 10 units there, so one unit is 100
 * pixels, from which most expected points follow. The framing test never steps the loop: asking
 * for a point has to be enough to move the camera.
 */
#include "engine/camera/camera.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/render/window.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

void ExpectNear(Vec2 a, Vec2 b) {
  EXPECT_NEAR(a.x, b.x, 1e-3);
  EXPECT_NEAR(a.y, b.y, 1e-3);
}

struct CameraTest : testing::Test {
  Context context;
  CameraTest() { The<Window>().Open({600, 1000}); }
  Camera& main = CreateObject("Main").Add<Camera>();
  Object& castle = CreateObject("Castle");

  VirtualCamera& View(const char* name, float size) {
    VirtualCamera& view = CreateObject(name).Add<VirtualCamera>();
    view.SetSize(size);
    view.Follow(&castle);
    return view;
  }
};

TEST_F(CameraTest, PointsOfWorldWindowAndRectangles) {
  main.GetObject().SetPosition({10, 20});
  ExpectNear(main.WorldToWindow({10, 20}), {300, 500});
  ExpectNear(main.WorldToWindow({13, 25}), {600, 1000});
  ExpectNear(main.WindowToWorld({0, 0}), {7, 15});
  ExpectNear(main.ToTarget().Apply({13, 25}), {600, 0});

  Object& panel = CreateObject("Panel");
  panel.GetOrAddRect();
  panel.SetPosition({100, 50});
  panel.SetScale(2);
  ExpectNear(WindowToLocal({140, 50}, panel, nullptr), {20, 0});
  panel.SetPosition({10, 20});
  // The window point is {13, 20} in the world, 3 units right of the pivot, which scale 2 halves.
  ExpectNear(WindowToLocal({600, 500}, panel, &main), {1.5f, 0});

  main.SetScreen({0.5f, 0}, {0.5f, 1});
  ExpectNear(main.WorldToWindow({10, 20}), {450, 500});
}

TEST_F(CameraTest, SeesWhatLiesInItsViewOnly) {
  // The view ends at x = 3, between the left edges of the two areas.
  EXPECT_TRUE(main.Sees({2.9f, 0, 3, 1}));
  EXPECT_FALSE(main.Sees({3.1f, 0, 3, 1}));
}

TEST_F(CameraTest, TheLiveViewFramesItsTargetAtOnce) {
  castle.SetPosition({4, 4});
  VirtualCamera& hub = View("Hub", 5);
  hub.SetFraming({0.25f, 0.1f});
  // A quarter of 600 from the left, and a tenth of 1000 below the top, which is 900 with y up.
  ExpectNear(main.WorldToWindow({4, 4}), {150, 900});
  VirtualCamera& battle = View("Battle", 10);
  ExpectNear(main.WorldToWindow({4, 4}), {300, 500});
  EXPECT_EQ(main.Size(), 10);
  battle.GetObject().SetActive(false);
  castle.SetPosition({-40, 4});
  ExpectNear(main.WorldToWindow({-40, 4}), {150, 900});
  // With its target gone, the live view leaves the camera where it was.
  castle.Destroy();
  ExpectNear(main.WorldToWindow({-40, 4}), {150, 900});
}

TEST_F(CameraTest, ASecondZoomStartsWhereTheFirstOneCame) {
  VirtualCamera& view = View("Hub", 5);
  view.EaseSize(9, 0.5f);
  for (int i = 0; i < 3; ++i) The<Loop>().Step(0.1f);
  const float reached = view.Size();
  EXPECT_GT(reached, 5);
  view.EaseSize(6, 0.5f);
  // Such a short step shows where the second zoom starts; the first had 0.2 s to go.
  The<Loop>().Step(0.001f);
  EXPECT_NEAR(view.Size(), reached, 0.05f);
  for (int i = 0; i < 6; ++i) The<Loop>().Step(0.1f);
  EXPECT_EQ(view.Size(), 6);
  view.EaseSize(9, 0.5f);
  // Has to end the zoom as well, or the next step would move the size away from 4.
  view.SetSize(4);
  The<Loop>().Step(0.1f);
  EXPECT_EQ(view.Size(), 4);
}

}  // namespace
}  // namespace engine
