/*
 * Drives ScrollView with simulated input in frames of a fixed length and checks where the content
 * ends up, what is told and which object takes a touch. The fixture puts a canvas on root, and
 * each test builds its views below it. Input enters through the window, so the way from a pointer
 * event to the view is tested along with the scrolling. Drag leaves the finger down until a test
 * sends PointerUp itself.
 */
#include "engine/ui/scroll_view.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/seen_rows.h"

namespace engine::ui {
namespace {

struct ScrollTest : testing::Test {
  Context context;
  Object* root = nullptr;
  Bag bag;

  ScrollTest() {
    The<Window>().Open({720, 1280});
    The<Pointers>().Listen();
    root = &CreateObject("root");
    root->Add<Canvas>();
  }
  // A view with its lower left corner at (0, 0) of its parent, and a content that hangs in its upper left.
  static ScrollView& MakeView(Object& parent, Vec2 size, Vec2 contentSize) {
    Object& object = parent.AddChild("view");
    RectTransform& rect = object.GetOrAddRect();
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 0});
    rect.SetSizeDelta(size);
    RectTransform& content = object.AddChild("content").GetOrAddRect();
    content.SetAnchors({0, 1}, {0, 1});
    content.SetPivot({0, 1});
    content.SetSizeDelta(contentSize);
    return object.Add<ScrollView>();
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) The<Loop>().Step(0.02f);
  }
  static void Send(InputKind kind, Vec2 point) {
    The<Window>().Send({kind, 0, point});
    Frames(1);
  }
  // Pressed at a point and moved on in steps of a frame each.
  static void Drag(Vec2 from, Vec2 way, int steps = 5) {
    Send(InputKind::PointerDown, from);
    for (int i = 1; i <= steps; ++i) Send(InputKind::PointerMove, from + way * (float(i) / float(steps)));
  }
  // The anchor is the view's upper left corner and the pivot the content's, so y is how far the
  // list has moved up from its beginning, and x is negative once it has moved left.
  static Vec2 Position(const ScrollView& view) { return view.Content()->Rect().AnchoredPosition(); }
};

// Counts a draw and a touch query alike. Saying no to the touch lets the search go on to the other
// rows, and mutable lets the const query count.
struct VisitedRow final : Element {
  void Draw(const DrawState&) override { ++visits; }
  bool IsTouched(const TouchState&) const override { return ++visits, false; }
  mutable int visits = 0;
};

TEST_F(ScrollTest, RowsFarFromTheViewAreLeftAlone) {
  ScrollView& view = MakeView(*root, {100, 300}, {100, 2000});
  view.Content()->Add<ColumnLayout>();
  view.Content()->Add<SeenRows>();
  std::vector<VisitedRow*> rows;
  for (int i = 0; i < 20; ++i) rows.push_back(&view.Content()->AddChild("row").Add<VisitedRow>());
  Frames(1);
  view.MoveTo({0, 1050}, 0);
  for (VisitedRow* row : rows) row->visits = 0;
  DrawList list;
  The<Canvases>().Draw(list);
  The<Canvases>().ObjectAt({50, 50});
  // With rows 100 high the view shows 1050 to 1350 from the top, and the margin of 100 makes that
  // 950 to 1450. Row 9 ends at 1000 and row 14 begins at 1400, so 9 to 14 are visited twice, once
  // drawn and once asked.
  for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(rows[i]->visits, i >= 9 && i <= 14 ? 2 : 0) << i;
}

TEST_F(ScrollTest, AFlingGoesOnAndComesToRestWithinTheContent) {
  ScrollView& view = MakeView(*root, {400, 400}, {400, 5000});
  Frames(1);
  Drag({200, 100}, {30, 200});
  const float dragged = Position(view).y;
  EXPECT_GT(dragged, 150);
  EXPECT_EQ(Position(view).x, 0);
  Send(InputKind::PointerUp, {230, 300});
  // The finger moved 40 units in each frame of 0.02 seconds, which is 2000 a second, so 500 is a
  // loose lower bound.
  EXPECT_GT(view.Velocity().y, 500);
  Frames(400);
  EXPECT_GT(Position(view).y, dragged + 300);
  EXPECT_EQ(view.Velocity(), Vec2());
  view.SetVelocity({0, 1e6f});
  Frames(200);
  EXPECT_FLOAT_EQ(Position(view).y, 4600);
  EXPECT_FLOAT_EQ(view.NormalizedPosition().y, 0);
}

