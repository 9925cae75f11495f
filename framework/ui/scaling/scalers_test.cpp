/*
 * Checks which scale the scalers report for given windows and devices, and how large cameras then
 * show the world. Most cases resize the shared window and read the result back at once, so their
 * order matters where a later check relies on the last size.
 */
#include "framework/ui/scaling/scalers.h"

#include <gtest/gtest.h>

#include "engine/platform/device.h"
#include "engine/platform/screen.h"
#include "engine/render/window.h"
#include "framework/ui/scaling/camera_scaler.h"

using namespace engine;

namespace Tovaru::GameCore::Scaling {
namespace {

using Resolutor::Scale;

// A fault in the JSON fails the test. The message reads faults[0] only when that check fails, and
// then there is at least one.
template <class T>
T& Make(Object& object, const char* fields) {
  T& made = object.Add<T>();
  Reading reading(true);
  Json json = Json::ParseContent(fields);
  FieldReader reader(json, reading);
  T::Fields(made, reader);
  reader.Finish();
  EXPECT_TRUE(reading.faults.empty()) << reading.faults[0].message;
  return made;
}

class ScalersTest : public testing::Test {
 protected:
  // Lets a test add components and read their fields before OnCreated() uses them; the test
  // activates the object itself.
  Object& Inactive() {
    Object& object = CreateObject("Scaler");
    object.SetActive(false);
    return object;
  }
  Context context;
};

TEST_F(ScalersTest, TheWindowDecides) {
  Object& object = Inactive();
  object.Add<ui::Canvas>();
  auto& dpi = Make<DpiCanvasScaler>(object, R"({"key": "core"})");
  auto& safe = Make<SafeAreaCanvasScaler>(object, R"({"key": "game"})");
  object.SetActive(true);
  EXPECT_EQ(The<UICache>().TakeSelector("core"), &dpi);
  EXPECT_EQ(The<UICache>().TakeSelector("other"), nullptr);

  struct Case {
    int width, height;
    float factor, safeFactor;
    Scale scale;
  };
  // The canvas takes whole steps and the safe area does not: 1080 by 1920 gives 3 and 3.375, yet
  // both mean x3. At 480 by 800 both are held at their minimum of 2.
  for (const Case& each : {Case{1080, 1920, 3, 3.375f, Scale::x3}, Case{640, 1136, 2, 2, Scale::x2},
                           Case{480, 800, 2, 2, Scale::x2}, Case{2160, 3840, 6, 6.75f, Scale::x5}}) {
    The<Window>().Resize(each.width, each.height);
    EXPECT_EQ(dpi.CurrentScale(), each.factor) << each.width;
    EXPECT_EQ(safe.CurrentScale(), each.safeFactor) << each.width;
    EXPECT_EQ(dpi.GraphicScale(), each.scale) << each.width;
    EXPECT_EQ(safe.GraphicScale(), each.scale) << each.width;
  }
  object.Destroy();
  // No scaler removes its entry. The reference left in UICache yields null once the object is
  // destroyed.
  EXPECT_EQ(The<UICache>().TakeSelector("core"), nullptr);
}

TEST_F(ScalersTest, ContentFilesChooseByRules) {
  Resolutor::DeclareScaleSelectors();
  The<Device>().memoryMegabytes = 512;
  Object& object = Inactive();
  auto& scaler = Make<DpiPrefsScaler>(object, R"({"key": "game", "selectorPrefs": {
    "type": "PlatformSelector", "androidSelector": {
    "type": "DpiBasedScaleSelector",
    "rules": [{"rule": "<", "dpiValue": 2, "scale": "x2"}, {"rule": ">=", "dpiValue": 3, "scale": "x4"}],
    "reserveSelector": {
      "type": "MemoryBasedSelector",
      "lessMemorySelector": {"type": "ConstantScaleSelector", "scale": "x3"},
      "moreMemorySelector": {"type": "ConstantScaleSelector", "scale": "x5"}}}}})");
  // Width 639 meets the first rule and 960 the second. 640 meets neither, so the reserve selector
  // decides, and 512 megabytes still count as less memory: x3.
  for (auto [width, scale] : {std::pair(639, 2), {640, 3}, {960, 4}}) {
    The<Window>().Resize(width, 568);
    EXPECT_EQ(scaler.CurrentScale(), float(scale)) << width;
  }
  // Back to the width that no rule covers, so that the one extra megabyte alone turns the answer
  // from x3 to x5.
  The<Window>().Resize(640, 568);
  The<Device>().memoryMegabytes = 513;
  EXPECT_EQ(scaler.GraphicScale(), Scale::x5);
}

TEST_F(ScalersTest, CamerasShowTheWorldAsCanvasesTheInterface) {
  using S = OrthographicScaler;
  // A screen that reports nothing makes the physical case below use the fallback of 96.
  The<Screen>().SetDotsPerInch(0);
  Object& object = CreateObject("Camera");
  Camera& camera = object.Add<Camera>();
  struct Case {
    int width, height;
    S::ScaleMode mode;
    S::ScreenMatchMode match;
    float scale;
  };
  constexpr auto kScreen = S::ScaleMode::ScaleWithScreenSize;
  S& scaler = object.Add<S>();
  scaler.matchWidthOrHeight = 0.5f;
  scaler.scaleFactor = 2;
  // The reference stays 800 by 600, so a window of 1600 by 600 gives 2 by width and 1 by height.
  // Matching halfway gives the root of 2, Expand the smaller and Shrink the larger.
  for (const Case& each : {Case{1600, 600, kScreen, S::ScreenMatchMode::MatchWidthOrHeight, std::sqrt(2.0f)},
                           Case{1600, 600, kScreen, S::ScreenMatchMode::Expand, 1},
                           Case{1600, 600, kScreen, S::ScreenMatchMode::Shrink, 2},
                           Case{1600, 1200, S::ScaleMode::ConstantPhysicalSize, {}, 96 / 72.0f},
                           Case{720, 1080, S::ScaleMode::ConstantPixelSize, {}, 2}}) {
    The<Window>().Resize(each.width, each.height);
    scaler.uiScaleMode = each.mode;
    scaler.screenMatchMode = each.match;
    scaler.OnFrame();
    EXPECT_FLOAT_EQ(camera.Size(), float(each.height) / (2 * each.scale));
  }
  scaler.SetEnabled(false);
  // Switching off returns to scale 1: half of the last window's height of 1080, where scale 2 had
  // given 270.
  EXPECT_EQ(camera.Size(), 540);
}

TEST_F(ScalersTest, TheShapeOfTheScreenDecidesWhatMustFit) {
  Object& object = CreateObject("Canvas");
  auto& scaler = object.Add<OrthographicScaler>();
  // 1080 / 2400 = 0.45 is below the ratio of 0.56 and gives 1; 1920 / 1080 = 1.78 is above it and
  // gives 0.
  for (auto [width, height, match] : {std::tuple(2400, 1080, 1), {1080, 1920, 0}}) {
    The<Window>().Resize(width, height);
    object.Add<ScalePreferences>();
    // Added after the preferences, whose decision it reads on creation, and anew in each round
    // because it destroys itself.
    object.Add<ScaleSetup>();
    EXPECT_EQ(scaler.matchWidthOrHeight, float(match));
  }
  EXPECT_FALSE(object.Find<ScaleSetup>());
}

}  // namespace
}  // namespace Tovaru::GameCore::Scaling
