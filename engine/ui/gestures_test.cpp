/*
 * Tests pinching, drags in nested lists, the drag threshold and the radial layout by sending input
 * through a window, as a player would. Each event is followed by one step of the loop, and what
 * the components tell is gathered as short strings that show the order of the calls as well.
 */
#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/nested_drag.h"
#include "engine/ui/pinch.h"
#include "engine/ui/radial_layout.h"
#include "engine/ui/touch_helpers.h"

namespace engine::ui {
namespace {

struct GesturesTest : testing::Test {
  GesturesTest() {
    The<Window>().Open({720, 1280});
    The<Pointers>().Listen();
    root = &CreateObject("root");
    root->Add<Canvas>();
  }
  static Object& AddArea(Object& parent) {
    Object& area = parent.AddChild("area");
    area.GetOrAddRect().Fill();
    area.Add<EmptyGraphic>();
    return area;
  }
  static void Send(InputKind kind, Vec2 point, int pointer = 0, Vec2 wheel = {}) {
    The<Window>().Send({kind, pointer, point, wheel});
    The<Loop>().Step(0.02f);
  }
  // Made before the constructor's body, which already uses what The gives, and destroyed after the
  // bag with its subscriptions.
  Context context;
  Object* root = nullptr;
  Bag bag;
};

TEST_F(GesturesTest, TwoFingersOrTheWheelPinch) {
  auto& pinch = AddArea(*root).Add<PinchZoomUI>();
  std::string told;
  bag += pinch.OnPinchStarted().Subscribe([&] { told += "("; });
  bag += pinch.OnPinchEnded().Subscribe([&] { told += ")"; });
  bag += pinch.OnScaleDiffChanged().Subscribe(
      [&](float by) { told += std::to_string(std::lround(by * 1000)) + " "; });
  // The fingers start 200 apart. Moving to 150 tells 0.05, then moving to 180 tells -0.03: a
  // thousandth for each unit, positive when they close in. The third finger changes nothing, and
  // lifting the first ends the pinch.
  Send(InputKind::PointerDown, {100, 100}, 1);
  Send(InputKind::PointerDown, {300, 100}, 2);
  Send(InputKind::PointerMove, {250, 100}, 2);
  Send(InputKind::PointerDown, {600, 600}, 3);
  Send(InputKind::PointerMove, {500, 500}, 3);
  Send(InputKind::PointerUp, {500, 500}, 3);
  Send(InputKind::PointerMove, {70, 100}, 1);
  Send(InputKind::PointerUp, {70, 100}, 1);
  EXPECT_EQ(std::exchange(told, ""), "(50 -30 )");
  // The second finger is still down, so this starts a pinch at once, and switching detection off
  // ends it: "()".
  Send(InputKind::PointerDown, {100, 100}, 1);
  pinch.SetDetectEnabled(false);
  pinch.SetDetectEnabled(true);
  Send(InputKind::PointerDown, {600, 600}, 3);  // counts as the first
  // The wheel makes a whole pinch of its own, with start, change and end.
  Send(InputKind::Wheel, {100, 100}, 0, {0, 1});
  EXPECT_EQ(told, "()(-100 )");
}

// Writes one sign for each call: "?" for a possible drag, "(" for its begin, "-" for a move and
// ")" for its end.
struct DragNotes final : Component, INestedDragHelper {
  bool CanInteract() const override { return takes; }
  void OnInitializePotentialDrag(const PointerEvent&) override { told += "?"; }
  void OnBeginDrag(const PointerEvent&) override { told += "("; }
  void OnDrag(const PointerEvent&) override { told += "-"; }
  void OnEndDrag(const PointerEvent&) override { told += ")"; }
  bool takes = true;
  std::string told;
};

TEST_F(GesturesTest, ARowKeepsTheDragsAlongItsAxisAndGivesTheOthersToItsList) {
  Object& list = AddArea(*root);
  Object& row = AddArea(list);
  auto& view = list.Add<ScrollView>();
  view.SetMovement(Movement::Free);
  auto& outer = list.Add<DragNotes>();
  auto& own = row.Add<DragNotes>();
  Reading reading;
  ReadInto(Json::Parse(R"({"horizontal": true})"), row.Add<NestedScrollDrag>(), reading);
  // Presses, moves once, then releases or switches the row off. The result has the row's notes, a
  // bar, the list's notes, and "list" if the view was being dragged; that is read before the
  // release, which ends the drag.
  auto drag = [&](Vec2 way, bool isReleased = true) {
    own.told = outer.told = "";
    Send(InputKind::PointerDown, {300, 600});
    Send(InputKind::PointerMove, Vec2{300, 600} + way);
    const bool movesList = view.IsDragged();
    isReleased ? Send(InputKind::PointerUp, Vec2{300, 600} + way) : row.SetActive(false);
    return own.told + "|" + outer.told + (movesList ? " list" : "");
  };
  // Along the axis the row keeps the drag, and equally far both ways counts as along it. The list
  // then hears only of the possible drag.
  EXPECT_EQ(drag({40, 10}), "?(-)|?");
  EXPECT_EQ(drag({30, 30}), "?(-)|?");
  EXPECT_EQ(drag({10, 40}), "?|?(-) list");
  // A row that takes nothing gives even drags along its axis to the list.
  own.takes = false;
  EXPECT_EQ(drag({40, 10}), "|?(-) list");
  // Switching the row off in the middle of a drag must still end it for the list.
  EXPECT_EQ(drag({10, 40}, false), "|?(-) list");
  EXPECT_FALSE(view.IsDragged());
}

TEST_F(GesturesTest, TheThresholdOfDragsFollowsAKnownDensity) {
  // A density of 0 stands for an unknown one and gives 10. The corrector is gone after one step,
  // so each round adds a new one.
  for (auto [density, threshold] : {std::pair(0.0f, 10), {420.9f, 20}}) {
    The<Screen>().SetDotsPerInch(density);
    root->Add<DragCorrector>();
    The<Loop>().Step(0.02f);
    EXPECT_EQ(The<Pointers>().DragThreshold(), threshold);
    EXPECT_EQ(root->Find<DragCorrector>(), nullptr);
  }
}

TEST_F(GesturesTest, ARadialLayoutSharesItsArc) {
  Object& arc = root->AddChild("arc");
  arc.Add<RadialLayout>().SetArc(0, 180, 0);
  for (int i = 0; i < 4; ++i) arc.AddChild("item").GetOrAddRect();
  The<Layouts>().FinishNow();
  for (size_t i = 0; i < 4; ++i) {
    const Vec2 at = arc.Child(i).Rect().AnchoredPosition();
    // Four items share 180 degrees in steps of 180 / 4 = 45, so the last is at 135 and the end of
    // the arc stays free.
    EXPECT_NEAR(std::atan2(at.y, at.x) / kDegrees, 45.0f * float(i), 0.01);
    EXPECT_NEAR(at.Length(), 100, 0.01);
  }
}

}  // namespace
}  // namespace engine::ui