TEST_F(ScrollTest, WhatIsPulledOverTheEndComesBack) {
  ScrollView& view = MakeView(*root, {400, 400}, {400, 1000});
  for (Movement movement : {Movement::Elastic, Movement::Clamped, Movement::Free}) {
    view.SetMovement(movement);
    view.Stop();
    view.SetNormalizedPosition({0, 1});
    Frames(1);
    Drag({200, 300}, {0, -200});
    const float pulled = -Position(view).y;
    const float expected = movement == Movement::Elastic ? 75 : movement == Movement::Clamped ? 0 : 160;
    // The tolerance grows with the expected pull, yet the ranges stay apart: up to 1 for Clamped,
    // 49 to 101 for Elastic and about 106 to 214 for Free.
    EXPECT_NEAR(pulled, expected, 1 + expected / 3) << int(movement);
    // The speed is zeroed before and after the release, so that no fling left from the drag mixes
    // with the way back to the edge.
    view.SetVelocity({});
    Send(InputKind::PointerUp, {200, 100});
    view.SetVelocity({});
    Frames(60);
    if (movement == Movement::Free) {
      EXPECT_GT(-Position(view).y, 150);
    } else {
      EXPECT_NEAR(Position(view).y, 0, 0.01f);
    }
  }
}

TEST_F(ScrollTest, PositionsAreNumbersWhateverTheSizes) {
  const struct {
    Vec2 view, content;
  } cases[] = {{{400, 400}, {400, 100}}, {{0, 0}, {0, 0}}, {{0, 0}, {100, 100}}, {{400, 400}, {400, 400}}};
  // The height left to scroll, content less view, is -300, 0, 100 and 0 in these cases, so a plain
  // division by it would fail to give a number in two of them.
  for (const auto& each : cases) {
    ScrollView& view = MakeView(*root, each.view, each.content);
    view.SetAxes(true, true);
    Drag({0, 0}, {50, 50});
    Send(InputKind::PointerUp, {50, 50});
    view.SetNormalizedPosition({0.5f, 0.5f});
    view.SetVelocity({100, 100});
    Frames(60);
    const Vec2 position = view.NormalizedPosition(), content = Position(view);
    EXPECT_TRUE(std::isfinite(position.x + position.y + content.x + content.y));
    EXPECT_TRUE(position == Vec2(0, 1) || each.content.y > each.view.y);
    view.GetObject().Destroy();
  }
}

TEST_F(ScrollTest, EveryChangeOfWhatIsSeenIsTold) {
  ScrollView& view = MakeView(*root, {400, 400}, {400, 1000});
  Frames(1);
  std::vector<float> heard;
  bag += view.OnMoved().Subscribe([&](Vec2 position) { heard.push_back(std::round(position.y * 100)); });
  Frames(5);
  view.SetNormalizedPosition({0, 0.5f});
  Frames(5);
  view.Content()->Rect().SetAnchoredPosition({0, 600});
  Frames(5);
  view.Content()->Rect().SetSizeDelta({400, 1600});
  Frames(5);
  // With 600 to scroll, 300 is half and reads 50, and 600 is the end and reads 0. Growing to 1600
  // leaves the content at 600 of now 1200, which is 50 again. The five frames after each change
  // show that it is told once.
  EXPECT_EQ(heard, (std::vector<float>{50, 0, 50}));
}

struct Listening : Component, IDrag {
  std::string heard;
  void OnBeginDrag(const PointerEvent&) override { heard += "begin "; }
  void OnDrag(const PointerEvent&) override {}
  void OnEndDrag(const PointerEvent&) override { heard += "end "; }
};

