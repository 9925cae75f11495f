/*
 * Builds a small screen from JSON for each case, lets one frame pass and compares the box's edges,
 * padding or scale with values worked out by hand. The reference of 800 x 360 on a screen of 2400
 * x 1080 gives three pixels per unit. The hidden edges are set in pixels before the screen is
 * made, since elements read them only once. Half of the bottom distance counts, because the
 * settings carry a factor of 0.5.
 */
#include "framework/ui/safe_area/safe_area_elements.h"

#include <gtest/gtest.h>

#include "engine/core/format.h"
#include "engine/core/loop.h"
#include "engine/platform/screen.h"
#include "engine/render/window.h"
#include "engine/ui/declare.h"
#include "engine/ui/layout.h"
#include "framework/ui/declare.h"

using namespace engine;

namespace Tovaru::SafeArea {
namespace {

// A phone on its side with a notch at the left. The interface is shown at three pixels per unit.
struct SafeAreaTest : testing::Test {
  Context context;

  SafeAreaTest() {
    ui::DeclareUiComponents();
    GameCore::DeclareCoreUi();
    The<Window>().Resize(2400, 1080);
    The<Screen>().Resize(2400, 1080);
    // In the order left, bottom, right, top. With the settings this makes 30 units at the left, 7
    // at the bottom and 33.7 at the top, and the right also gets 30, since both sides share the
    // larger gap.
    The<Screen>().SetHiddenEdges(90, 42, 0, 101.1f);
  }
  // A box of 100 x 100 in the middle of a screen whose settings are known as "game".
  static Object& Make(const std::string& components, const std::string& more = "") {
    // The extra text goes in front of "components", so whatever is passed as more has to end with
    // a comma.
    const std::string text = R"({"name": "Screen", "canvas": {"reference": [800, 360]},
      "components": [{"type": "SafeAreaCanvasScaler", "key": "game", "referenceResolution": [800, 360]},
                     {"type": "SafeAreaData", "key": "game", "bottomSafeAreaFactor": 0.5}],
      "children": [{"name": "Box", "rect": {"size": [100, 100]}, )" +
                             more + R"("components": [)" + components + "]}]}";
    Reading reading(true);
    Object& screen = Instantiate(Template{"screen", Json::ParseContent(text)}, nullptr, reading);
    // A fault in the template fails the test by its own message, instead of showing up only as a
    // wrong number later.
    for (const Fault& fault : reading.faults) ADD_FAILURE() << fault.message;
    // One step lets the components start and the late frame run, which the scaled elements need.
    The<Loop>().Step(0.02f);
    return screen.Child(0);
  }
  static std::string Gaps(const Object& box) {  // of its edges from the middle: left, bottom, right, top
    const Vec2 low = box.Rect().OffsetMin(), high = box.Rect().OffsetMax();
    // Rounding to one decimal lets the edges be compared as text, so a shift of 7.527 is expected
    // as -57.5.
    return Format("{0:0.#} {1:0.#} {2:0.#} {3:0.#}", low.x, low.y, high.x, high.y);
  }
};

TEST_F(SafeAreaTest, ElementsKeepClearOfWhatIsHidden) {
  const std::string all = R"("dataKey": "game", "sides": ["left", "right", "top", "bottom"]})";
  for (auto [component, gaps] : {
           // The box reaches from -50 to 50 each way, so moving the edges in gives -50 + 30, -50 +
           // 7, 50 - 30 and 50 - 33.7.
           std::pair(R"({"type": "SafeAreaOffset", )" + all, "-20 -43 20 16.3"),
           {R"({"type": "SafeAreaNegativeOffset", )" + all, "-80 -57 80 83.7"},
           {R"({"type": "SafeAreaSize", )" + all, "-80 -70.4 80 70.4"},
           {R"({"type": "SafeAreaPos", "dataKey": "game", "sides": ["left", "top"]})", "-20 -83.7 80 16.3"},
           {R"({"type": "SafeAreaNegativePos", "dataKey": "game", "sides": ["top", "bottom"]})",
            "-50 -23.3 50 76.7"},
           {R"({"type": "BottomSafeAreaNegativePosWithScale", "dataKey": "game"})", "-50 -57.5 50 42.5"},
           {R"({"type": "SafeAreaGameKey"}, {"type": "SafeAreaPos", "sides": ["left"]})", "-20 -50 80 50"},
           // Without settings it is the screen as it is, pixel by pixel.
           {R"({"type": "SafeAreaOffset", "sides": ["left", "right", "bottom"]})", "40 -8 50 50"},
       }) {
    Object& box = Make(component);
    EXPECT_EQ(Gaps(box), gaps) << component;
    // The element has already run when it started, so this call must change nothing.
    box.Find<SafeAreaElement>()->UpdateSafeArea();
    EXPECT_EQ(Gaps(box), gaps) << "a second time: " << component;
  }
}

// The top inset of 33.7 counts as 33 and the bottom one as 7, added to or taken from a padding of
// 10.
TEST_F(SafeAreaTest, LayoutsGetWholeUnits) {
  const std::string sides = R"("dataKey": "game", "sides": ["top", "bottom"]})";
  auto padding = [](Object& box) { return box.Get<ui::LayoutGroup>().GetPadding(); };
  EXPECT_EQ(padding(Make(R"({"type": "SafeAreaLayoutGroup", )" + sides, R"("column": {"padding": 10}, )")),
            (ui::Padding{10, 17, 10, 43}));
  EXPECT_EQ(
      padding(Make(R"({"type": "SafeAreaNegativeLayoutGroup", )" + sides, R"("column": {"padding": 10}, )")),
      (ui::Padding{10, 3, 10, -23}));
  // Only the bottom is heeded, so the width keeps its -1 while the height grows from 20 to 27.
  Object& box = Make(R"({"type": "SafeAreaLayoutElementSize", "dataKey": "game", "sides": ["bottom"]})",
                     R"("wants": {"min": [-1, 20]}, )");
  EXPECT_EQ(box.Get<ui::LayoutElement>().Min(), Vec2(-1, 27));
}

TEST_F(SafeAreaTest, AScaledElementLeavesTheBottomFree) {
  // 600 pixels are 200 units, and the factor of 0.5 leaves 100, which is the whole height of the
  // box. It stays unscaled and publishes no ratio, so the ground below it stays put too.
  The<Screen>().SetHiddenEdges(0, 600, 0, 0);  // 100 units
  Object& box = Make(R"({"type": "BottomSafeAreaOffsetWithScale", "dataKey": "game"})", R"(
    "children": [{"name": "Ground", "rect": "fill", "components":
                  [{"type": "BottomSafeAreaNegativeOffsetWithScale", "dataKey": "game"}]}], )");
  EXPECT_EQ(Gaps(box), "-50 -50 50 50");  // there would be nothing left of it
  EXPECT_EQ(Gaps(box.Child(0)), "0 0 0 0");

  The<Screen>().SetHiddenEdges(0, 60, 0, 0);  // 10 units
  Object& shown = Make(R"({"type": "BottomSafeAreaOffsetWithScale", "dataKey": "game"})", R"(
    "children": [{"name": "Ground", "rect": "fill", "components":
                  [{"type": "BottomSafeAreaNegativeOffsetWithScale", "dataKey": "game"}]}], )");
  EXPECT_FLOAT_EQ(shown.Scale().x, 0.9f);
  // The box is laid out wider by 100 / 90, so that at a scale of 0.9 it is still 100 units wide,
  // or 300 pixels. Its height of 100 is shown as 90 units, or 270 pixels.
  EXPECT_FLOAT_EQ(shown.Rect().Size().x, 1000 / 9.0f);
  EXPECT_FLOAT_EQ(shown.Rect().Size().y, 100);
  const engine::Rect seen = shown.Rect().WorldBounds(), ground = shown.Child(0).Rect().WorldBounds();
  EXPECT_FLOAT_EQ(seen.width, 300);
  EXPECT_FLOAT_EQ(seen.height, 270);
  // The 10 units given up at the bottom are 30 pixels on the screen.
  EXPECT_NEAR(seen.y - ground.y, 30, 0.01f);  // the ground reaches as far down as the box did
}

// The canvas shows three pixels per unit. With the key the factor is also 3 and the scale is 1,
// and without it the factor stays 1, which leaves a third.
TEST_F(SafeAreaTest, ParticlesAreAsLargeAsTheInterface) {
  EXPECT_FLOAT_EQ(Make(R"({"type": "UIParticleScale", "dataKey": "game"})").Scale().x, 1);
  EXPECT_FLOAT_EQ(Make(R"({"type": "UIParticleScale"})").Scale().x, 1 / 3.0f);
}

}  // namespace
}  // namespace Tovaru::SafeArea
