/*
 * Drives the controls through window input and a loop stepped by hand, then checks their values,
 * their events and what they draw. The fixture makes one root canvas, and Make puts controls from
 * templates below it. Send, Tap, Type and Key let a frame pass after each event, so its effects
 * are there when the next check runs. Callbacks mostly write into one string, so a single
 * comparison covers what was told, how often and in which order.
 */
#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/platform/clipboard.h"
#include "engine/render/painter.h"
#include "engine/ui/arrival.h"
#include "engine/ui/canvas.h"
#include "engine/ui/declare.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_tweens.h"

namespace engine::ui {
namespace {

// The controls as screens use them: made from their templates, touched in a window of one pixel per unit.
struct ControlsTest : testing::Test {
  // Declared first, so it is destroyed last, after the subscriptions in the bag.
  Context context;
  Object* root = nullptr;
  std::string heard;
  Bag bag;

  ControlsTest() {
    // The same as the default reference size of a canvas, which makes the scale factor 1.
    The<Window>().Open({720, 1280});
    The<Pointers>().Listen();
    // Both have to come before the first Make, which needs the templates and the component types
    // they name.
    DeclareTemplates();
    DeclareUiComponents();
    root = &CreateObject("root");
    root->Add<Canvas>();
  }
  template <class T>
  T& Make(const char* address, Vec2 center = {}) {
    Object& object = Instantiate(address, root);
    object.Rect().SetAnchoredPosition(center);
    Step();
    return object.Get<T>();
  }
  // A frame lasts 0.02 seconds, so Step(6) is 0.12 seconds and Step(20) is 0.4.
  void Step(int frames = 1) {
    while (frames-- > 0) The<Loop>().Step(0.02f);
  }
  // World points of an overlay are window pixels, so the result can be sent as a pointer position
  // without converting it.
  Vec2 CenterOf(const Object& object) { return object.Rect().WorldBounds().Center(); }
  void Send(InputKind kind, Vec2 point) {
    The<Window>().Send({kind, 0, point});
    Step();
  }
  // Down and up fall into separate frames, as Send steps after each.
  void Tap(Vec2 point) {
    Send(InputKind::PointerDown, point);
    Send(InputKind::PointerUp, point);
  }
  void Tap(const Object& object) { Tap(CenterOf(object)); }
  void Type(std::string text) {
    InputEvent event{InputKind::Text};
    event.text = std::move(text);
    The<Window>().Send(event);
    Step();
  }
  void Key(std::string key, bool control = false, bool shift = false) {
    InputEvent event{InputKind::KeyDown};
    event.key = std::move(key);
    event.control = control;
    event.shift = shift;
    The<Window>().Send(event);
    Step();
  }
};

// ---- Toggles ----

TEST_F(ControlsTest, APanelArrivesEachTimeItIsShownAndEndsAtItsSize) {
  Arrival& panel = Make<Arrival>("panels/panel");
  auto drawn = [&] {
    // BeginDraw alone is enough: alpha and scale are read from the state it changes, and nothing
    // has to be painted.
    DrawList list;
    DrawState state{list, {}};
    panel.BeginDraw(state);
    return std::pair(state.alpha, state.toTarget.xx);
  };
  for (int showing = 0; showing < 2; ++showing) {
    EXPECT_LT(drawn().first, 0.5f);
    EXPECT_LT(drawn().second, 1);
    // After 0.12 seconds the panel is larger than its size, after 0.24 it rests at exactly 1.
    Step(6);
    EXPECT_GT(drawn().second, 1) << "It overshoots";
    Step(6);
    EXPECT_EQ(drawn(), std::pair(1.0f, 1.0f));
    // Off and on again starts the arrival anew, so the second round has to see the same course as
    // the first.
    panel.GetObject().SetActive(false);
    panel.GetObject().SetActive(true);
  }
}

TEST_F(ControlsTest, WhatIsSwitchedOnLaterDoesNotWaitForItsTurnAgain) {
  Arrival& panel = Make<Arrival>("panels/panel");
  const Json plan = Json::Parse(R"({"name": "Late", "arrives": {"delay": 0.5}})");
  Object& part = Instantiate(Template{"late", plan}, &panel.GetObject());
  auto alpha = [&] {
    DrawList list;
    DrawState state{list, {}};
    part.Get<Arrival>().BeginDraw(state);
    return state.alpha;
  };
  // 0.4 seconds are still within the delay of 0.5; after 0.8 the part has fully arrived.
  Step(20);
  EXPECT_EQ(alpha(), 0);
  Step(20);
  EXPECT_EQ(alpha(), 1);
  part.SetActive(false);
  part.SetActive(true);
  // These 0.12 seconds are shorter than the delay, so a full alpha shows that it was not waited
  // for a second time.
  Step(6);
  EXPECT_EQ(alpha(), 1);
}

TEST_F(ControlsTest, WhatLeavesIsSeenForAnotherMomentAndCannotBeTouched) {
  Canvas& canvas = Make<Arrival>("panels/panel").GetObject().Root().Get<Canvas>();
  Step(20);
  auto drawn = [] {
    DrawList list;
    The<Canvases>().Draw(list);
    uint32_t alpha = 0;
    // The alpha is the top byte of a colour; the largest one tells whether anything can still be
    // seen.
    for (const Vertex& corner : list.Vertices()) alpha = std::max(alpha, corner.color >> 24);
    return alpha;
  };
  EXPECT_EQ(drawn(), 255u);
  // Part has to come before the canvas is switched off, since it does nothing for one that is not
  // active.
  The<Canvases>().Part(canvas);
  canvas.GetObject().SetActive(false);
  EXPECT_EQ(drawn(), 255u);
  // The middle of the window, where the panel is still seen: the canvas has left the list, and a
  // parting is only drawn.
  EXPECT_FALSE(The<Canvases>().ObjectAt({360, 640}));
  // After 0.1 seconds it is partly faded, after 0.2 it is gone.
  Step(5);
  EXPECT_GT(drawn(), 0u);
  EXPECT_LT(drawn(), 200u);
  Step(5);
  EXPECT_EQ(drawn(), 0u);
}

TEST_F(ControlsTest, WhatLeavesKeepsItsPicturesWhenItEndsMeanwhile) {
  Canvas& canvas = Make<Arrival>("panels/panel").GetObject().Root().Get<Canvas>();
  Step(20);
  const auto painted = [] {
    DrawList list;
    The<Canvases>().Draw(list);
    Painting painting(720, 1280);
    painting.Paint(list);
    return painting.Picture().data;
  };
  The<Canvases>().Part(canvas);
  canvas.GetObject().SetActive(false);
  const auto before = painted();
  canvas.GetObject().Destroy();
  // A frame without time lets the destruction take effect while the fading stands still, so that
  // both pictures can be compared.
  The<Loop>().Step(0);
  // Compares the lowest byte of each pixel and allows a difference of 2.
  const auto looksAlike = [](uint32_t a, uint32_t b) { return std::abs(int(a & 0xFF) - int(b & 0xFF)) < 3; };
  EXPECT_TRUE(std::ranges::equal(painted(), before, looksAlike));
}

TEST_F(ControlsTest, ASwitchTellsChangesOnly) {
  Toggle& toggle = Make<Toggle>("controls/switch");
  bag += toggle.OnChanged().Subscribe([&](bool on) { heard += on ? "+" : "-"; });
  // It is off already, so this tells nothing. Only the first SetOn(true) is heard: the second
  // changes nothing, and the silent one keeps quiet.
  toggle.SetOn(false);
  toggle.SetOn(true);
  toggle.SetOn(true);
  toggle.SetOnSilently(false);
  EXPECT_EQ(heard, "+");
  Tap(toggle.GetObject());
  EXPECT_EQ(heard, "++");
  EXPECT_TRUE(toggle.GetObject().Child("Track/On")->IsActive());
  toggle.SetInteractable(false);
  // A tap on a control that is not interactable changes nothing, so it stays on from the tap
  // before.
  Tap(toggle.GetObject());
  EXPECT_TRUE(toggle.IsOn());
}

TEST_F(ControlsTest, OfRadioButtonsOneGoesOffBeforeTheOtherComesOn) {
  root->Add<RadioGroup>();
  Toggle& a = Make<Toggle>("buttons/tab", {-200, 0});
  Toggle& b = Make<Toggle>("buttons/tab", {200, 0});
  bag += a.OnChanged().Subscribe([&](bool on) { heard += on ? "a+" : "a-"; });
  bag += b.OnChanged().Subscribe([&](bool on) { heard += on ? "b+" : "b-"; });
  a.SetOn(true);
  a.SetOn(false);  // one stays chosen
  // The first tap switches a off and then b on; the second finds b chosen already and adds
  // nothing.
  Tap(b.GetObject());
  Tap(b.GetObject());
  EXPECT_EQ(heard, "a+a-b+");
  EXPECT_EQ(root->Get<RadioGroup>().Chosen(), &b);

  // While b is away a is chosen silently. When b comes back it must give way, or two would be on
  // at once.
  b.GetObject().SetActive(false);
  a.SetOnSilently(true);
  b.GetObject().SetActive(true);
  EXPECT_EQ(std::pair(a.IsOn(), b.IsOn()), std::pair(true, false));
}

// ---- Sliders ----

TEST_F(ControlsTest, ASliderStaysWithinItsEndsAndFollowsTheFinger) {
  Slider& slider = Make<Slider>("controls/slider");
  std::vector<float> values;
  bag += slider.OnChanged().Subscribe([&](float value) { values.push_back(value); });
  slider.SetEnds(0, 10);
  slider.SetWhole(true);
  // 11.2 is held at 10 and told; 12 ends at 10 as well, which is no change.
  slider.SetValue(11.2f);
  slider.SetValue(12);
  slider.SetValueSilently(3);
  EXPECT_EQ(values, std::vector<float>{10});
  const Vec2 center = CenterOf(slider.GetObject());
  // The touch itself moves the value to the middle, 5. The move by 80 gives 7, whatever its
  // height, and the one far outside stops at 10.
  Send(InputKind::PointerDown, center);
  Send(InputKind::PointerMove, center + Vec2{80, 30});
  Send(InputKind::PointerMove, center + Vec2{900, 0});
  Send(InputKind::PointerUp, center + Vec2{900, 0});
  EXPECT_EQ(values, (std::vector<float>{10, 5, 7, 10}));
  Slide(slider, 4, 0.1f);
  // 0.2 seconds, twice as long as the slide takes.
  Step(10);
  EXPECT_EQ(slider.Value(), 4);
}

// ---- Drop-downs ----

TEST_F(ControlsTest, TheOpenListOfADropDownIsItsSecondChild) {
  DropDown& menu = Make<DropDown>("controls/drop_down");
  menu.SetOptions({{"Today", nullptr}, {"Week", nullptr}, {"Ever", nullptr}});
  bag += menu.OnChanged().Subscribe([&](int32_t value) { heard += std::to_string(value); });
  // Closed, the drop-down has its caption alone; opening adds the list as the last child and
  // choosing removes it again.
  EXPECT_EQ(menu.GetObject().Children().size(), 1u);
  EXPECT_EQ(menu.Caption()->Text(), "Today");

  Tap(menu.GetObject());
  ASSERT_EQ(menu.GetObject().Children().size(), 2u);
  const auto items = menu.GetObject().Children().back()->AllBelow<DropDownItem>(true);
  ASSERT_EQ(items.size(), 4u);  // the first is what the others are copies of
  EXPECT_FALSE(items[0]->GetObject().IsActive());
  Step(15);
  // Index 3 is the third option, as the copied item comes first; the value counts from 0, so 2 is
  // told.
  Tap(items[3]->GetObject());
  EXPECT_EQ(heard, "2");
  EXPECT_EQ(menu.Caption()->Text(), "Ever");
  EXPECT_EQ(menu.GetObject().Children().size(), 1u);

  menu.SetValueSilently(0);
  // 7 is beyond the options and becomes the last one, 2. The silent 0 before it makes this a
  // change that is told.
  menu.SetValue(7);
  EXPECT_EQ(heard, "22");
  menu.ClearOptions();
  EXPECT_EQ(std::pair(menu.Value(), menu.Caption()->Text()), std::pair(0, std::string()));
}

TEST_F(ControlsTest, TouchesBesideAnOpenListOnlyCloseIt) {
  // The window ends 640 below its middle, so the drop-down's center is only 60 above the edge.
  DropDown& menu = Make<DropDown>("controls/drop_down", {0, -580});
  Toggle& other = Make<Toggle>("controls/switch", {0, 300});
  menu.SetOptions({{"Today", nullptr}, {"Week", nullptr}});
  menu.Open();
  const Object& list = *menu.GetObject().Children().back();
  EXPECT_GT(list.Rect().WorldBounds().y, CenterOf(menu.GetObject()).y);  // upwards, as there is no room below
  // The tap is used up by closing the list, so the switch under it stays off.
  Tap(other.GetObject());
  EXPECT_FALSE(menu.IsOpen());
  EXPECT_FALSE(other.IsOn());
  Tap(menu.GetObject());
  Step(25);               // a double tap opens it
  Tap(menu.GetObject());  // the same for the drop-down itself
  EXPECT_FALSE(menu.IsOpen());
  menu.Open();
  Key("Escape");
  EXPECT_FALSE(menu.IsOpen());
  EXPECT_FALSE(The<Pointers>().WentDown("Escape"));  // the screen does not go back as well
}

// ---- Input fields ----

struct InputTest : ControlsTest {
  // Initialised after the base class, whose constructor makes the root canvas that Make needs.
  InputField& field = Make<InputField>("controls/input");

