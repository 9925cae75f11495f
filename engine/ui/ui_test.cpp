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
    The<Pointers>();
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
  EXPECT_EQ(The<Canvases>().ObjectAt({10, 10}), nullptr);
}

TEST_F(UiTest, APressWhoseReleaseWasLostIsNoClick) {
  MakeButton("a", *root, {0, 0, 100, 100});
  Send(InputKind::PointerDown, {20, 20});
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

struct Coin : Component, IPointerClick {
  void OnPointerClick(const PointerEvent&) override { GetObject().Destroy(); }
  double IgnoresOldTaps() const override { return seconds; }
  double seconds = 0;
};

TEST_F(UiTest, WhoTapsOnAndOnDoesNotMeanWhatHasComeBelowHisFinger) {
  const Vec2 place{50, 50};
  const auto wait = [](float seconds) {
    for (; seconds > 0; seconds -= 0.05f) The<Loop>().Step(0.05f);
  };
  MakeButton("below", *root, {0, 0, 100, 100});
  Button& cover = MakeButton("cover", *root, {0, 0, 100, 100});
  int left = 0;
  bag += cover.OnClick().Subscribe([&] { cover.GetObject().SetActive(--left > 0); });
  struct Player {
    int taps;           // until the cover goes
    float beat, pause;  // seconds between his taps, and before the one that counts
  };
  for (const Player& player : {Player{1, 0.25f, 0.45f}, {3, 0.25f, 0.85f}, {3, 0.5f, 0.85f}}) {
    cover.GetObject().SetActive(true);
    left = player.taps;
    for (int i = 0; i < 8; ++i) {
      Tap(place);
      wait(player.beat);
    }
    EXPECT_EQ(left, 0);
    EXPECT_EQ(heard.find("below"), std::string::npos)
        << player.taps << " taps, one in " << player.beat << " s";
    EXPECT_TRUE(The<Pointers>().WouldIgnoreTap(place * 0.5f));
    wait(player.pause - player.beat);
    Tap(place);
    EXPECT_TRUE(heard.ends_with("coverbelow"));
    heard.clear();
    wait(1);
  }
  cover.GetObject().SetActive(true);
  left = 1;
  Tap(place);
  The<Window>().Send({.kind = InputKind::KeyDown, .key = "Escape"});
  Tap(place);
  EXPECT_EQ(std::exchange(heard, ""), "coverbelow") << "who has pressed a key means something new";
  wait(1);

  const std::array<Ref<Object>, 2> heap{&Box("coin", *root, {0, 0, 100, 100}),
                                        &Box("coin", *root, {0, 0, 100, 100})};
  for (const Ref<Object>& coin : heap) coin->Add<Coin>();
  Tap(place);
  Tap(place);
  EXPECT_FALSE(heap[0]);

  const Ref<Object> ware = &Box("ware", *root, {0, 0, 100, 100});
  ware->Add<Coin>().seconds = 60;
  for (const float beat : {0.3f, 0.5f, 0.7f}) {
    wait(1);
    const Ref<Object> leadsOn = &Box("next", *root, {0, 0, 100, 100});
    leadsOn->Add<Coin>().seconds = 3;
    cover.GetObject().SetSiblingIndex(root->Children().size() - 1);
    cover.GetObject().SetActive(true);
    left = 3;
    for (float time = 0; time < 10; time += beat) {
      Tap(place);
      wait(beat);
    }
    EXPECT_FALSE(leadsOn) << "hears him in the end";
    EXPECT_TRUE(ware) << "but what he then finds does not, with a tap in " << beat << " s";
  }
}

TEST_F(UiTest, ASecondFingerCountsOnlyWhereItIsWanted) {
  MakeButton("a", *root, {0, 0, 100, 100});
  MakeButton("b", *root, {200, 0, 100, 100});
  for (bool multiTouch : {true, false}) {
    The<Fingers>().multiTouch = multiTouch;
    Send(InputKind::PointerDown, {50, 50});
    for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp})
      The<Window>().Send({kind, 1, {125, 25}});
    Send(InputKind::PointerUp, {50, 50});
    EXPECT_EQ(std::exchange(heard, ""), multiTouch ? "ba" : "a");
  }
}

}  // namespace
}  // namespace engine::ui
