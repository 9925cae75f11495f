/*
 * Checks layouts by the rectangles they leave behind. The tests build boxes below a canvas, let a
 * frame pass or call FinishNow, and compare the children's places, written as text, with places
 * worked out by hand. A change shows only after such a pass, so expectations come after one. Other
 * tests count the passes themselves, or look at the places in the middle of a frame.
 */
#include "engine/ui/layout.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/core/wait.h"
#include "engine/render/window.h"
#include "engine/ui/canvas.h"

namespace engine::ui {
namespace {

// Boxes hang below the root, as Place needs a parent with a rectangle.
struct LayoutTest : testing::Test {
  Context context;
  Object* root = nullptr;

  LayoutTest() {
    The<Window>().Open({720, 1280});
    root = &CreateObject("root");
    root->Add<Canvas>();
  }
  static Object& Box(Object& parent, Vec2 size) {
    Object& box = parent.AddChild("box");
    box.GetOrAddRect().SetSizeDelta(size);
    return box;
  }
  static void Frame() { The<Loop>().Step(0.02f); }
  // Left, top, width and height within the parent, counted from its upper left.
  static std::string Place(const Object& object) {
    const RectTransform& parent = object.Parent()->Rect();
    // Local() counts from an object's own pivot, so the child's position is added and the parent's
    // low corner taken off. That gives the lower left corner with y upward; the next lines turn it
    // over: in a parent 110 high, a child 30 high at y 70 has its top at 110 - 70 - 30 = 10.
    const Vec2 corner = object.Rect().Local().Low() + object.LocalPosition().Flat() - parent.Local().Low();
    const Vec2 size = object.Rect().Size();
    auto round = [](float value) { return std::to_string(int(std::lround(value))); };
    return round(corner.x) + " " + round(parent.Size().y - corner.y - size.y) + " " + round(size.x) + " " +
           round(size.y);
  }
  static std::string Places(const Object& object) {
    std::string text;
    // Goes by the order in the scene, which a reversed group does not change.
    for (const auto& child : object.Children()) text += (text.empty() ? "" : ", ") + Place(*child);
    return text;
  }
};

TEST_F(LayoutTest, AColumnFollowsItsChildren) {
  Object& list = Box(*root, {200, 1});
  auto& column = list.Add<ColumnLayout>();
  column.SetSpacing(10);
  column.SetPadding({5, 20, 5, 10});
  column.SetAlignment(Alignment::Top);
  list.Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
  Object& a = Box(list, {50, 30});
  Object& b = Box(list, {100, 40});
  Frame();
  // Across, a is centred between the paddings: 5 + (190 - 50) / 2 = 75. Downward, b begins at 10 +
  // 30 + 10 = 50, and the height is 10 + 30 + 10 + 40 + 20 = 110.
  EXPECT_EQ(Places(list), "75 10 50 30, 50 50 100 40");
  EXPECT_EQ(list.Rect().Size(), Vec2(200, 110));

  b.SetSiblingIndex(0);
  Frame();
  EXPECT_EQ(Place(a), "75 60 50 30");
  b.Rect().SetSizeDelta({100, 10});
  Frame();
  EXPECT_EQ(Place(a), "75 30 50 30");
  b.SetActive(false);
  Frame();
  EXPECT_EQ(Place(a), "75 10 50 30");
  b.SetActive(true);
  a.Add<LayoutElement>().SetIgnored(true);
  Frame();
  // Only b counts, with no spacing for the ignored one: 10 + 10 + 20.
  EXPECT_EQ(list.Rect().Size().y, 40);
  a.Destroy();
  b.Destroy();
  Frame();
  // With no children the paddings alone remain, 10 + 20.
  EXPECT_EQ(list.Rect().Size().y, 30);
  column.SetPadding({0, -40, 0, 10});  // reaches over the edge, but no size is below 0
  Frame();
  EXPECT_EQ(list.Rect().Size().y, 0);
}

// The second child takes the place at 0 and the first follows at 20. Repeated passes must give the
// same order; turning a list that was kept from the pass before would swap it back.
TEST_F(LayoutTest, AReversedRowTurnsOnlyOncePerPass) {
  Object& list = Box(*root, {300, 50});
  list.Add<RowLayout>().SetReversed(true);
  Box(list, {50, 50});
  Box(list, {20, 50});
  for (int i = 0; i < 3; ++i) {
    list.Get<RowLayout>().Mark();
    Frame();
    EXPECT_EQ(Places(list), "20 0 50 50, 0 0 20 50");
  }
}

TEST_F(LayoutTest, ControlledChildrenShareTheRoom) {
  Object& list = Box(*root, {300, 50});
  auto& row = list.Add<RowLayout>();
  row.SetControl(true, true);
  auto& a = Box(list, {1, 1}).Add<LayoutElement>();
  auto& b = Box(list, {1, 1}).Add<LayoutElement>();
  a.SetMin({20, 10});
  a.SetPreferred({100, 30});
  b.SetPreferred({100, -1});
  b.SetFlexible({2, 1});
  const struct {
    float width;
    // The minimum widths add up to 20 and the preferred ones to 200. At 300 the 100 left over go
    // to b. At 110 the part is (110 - 20) / (200 - 20) = 0.5, so a gets 20 + 0.5 * 80 = 60 and b
    // gets 50. Across, a stays at its preferred 30 while b, being flexible, fills the 50.
    const char* places;
  } cases[] = {
      {300, "0 0 100 30, 100 0 200 50"},  // what is left goes to the flexible one
      {110, "0 0 60 30, 60 0 50 50"},     // half way from the minimum to the preferred sizes
      {10, "0 0 20 30, 20 0 0 50"},       // never below the minimum
  };
  for (const auto& [width, places] : cases) {
    list.Rect().SetSizeDelta({width, 50});
    Frame();
    EXPECT_EQ(Places(list), places) << width;
  }
}

// As tall as its width makes it, as a text with line breaks.
struct Wrapped : Element, ILayoutSize {
  LayoutSize WantedSize(Axis axis) const override {
    // Reads the width the rectangle has at that moment, so the height is right only once the
    // widths are arranged. The lower bound of 1 keeps the division from zero.
    return {-1, axis == Axis::Horizontal ? 400.0f : 8000 / std::max(1.0f, Rect().Size().x)};
  }
};

TEST_F(LayoutTest, HeightsFollowFromFinishedWidthsInNestedGroups) {
  Object& page = Box(*root, {200, 1});
  page.Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
  page.Add<ColumnLayout>().SetControl(true, true);
  Object& panel = Box(page, {1, 1});
  auto& inner = panel.Add<ColumnLayout>();
  inner.SetControl(true, true);
  inner.SetPadding({20, 20, 20, 20});
  Box(panel, {1, 1}).Add<Wrapped>();
  Object& after = Box(page, {10, 10});
  after.Add<LayoutElement>().SetPreferred({10, 10});
  Frame();
  // The text would like 400 but gets 200 - 40 = 160, hence 8000 / 160 = 50 high. The panel adds
  // its paddings and comes to 90. Heights measured before the widths were set would come from the
  // old width of 1.
  EXPECT_EQ(Places(panel), "20 20 160 50");
  EXPECT_EQ(Places(page), "0 0 200 90, 0 90 10 10");
  EXPECT_EQ(page.Rect().Size().y, 100);
}

// The column does not control its children, so it has to see the heights that their own fitters
// give them: 40 for each part and 60 / 2 = 30 for the picture.
TEST_F(LayoutTest, FittersInsideAGroupThatKeepsSizes) {
  Object& page = Box(*root, {200, 500});
  page.Add<ColumnLayout>();
  for (int i = 0; i < 2; ++i) {
    Object& part = Box(page, {100, 1});
    part.Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
    part.Add<ColumnLayout>();
    Box(part, {10, 40});
  }
  Object& picture = Box(page, {60, 1});
  picture.Add<AspectFitter>().SetRatio(2);
  picture.Get<AspectFitter>().SetMode(AspectMode::HeightFollows);
  Box(page, {10, 10});
  Frame();
  EXPECT_EQ(Places(page), "0 0 100 40, 0 40 100 40, 0 80 60 30, 0 110 10 10");
}

TEST_F(LayoutTest, GridsFillLinesInTheirOrder) {
  const struct {
    const char* what;
    int columns, rows, count;
    Corner start;
    Axis along;
    bool alignLast;
    const char* places;  // column and row of each child
  } cases[] = {
      {"as many as fit", 0, 0, 4, Corner::UpperLeft, Axis::Horizontal, false, "0,0 1,0 2,0 0,1"},
      {"two columns from the right", 2, 0, 3, Corner::UpperRight, Axis::Horizontal, false, "1,0 0,0 1,1"},
      {"two rows, downward, from below", 0, 2, 3, Corner::LowerLeft, Axis::Vertical, false, "0,1 0,0 1,1"},
      {"the last line by itself", 3, 0, 7, Corner::UpperLeft, Axis::Horizontal, true,
       "0,0 1,0 2,0 0,1 1,1 2,1 1,2"},
      {"the last line is full", 3, 0, 3, Corner::UpperLeft, Axis::Horizontal, true, "0,0 1,0 2,0"},
  };
  for (const auto& each : cases) {
    // 320 holds exactly three cells: 3 * 100 + 2 * 10.
    Object& list = Box(*root, {320, 500});
    auto& grid = list.Add<GridLayout>();
    grid.SetCell({100, 50});
    grid.SetSpacing({10, 10});
    grid.SetStart(each.start, each.along);
    // Called only for a count above 0, since each of the two setters resets the other's count.
    if (each.columns) grid.SetColumns(each.columns);
    if (each.rows) grid.SetRows(each.rows);
    // With the seventh child alone in its line, centring puts it at (320 - 100) / 2 = 110, which
    // reads as column 1.
    if (each.alignLast) grid.SetAlignsLastLine(true), grid.SetAlignment(Alignment::Top);
    for (int i = 0; i < each.count; ++i) Box(list, {1, 1});
    Frame();
    std::string found;
    for (const auto& child : list.Children()) {
      // From the centre back to the upper left corner. Cells repeat every 110 across and every 60
      // down, and y is negative below the top, so (110, -60) reads as 1,1.
      const Vec2 at = child->Rect().AnchoredPosition() - child->Rect().SizeDelta() * Vec2{0.5f, -0.5f};
      found += (found.empty() ? "" : " ") + std::to_string(int(at.x / 110)) + "," +
               std::to_string(int(-at.y / 60));
      EXPECT_EQ(child->Rect().Size(), Vec2(100, 50));
    }
    EXPECT_EQ(found, each.places) << each.what;
  }
}

TEST_F(LayoutTest, PicturesKeepTheirShapeInsideTheParent) {
  Object& frame = Box(*root, {200, 100});
  Object& picture = Box(frame, {1, 1});
  auto& fitter = picture.Add<AspectFitter>();
  Frame();
  EXPECT_EQ(Place(picture), "50 0 100 100");
  fitter.SetMode(AspectMode::Cover);
  Frame();
  // Covering takes the longer side, 200, and hangs over evenly: (100 - 200) / 2 = -50.
  EXPECT_EQ(Place(picture), "0 -50 200 200");
  fitter.SetMode(AspectMode::FitInside);
  frame.Rect().SetSizeDelta({50, 100});  // followed without being told
  Frame();
  EXPECT_EQ(Place(picture), "0 25 50 50");
}

// Arrange runs once for each axis, so one layout of the group adds 2.
struct Counting : LayoutGroup {
  int passes = 0;
  void Arrange(Axis) override { ++passes; }
};

TEST_F(LayoutTest, OnlyWhatChangedIsLaidOut) {
  Object& list = Box(*root, {200, 100});
  auto& group = list.Add<Counting>();
  Object& child = Box(list, {10, 10});
  Frame();
  EXPECT_EQ(group.passes, 2);
  child.Rect().SetAnchoredPosition({5, 5});
  child.SetScale(2);
  Frame();
  EXPECT_EQ(group.passes, 2);
  root->Rect().SetSizeDelta({500, 500});  // it does not stretch
  Frame();
  EXPECT_EQ(group.passes, 2);
  // Now the list stretches with the root, whose new size therefore reshapes it. Both changes fall
  // into one frame and cost a single layout.
  list.Rect().SetAnchors({0, 0}, {1, 1});
  root->Rect().SetSizeDelta({600, 500});
  Frame();
  EXPECT_EQ(group.passes, 4);
}

TEST_F(LayoutTest, RebuildsOnDemandAndAfterTheEndOfTheFrame) {
  Object& list = Box(*root, {200, 100});
  list.Add<ColumnLayout>();
  Object& a = Box(list, {10, 10});
  Object& b = Box(list, {10, 10});
  The<Layouts>().FinishNow(list);
  EXPECT_EQ(Place(b), "0 10 10 10");

  std::string seen;
  // What the task needs comes in as parameters, which live in the coroutine's own frame across the
  // wait.
  auto change = [](Object* a, Object* b, std::string* seen) -> Task<> {
    co_await EndOfFrame();
    *seen = Place(*b);
    a->Rect().SetSizeDelta({10, 50});
  };
  a.Rect().SetSizeDelta({10, 30});
  auto task = change(&a, &b, &seen);
  Frame();
  // The task sees the layout of the 30 already done. Its change to 50 is then laid out within the
  // same frame.
  EXPECT_EQ(seen, "0 30 10 10");
  EXPECT_EQ(Place(b), "0 50 10 10");
}

}  // namespace
}  // namespace engine::ui
