#include "engine/testing/driver.h"

#include <gtest/gtest.h>

#include "engine/camera/camera.h"
#include "engine/render/window.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace engine {
namespace {

struct DriverTest : testing::Test {
  Context context;
  Program program{{.headless = true}};
  Driver driver{program};
  int clicks = 0;
  Bag bag;

  Object& AddButton(const char* name, Object& canvas, Vec2 size) {
    Object& button = canvas.AddChild(name);
    button.GetOrAddRect().SetSizeDelta(size);
    button.Add<ui::Image>();
    bag += button.Add<ui::Button>().OnClick().Subscribe([this] { ++clicks; });
    return button;
  }
};

TEST_F(DriverTest, TapsOnlyWhatAPlayerCouldTap) {
  Object& canvas = CreateObject("Canvas");
  canvas.Add<ui::Canvas>();
  AddButton("Play", canvas, {100, 100});
  driver.RunScript("# people read this\nwait for Play\n\ntap Play\n");
  EXPECT_EQ(clicks, 1);

  Object& cover = canvas.AddChild("Cover");
  cover.GetOrAddRect().Fill();
  cover.Add<ui::Image>();
  EXPECT_THROW(driver.Tap("Play"), std::runtime_error);
  EXPECT_THROW(driver.Tap("Pause"), std::runtime_error);
  EXPECT_THROW(driver.RunScript("dance"), std::runtime_error);
  canvas.Add<ui::Group>().SetAlpha(0);
  EXPECT_THROW(driver.WaitFor("Play", 0.1f), std::runtime_error);
  EXPECT_EQ(clicks, 1);
}

TEST_F(DriverTest, FindsItsWayInTheWorldAlsoWhenNothingIsDrawn) {
  The<Window>().SetDrawing(false);
  CreateObject("Camera").Add<Camera>();
  Object& sign = CreateObject("Sign");
  sign.Add<ui::Canvas>().SetMode(ui::CanvasMode::World);
  sign.SetScale(0.01f);
  sign.SetPosition({1, 3});
  AddButton("Open", sign, {100, 100});
  driver.Tap("Open");
  EXPECT_EQ(clicks, 1);
}

TEST(Driver, ComparesPicturesCoarsely) {
  Pixels black(64, 64), white(64, 64);
  for (int y = 0; y < 64; ++y) {
    for (int x = 0; x < 64; ++x) black.At(x, y) = 0xFF000000, white.At(x, y) = 0xFFFFFFFF;
  }
  Pixels speck = black;
  speck.At(3, 3) = 0xFFFFFFFF;
  EXPECT_NEAR(Driver::Difference(black, white), 1, 1e-6);
  EXPECT_LT(Driver::Difference(black, speck), 0.001);
  EXPECT_EQ(Driver::Difference(black, Pixels(32, 32)), 1);
}

}  // namespace
}  // namespace engine
