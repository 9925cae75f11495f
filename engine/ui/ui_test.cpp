/*
 * Sends pointer and key input through the window and checks which buttons hear a click. The UiTest
 * cases cover canvas units, overlapping buttons, groups, masks, drags and a second finger.
 * TapperTest piles buttons up at one place and taps in a steady beat, to see how long a tap is
 * ignored after something new has appeared under the finger. Clicks add the button's name to
 * heard, so its text gives their order too.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/fingers.h"
#include "engine/ui/image.h"

namespace engine::ui {
namespace {

struct UiTest : testing::Test {
  Context context;
  Object* root = nullptr;
  std::string heard;
  Bag bag;

  UiTest() {
    The<Window>().Open({360, 640});
    The<Pointers>().Listen();
    root = &CreateObject("root");
    root->Add<Canvas>();
  }
  Object& Box(const char* name, Object& parent, engine::Rect area) {
    Object& box = parent.AddChild(name);
    RectTransform& rect = box.GetOrAddRect();
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 0});
    rect.SetAnchoredPosition(area.Low());
    rect.SetSizeDelta(area.Size());
    box.Add<Image>();
    return box;
  }
  Button& MakeButton(const char* name, Object& parent, engine::Rect area) {
    Button& button = Box(name, parent, area).Add<Button>();
    bag += button.OnClick().Subscribe([this, name] { heard += name; });
    return button;
  }
  void Send(InputKind kind, Vec2 units) {  // half a pixel per unit here
    The<Window>().Send({kind, 0, units * 0.5f});
    The<Loop>().Step(0.02f);
  }
  void Tap(Vec2 point) {
    Send(InputKind::PointerDown, point);
    Send(InputKind::PointerUp, point);
  }
};

TEST_F(UiTest, CanvasUnitsFollowTheWindow) {
  EXPECT_EQ(root->Rect().Size(), Vec2(720, 1280));
  The<Window>().Resize(1280, 640);
  // The height of 640 pixels still makes 1280 units, at half a pixel each, so 1280 pixels of width
  // become 2560 units.
  EXPECT_EQ(root->Rect().Size(), Vec2(2560, 1280));
  EXPECT_EQ(The<Sprites>().Scale(), 0.5f);
  The<Window>().Resize(400, 720);  // pictures are made a little larger than shown, not anew for each pixel
  EXPECT_EQ(The<Sprites>().Scale(), 0.75f);

  root->SetActive(false);
  The<Window>().Resize(360, 640);
  root->SetActive(true);
  EXPECT_EQ(root->Rect().Size(), Vec2(720, 1280));
}

TEST_F(UiTest, AClickNeedsPressAndReleaseOnTheSameButton) {
  MakeButton("a", *root, {0, 0, 100, 100});
  Button& b = MakeButton("b", *root, {50, 0, 100, 100});
  Tap({20, 20});
  Tap({70, 20});  // both lie there; the later one is above
  EXPECT_EQ(heard, "ab");
  Send(InputKind::PointerDown, {20, 20});
  Send(InputKind::PointerUp, {70, 20});
  EXPECT_EQ(heard, "ab");
  // A disabled button still takes the touch where it lies on top, so the tap at 70 does not fall
  // through to a.
  b.SetInteractable(false);
  Tap({70, 20});
  EXPECT_EQ(heard, "ab");
  EXPECT_EQ(b.GetLook(), Look::Disabled);
  b.SetInteractable(true);
  Send(InputKind::PointerDown, {70, 20});
  b.GetObject().SetActive(false);  // switched off and on again during the press: no click
  Send(InputKind::PointerMove, {71, 20});
  b.GetObject().SetActive(true);
  Send(InputKind::PointerUp, {70, 20});
  EXPECT_EQ(heard, "ab");
}

TEST_F(UiTest, GroupsAndMasksKeepTouchesAway) {
  Object& panel = Box("panel", *root, {0, 0, 100, 100});
  panel.Add<Mask>();
  Group& group = panel.Add<Group>();
  Button& a = MakeButton("a", panel, {0, 0, 300, 100});
  Tap({200, 20});
  EXPECT_EQ(heard, "");
  group.SetInteractable(false);
  EXPECT_EQ(a.GetLook(), Look::Disabled);
  Tap({20, 20});
  EXPECT_EQ(heard, "");
  group.SetInteractable(true);
  Tap({20, 20});
  EXPECT_EQ(heard, "a");
  group.SetBlocksTouches(false);
  // ObjectAt takes pixels, and (10, 10) is the unit point (20, 20) that was just tapped. Once the
  // group lets touches through, neither the button nor the panel's own image is found there.
  EXPECT_EQ(The<Canvases>().ObjectAt({10, 10}), nullptr);
}

TEST_F(UiTest, APressWhoseReleaseWasLostIsNoClick) {
  MakeButton("a", *root, {0, 0, 100, 100});
  Send(InputKind::PointerDown, {20, 20});
  // A second press without a release starts over, so the one release that follows makes one click
  // and not two.
  Send(InputKind::PointerDown, {20, 20});
  EXPECT_EQ(heard, "");
  Send(InputKind::PointerUp, {20, 20});
  EXPECT_EQ(heard, "a");
}

struct Dragged : Component, IDrag {
  std::string told;
  void OnBeginDrag(const PointerEvent&) override { told += "b"; }
  void OnDrag(const PointerEvent& event) override { told += std::to_string(int(event.delta.x)); }
  void OnEndDrag(const PointerEvent&) override { told += "e"; }
};

TEST_F(UiTest, DraggingAListIsNoClickOnItsRow) {
  Object& list = Box("list", *root, {0, 0, 400, 400});
  Dragged& dragged = list.Add<Dragged>();
  Button& row = MakeButton("row", list, {0, 0, 400, 100});
  Send(InputKind::PointerDown, {50, 50});
  EXPECT_EQ(row.GetLook(), Look::Pressed);
  Send(InputKind::PointerMove, {52, 50});
  Send(InputKind::PointerMove, {90, 50});
  EXPECT_NE(row.GetLook(), Look::Pressed);
  Send(InputKind::PointerMove, {100, 50});
  Send(InputKind::PointerUp, {100, 50});
  EXPECT_EQ(heard, "");
  // In pixels the finger is at 25, 26, 45 and 50. One pixel is too little to begin a drag; at 45
  // it begins, and its first delta counts from the press, 45 - 25 = 20. Then comes 50 - 45 = 5, so
  // the text is b, 20, 5, e.
  EXPECT_EQ(dragged.told, "b205e");
  Tap({50, 50});
  EXPECT_EQ(heard, "row");
}

struct SelfDestroyer : Component, IPointerClick {
  void OnPointerClick(const PointerEvent&) override { GetObject().Root().Destroy(); }
};

TEST_F(UiTest, AScreenMayGoFromInsideItsOwnClick) {
  Box("close", *root, {0, 0, 100, 100}).Add<SelfDestroyer>();
  Tap({20, 20});
  EXPECT_EQ(The<Canvases>().ObjectAt({10, 10}), nullptr);
}

// Taps at one place, with so many seconds from one tap to the next.
class TapperTest : public UiTest {
 protected:
  static constexpr Vec2 kPlace{50, 50};

  static void Wait(float seconds) {
    for (; seconds > 0.001f; seconds -= 0.01f) The<Loop>().Step(0.01f);
  }
  // How long it takes until the button hears him; 0: never.
  float TapUntilHeard(const char* name, float beat) {
    heard.clear();
    for (float time = beat; time < 5; time += beat) {
      // The tap itself takes two frames of 0.02 seconds, so waiting 0.04 less keeps the beat.
      Wait(beat - 0.04f);
      Tap(kPlace);
      if (heard.find(name) != std::string::npos) return time;
    }
    return 0;
  }
  Button& Make(const char* name, TapMeaning meaning = {}) {
    // All of them lie at the same place, so the one made last is on top, and the others come to
    // light as those above go.
    Button& button = MakeButton(name, *root, {0, 0, 100, 100});
    button.SetMeaning(std::move(meaning));
    return button;
  }
  void GoesWhenTapped(Button& button) {
    bag += button.OnClick().Subscribe([&] { button.GetObject().SetActive(false); });
  }
};

TEST_F(TapperTest, WhoTapsOnIsHeardWithinASecondAndBuysOnlyWhatHeInsistsOn) {
  Make("ware", {.effect = TapEffect::Costs});
  Button &away = Make("away", {.effect = TapEffect::LeadsAway}), &free = Make("free");
  for (Button* button : {&away, &free}) GoesWhenTapped(*button);
  Button& cover = Make("cover");
  GoesWhenTapped(cover);
  // Brings the three upper buttons back and taps the cover away, which leaves free on top, then
  // away, then ware. Each beat thus starts from the same pile.
  const auto coverAll = [&] {
    for (Button* button : {&away, &free, &cover}) button->GetObject().SetActive(true);
    Wait(1);
    Tap(kPlace);
  };
  for (const float beat : {0.16f, 0.2f, 0.25f, 0.33f, 0.4f, 0.5f, 0.7f}) {
    coverAll();
    EXPECT_TRUE(The<Pointers>().WouldIgnoreTap(kPlace * 0.5f)) << "he cannot have seen it yet";
    const float toSee = TapUntilHeard("free", beat), toStop = TapUntilHeard("away", beat);
    // With a beat of 0.16 the taps at 0.16 and 0.32 come too early, and the one at 0.48 is the
    // first that may be heard. With 0.7 the first tap is already late enough.
    EXPECT_GE(toSee, 0.4f) << beat;
    EXPECT_LE(toSee, std::max(beat, 0.8f)) << beat;
    EXPECT_GE(toStop, 0.7f) << beat;
    EXPECT_LE(toStop, std::max(2 * beat, 1.0f)) << beat;
    const float toInsist = TapUntilHeard("ware", beat);
    // What costs something has to be tapped for about two seconds: with a beat of 0.5 it is heard
    // at 2.0 or 2.5.
    EXPECT_GE(toInsist, 1.9f) << beat;
    EXPECT_LE(toInsist, 2.1f + beat) << beat;
    EXPECT_FLOAT_EQ(TapUntilHeard("ware", beat), beat) << "from now on he means it";
  }
  coverAll();
  for (const char* button : {"free", "away"}) TapUntilHeard(button, 0.5f);
  EXPECT_LT(TapUntilHeard("ware", 0.85f), 1) << "whoever has paused means it";
}

TEST_F(TapperTest, AButtonSaysWhenItMeansSomethingElse) {
  Button& button = Make("take", {"take"});
  Tap(kPlace);
  button.SetMeaning({"go", TapEffect::Costs});
  EXPECT_GE(TapUntilHeard("take", 0.2f), 1.9f);
  button.SetMeaning({"take"});
  EXPECT_GT(TapUntilHeard("take", 0.2f), 0);

  // Of a heap each one means the same.
  for (int i = 0; i < 3; ++i) GoesWhenTapped(Make("coin", {"coin"}));
  Wait(1);
  // The three taps take 0.12 seconds together, far less than a new meaning would need, and each
  // one uncovers the next coin.
  for (int i = 0; i < 3; ++i) Tap(kPlace);
  EXPECT_TRUE(heard.ends_with("coincoincoin"));
}

TEST_F(TapperTest, WhatComesByItselfOrAfterAnotherActionIsNotHammeredAt) {
  Button& below = Make("below", {.effect = TapEffect::Costs});
  Button& cover = Make("cover");
  GoesWhenTapped(cover);
  Tap(kPlace);
  The<Window>().Send({.kind = InputKind::KeyDown, .key = "Escape"});
  Tap(kPlace);
  EXPECT_EQ(std::exchange(heard, ""), "coverbelow") << "who has pressed a key means something new";

  below.GetObject().SetActive(true);
  MakeButton("aside", *root, {200, 0, 100, 100});
  The<Pointers>().Startle();
  // Nothing has been tapped at this place before, yet the tap right after Startle is ignored; half
  // a second later the same tap counts.
  Tap({250, 50});
  EXPECT_EQ(heard, "");
  Wait(0.5f);
  Tap({250, 50});
  EXPECT_EQ(heard, "aside");
}

TEST_F(UiTest, ASecondFingerCountsOnlyWhereItIsWanted) {
  MakeButton("a", *root, {0, 0, 100, 100});
  MakeButton("b", *root, {200, 0, 100, 100});
  for (bool multiTouch : {true, false}) {
    The<Fingers>().multiTouch = multiTouch;
    Send(InputKind::PointerDown, {50, 50});
    // The second finger is at (250, 50) in units, which is on b. Its press and release fall within
    // the first finger's press, so b is heard before a if it counts at all.
    for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp})
      The<Window>().Send({kind, 1, {125, 25}});
    Send(InputKind::PointerUp, {50, 50});
    EXPECT_EQ(std::exchange(heard, ""), multiTouch ? "ba" : "a");
  }
}

}  // namespace
}  // namespace engine::ui