TEST_F(ScrollTest, ADragTheOtherWayGoesToTheViewAround) {
  ScrollView& page = MakeView(*root, {400, 800}, {400, 2000});
  ScrollView& strip = MakeView(*page.Content(), {400, 2000}, {1000, 2000});
  strip.SetAxes(true, false);
  auto& besidePage = page.GetObject().Add<Listening>();
  auto& besideStrip = strip.GetObject().Add<Listening>();
  Frames(1);
  Drag({200, 200}, {10, 100});
  // The inner strip gives the mostly vertical drag away: the listener beside it hears begin and
  // end with the finger still down, while the one beside the page has heard a begin and no end
  // yet.
  EXPECT_EQ(besideStrip.heard + "/ " + besidePage.heard, "begin end / begin ");
  EXPECT_TRUE(page.IsDragged());
  EXPECT_FALSE(strip.IsDragged());
  Send(InputKind::PointerUp, {210, 300});
  EXPECT_GT(Position(page).y, 50);
  EXPECT_EQ(Position(strip).x, 0);
  EXPECT_FALSE(page.IsDragged());

  // Speed left from the release would otherwise move the page on and spoil the comparison with
  // before.
  page.Stop();
  const float before = Position(page).y;
  Drag({200, 200}, {-100, 10});
  EXPECT_LT(Position(strip).x, -50);
  EXPECT_EQ(Position(page).y, before);
  Send(InputKind::PointerUp, {100, 210});
}

TEST_F(ScrollTest, TheWheelStopsAtTheEndAndMovesWhatItCan) {
  ScrollView& page = MakeView(*root, {400, 400}, {400, 1000});
  ScrollView& strip = MakeView(*page.Content(), {400, 1000}, {1000, 100});
  strip.SetAxes(true, false);
  Frames(1);
  auto wheel = [](float lines) {
    The<Window>().Send({InputKind::Wheel, 0, {100, 100}, {0, lines}});
    Frames(30);
  };
  wheel(-2);
  EXPECT_GT(Position(page).y, 100);
  EXPECT_EQ(Position(strip).x, 0);
  wheel(-100);
  EXPECT_EQ(Position(page).y, 600);
  wheel(100);
  EXPECT_EQ(Position(page).y, 0);
}

TEST_F(ScrollTest, ScrollsToAChild) {
  ScrollView& view = MakeView(*root, {400, 400}, {400, 10});
  view.Content()->Add<ColumnLayout>();
  view.Content()->Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
  std::vector<Object*> rows;
  for (int i = 0; i < 10; ++i) {
    rows.push_back(&view.Content()->AddChild("row"));
    rows.back()->GetOrAddRect().SetSizeDelta({400, 100});
  }
  view.ScrollTo(*rows[3]);  // also before the first frame
  EXPECT_FLOAT_EQ(Position(view).y, 300);
  view.ScrollTo(*rows[3], 0, 0.5f);
  // Row 3 begins at 300. The last argument places it within the 300 that a row of 100 leaves free
  // in a view of 400: 300 - 0.5 * 300 is 150, which centres the row.
  EXPECT_FLOAT_EQ(Position(view).y, 150);
  view.ScrollTo(*rows[9], 0.2f);  // as far as it goes
  Frames(3);
  EXPECT_TRUE(Position(view).y > 150 && Position(view).y < 600);
  Frames(20);
  EXPECT_FLOAT_EQ(Position(view).y, 600);
}

TEST_F(ScrollTest, TheBarFollowsAndLeads) {
  ScrollView& view = MakeView(*root, {400, 400}, {400, 1600});
  RectTransform& rect = view.GetObject().AddChild("bar").GetOrAddRect();
  rect.SetAnchors({1, 0}, {1, 1});
  rect.SetPivot({1, 0.5f});
  rect.SetSizeDelta({8, 0});
  view.GetObject().Child("bar")->Add<ScrollBar>();
  Frames(1);
  Drag({396, 350}, {0, -150});  // the handle is 100 long and at the top
  // The handle is 400 * 400 / 1600 = 100 long and has 300 to go, so 150 down is half the way.
  EXPECT_FLOAT_EQ(view.NormalizedPosition().y, 0.5f);
  Send(InputKind::PointerUp, {396, 200});
  Send(InputKind::PointerDown, {396, 20});
  EXPECT_FLOAT_EQ(view.NormalizedPosition().y, 0);
  Send(InputKind::PointerUp, {396, 20});
  view.Content()->Rect().SetSizeDelta({400, 300});
  Frames(60);
  EXPECT_EQ(The<Canvases>().ObjectAt({396, 200}), &view.GetObject());  // nothing to scroll: no bar
}

}  // namespace
}  // namespace engine::ui