  InputTest() {
    bag +=
        field.OnSubmitted().Subscribe([this](const std::string& text) { heard += "[submit " + text + "]"; });
    bag += field.OnLeft().Subscribe([this](const std::string& text) {
      // Asked during the callback, since this is how a listener tells leaving by Enter from any
      // other way.
      heard += (field.IsSubmitting() ? "[done " : "[left ") + text + "]";
    });
  }
  void Compose(std::string text) {
    InputEvent event{InputKind::TextEditing};
    event.text = std::move(text);
    The<Window>().Send(event);
    Step();
  }
};

TEST_F(InputTest, EnterAndLeavingAreToldApart) {
  Type("lost");  // nobody listens yet
  Tap(field.GetObject());
  EXPECT_EQ(field.GetLook(), Look::Selected);
  Type("Hi");
  Key("Return");
  // Submitting is told before leaving, and both carry the same text.
  EXPECT_EQ(heard, "[submit Hi][done Hi]");
  EXPECT_FALSE(field.IsFocused());
  heard.clear();
  field.Focus();
  Type("!");
  // A tap near the corner, away from the field, takes the focus from it.
  Tap({10, 10});
  EXPECT_EQ(heard, "[left Hi!]");
  heard.clear();
  field.Focus();
  // Escape and switching the object off both count as leaving, which makes two entries.
  Key("Escape");
  field.Focus();
  field.GetObject().SetActive(false);
  EXPECT_EQ(heard, "[left Hi!][left Hi!]");  // the text stays
}

TEST_F(InputTest, OneFieldCanLeadToTheNext) {
  InputField& next = Make<InputField>("controls/text_area", {0, 300});
  // The focus moves on from within the callback of the field being left, and has to stay there
  // afterwards.
  bag += field.OnLeft().Subscribe([&](const std::string&) { next.Focus(); });
  field.Focus();
  Key("Return");
  Type("here");
  EXPECT_EQ(next.Text(), "here");
  EXPECT_EQ(field.Text(), "");
}

TEST_F(InputTest, TheLimitCountsAsServersDo) {
  field.SetLimit(5);
  field.Focus();
  // The limit counts UTF-16 units, where this emoji takes 2: with a, b and c that makes 5, so the
  // d finds no room.
  Type("ab\U0001F600c");
  Type("d");
  EXPECT_EQ(field.Text(), "ab\U0001F600c");
  // Taking out a and b leaves 3 of the 5 units. The new emoji fills the other 2, and the x is
  // dropped.
  field.Select(0, 2);
  Type("\U0001F600x");  // takes the place of what was selected; half an emoji never stays
  EXPECT_EQ(field.Text(), "\U0001F600\U0001F600c");
  field.SetText("1234567");
  EXPECT_EQ(field.Text(), "12345");
}

TEST_F(InputTest, EditingByKeys) {
  struct Case {
    const char* keys;  // ^ control, + shift
    const char* text;
  };
  // With control the arrows go by words. In the row that pastes, the caret goes before the last
  // word, "two " is selected and cut, and it comes back at the end. In a field of one line, Up
  // goes to the start.
  const Case cases[] = {
      {"Backspace", "one two thr"},  // the accented e is one letter
      {"Left Backspace", "one two the\u0301"},
      {"^Backspace", "one two "},
      {"Home Delete", "ne two thre\u0301"},
      {"Home ^Right Delete", "onetwo thre\u0301"},
      {"+^Left X", "one two X"},
      {"^A Delete", ""},
      {"^Left +^Left ^X End ^V", "one thre\u0301two "},
      {"Up X", "Xone two thre\u0301"},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.keys);
    field.SetText("one two thre\u0301");
    field.Focus();
    // Each case starts with the caret at the end and nothing selected.
    field.Select(field.Text().size(), field.Text().size());
    for (std::string key : Split(each.keys, " ")) {
      // The signs are taken off in this order, so + has to stand before ^ in the table.
      const bool shift = key.starts_with('+');
      if (shift) key.erase(0, 1);
      const bool control = key.starts_with('^');
      if (control) key.erase(0, 1);
      // A plain X is typed as text; with control it is the key that cuts.
      if (key == "X" && !control) {
        Type(key);
      } else {
        Key(key, control, shift);
      }
    }
    EXPECT_EQ(field.Text(), each.text);
  }
}

TEST_F(InputTest, SecretsAreNeitherShownNorCopied) {
  The<Clipboard>().SetText("old\nlines");
  field.SetHidden(true);
  field.Focus();
  // Pasting is allowed in a hidden field. The line break becomes a space, as the field has one
  // line, and the 9 characters are shown as 9 dots.
  Key("V", true);
  EXPECT_EQ(field.Text(), "old lines");
  EXPECT_EQ(field.TextLabel()->Text(), "\u2022\u2022\u2022\u2022\u2022\u2022\u2022\u2022\u2022");
  Key("A", true);
  Key("C", true);
  // The clipboard still holds its line break, so copying has not written the field's text to it.
  EXPECT_EQ(The<Clipboard>().Text(), "old\nlines");
}

TEST_F(InputTest, WhatTheInputMethodHasNotFinishedIsOnlyShown) {
  field.Focus();
  Compose("にほ");
  EXPECT_EQ(field.TextLabel()->Text(), "にほ");
  EXPECT_EQ(field.Text(), "");
  // The finished text takes the place of the unfinished one instead of following it.
  Type("日本");
  EXPECT_EQ(field.TextLabel()->Text(), "日本");
}

TEST_F(InputTest, WhatIsNotFinishedGoesWhereThePlayerClicks) {
  field.SetText("aщит");
  field.Focus();
  Key("Home");
  Compose("~");
  // With the unfinished sign in front, letter 3 is the third one of the text. The Cyrillic letters
  // take two bytes each in UTF-8, so counting bytes instead of letters would put the caret in the
  // wrong place.
  const engine::Rect letter = field.TextLabel()->Layout().Letters()[3].area;
  Tap(field.TextLabel()->BoxToWorld().Apply({letter.x, letter.Center().y}));
  EXPECT_EQ(field.TextLabel()->Text(), "aщ~ит");
  Type("ñ");
  EXPECT_EQ(field.Text(), "aщñит");
}

TEST_F(InputTest, ALongTextMovesSoThatItsEndIsSeen) {
  field.Focus();
  Type(std::string(80, 'w'));
  const engine::Rect view = field.TextLabel()->GetObject().Parent()->Rect().WorldBounds();
  const auto end = [&] {
    const Label& label = *field.TextLabel();
    return label.BoxToWorld().Apply(label.Layout().Letters().back().area.High()).x;
  };
  // The end lies inside the view, at most 10 pixels from its right edge; with the caret at the
  // start it lies far outside.
  EXPECT_LT(end(), view.High().x);
  EXPECT_GT(end(), view.High().x - 10);
  Key("Home");
  EXPECT_GT(end(), view.High().x + 100);
}

TEST_F(InputTest, ADragSelects) {
  field.SetText("Hello");
  // Letter 2 is the first l. The drag starts at its left edge and goes past the end of the word,
  // so the rest is selected.
  const engine::Rect letter = field.TextLabel()->Layout().Letters()[2].area;
  const Vec2 from = field.TextLabel()->BoxToWorld().Apply({letter.x, letter.Center().y});
  Send(InputKind::PointerDown, from);
  Send(InputKind::PointerMove, from + Vec2{200, 0});
  Send(InputKind::PointerUp, from + Vec2{200, 0});
  EXPECT_EQ(field.Selected(), "llo");
}

TEST_F(InputTest, TheKeyboardOfADesktopIsATraceAboveNothing) {
  std::vector<float> ratios;
  bag += The<ScreenKeyboard>().OnHeightRatio().Subscribe([&](float ratio) { ratios.push_back(ratio); });
  InputField& other = Make<InputField>("controls/text_area", {0, 300});
  field.Focus();
  other.Focus();
  other.Leave();
  // Passing the focus from one field to the other tells nothing new: there is one ratio for the
  // first focus and one for leaving.
  ASSERT_EQ(ratios.size(), 2u);
  EXPECT_GT(ratios[0], 0);
  // Less than one pixel of the window's 1280.
  EXPECT_LT(ratios[0] * 1280, 1);
  EXPECT_EQ(ratios[1], 0);
}

TEST_F(InputTest, SeveralLines) {
  InputField& area = Make<InputField>("controls/text_area", {0, 300});
  area.Focus();
  Type("first");
  // In a text area this starts a new line instead of submitting.
  Key("Return");
  Type("fir");
  // The caret keeps its column, after three letters, so the sign lands within "first". End and
  // Down then lead to the end of the second line.
  Key("Up");
  Type("!");
  Key("End");
  Key("Down");
  Type("?");
  // With control it goes to the start of the whole text, not of the line.
  Key("Home", true);
  Type(">");
  EXPECT_EQ(area.Text(), ">fir!st\nfir?");
}

}  // namespace
}  // namespace engine::ui
