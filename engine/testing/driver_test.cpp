/*
 * Tries the driver on small screens in a headless program, built by hand or from JSON that Show
 * turns into a template. Buttons report through clicks or tapped, so a test sees what a tap really
 * hit and not just that it was sent. What must fail is checked by the exception, often by a piece
 * of its message. The last test compares pictures and needs no program.
 */
#include "engine/testing/driver.h"

#include <gmock/gmock.h>

#include "engine/camera/camera.h"
#include "engine/core/clock.h"
#include "engine/data/content.h"
#include "engine/program/declare.h"
#include "engine/render/window.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

// The order of the members matters: driver keeps a reference to program and so comes after it. bag
// comes later still and is therefore destroyed first, while the buttons' program still exists.
struct DriverTest : testing::Test {
  Context context;
  Program program{{.headless = true}};
  Driver driver{program};
  int clicks = 0;
  Bag bag;

  // All buttons made here share one counter, so clicks tells how many taps arrived but not where.
  Object& AddButton(const char* name, Object& canvas, Vec2 size) {
    Object& button = canvas.AddChild(name);
    button.GetOrAddRect().SetSizeDelta(size);
    button.Add<ui::Image>();
    bag += button.Add<ui::Button>().OnClick().Subscribe([this] { ++clicks; });
    return button;
  }

  std::string tapped;
  int screens = 0;
  // Takes the children as JSON objects joined by commas, without the brackets around them, and
  // puts them into an object named Screen that has a canvas. Paths in the tests therefore start
  // with "Screen/".
  Object& Show(const std::string& children) {
    // Declares the types once, so that a test may call Show several times.
    if (!The<ComponentTypes>().Find("Canvas")) DeclareEngine();
    const std::string text = R"({"name": "Screen", "canvas": {}, "children": [)" + children + "]}";
    // A new address for each call gives every screen its own template instead of an earlier one.
    const std::string address = Format("screen_{0}", ++screens);
    using Files = std::map<std::string, std::string>;
    The<Content>().Add(std::make_shared<Files>(Files{{"templates/" + address + ".json", text}}));
    Object& screen = Instantiate(address);
    // Remembers the path and not the button, so it can be read after the screen is gone.
    for (ui::Button* button : screen.AllBelow<ui::Button>())
      bag += button->OnClick().Subscribe([this, button] { tapped = button->GetObject().Path(); });
    driver.Step(2);
    return screen;
  }
};

TEST_F(DriverTest, TapsOnlyWhatAPlayerCouldTap) {
  Object& canvas = CreateObject("Canvas");
  canvas.Add<ui::Canvas>();
  AddButton("Play", canvas, {100, 100});
  // The remark and the empty line must be passed over without failing.
  driver.RunScript("# people read this\nwait for Play\n\ntap Play\n");
  EXPECT_EQ(clicks, 1);

  // Added after Play and filling the canvas, so it lies above the button. The tap then steps
  // through Aim's whole patience of 180 frames before it throws.
  Object& cover = canvas.AddChild("Cover");
  cover.GetOrAddRect().Fill();
  cover.Add<ui::Image>();
  EXPECT_THROW(driver.Tap("Play"), std::runtime_error);
  EXPECT_THROW(driver.Tap("Pause"), std::runtime_error);
  EXPECT_THROW(driver.RunScript("dance"), std::runtime_error);
  // Play still exists but can no longer be seen, and WaitFor asks for both.
  canvas.Add<ui::Group>().SetAlpha(0);
  EXPECT_THROW(driver.WaitFor("Play", 0.1f), std::runtime_error);
  // Still 1: the taps that failed must not have sent a press on the way.
  EXPECT_EQ(clicks, 1);
}

TEST_F(DriverTest, FindsItsWayInTheWorldAlsoWhenNothingIsDrawn) {
  // Finding and tapping must not depend on pixels having been drawn.
  The<Window>().SetDrawing(false);
  CreateObject("Camera").Add<Camera>();
  Object& sign = CreateObject("Sign");
  sign.Add<ui::Canvas>().SetMode(ui::CanvasMode::World);
  // Brings the button of 100 by 100 down to 1 by 1 in the world.
  sign.SetScale(0.01f);
  sign.SetPosition({1, 3});
  AddButton("Open", sign, {100, 100});
  driver.Tap("Open");
  EXPECT_EQ(clicks, 1);
}

TEST_F(DriverTest, NeitherReadsNorTapsBehindAShade) {
  Show(
      R"({"name": "Page", "children": [{"name": "Ok", "image": {}, "button": "", "children": [{"name": "Text", "text": "Below"}]}]},
          {"name": "Shade", "rect": "fill", "image": {"color": "ink 60%"}},
          {"name": "Popup", "children": [{"name": "Ok", "image": {}, "button": "", "children": [{"name": "Text", "text": "Above"}]}]})");
  // The text under the shade still exists, but a player could not read it.
  EXPECT_THAT(driver.Texts(), ElementsAre("Above"));
  EXPECT_THAT(driver.Tappable(), ElementsAre("Screen/Popup/Ok"));
  // Two objects are named Ok. The name is clear only because Get prefers the one that is seen.
  EXPECT_EQ(driver.Text("Ok"), "Above");
  // Page/Ok is still there, so waiting for it to go passes just because it is covered.
  driver.RunScript("expect no Below\nwait for no Page/Ok\ntap Ok\ncheck");
  EXPECT_EQ(tapped, "Screen/Popup/Ok");
  EXPECT_THROW(driver.WaitForNoText("Above", 0.1f), std::runtime_error);
}

TEST_F(DriverTest, SaysWhenAButtonIsOffOrANameIsNotClear) {
  Show(R"({"name": "Buy", "rect": {"position": [0, 200]}, "image": {}, "button": {"interactable": false}},
          {"name": "A", "children": [{"name": "Go", "image": {}, "button": ""}]},
          {"name": "B", "rect": {"position": [0, -200]}, "children": [
            {"name": "Go", "button": {}, "children": [
              {"name": "Picture", "rect": "fill", "image": {}}, {"name": "Text", "text": "On"}]}]})");
  EXPECT_THAT([&] { driver.Tap("Buy"); }, ThrowsMessage<std::runtime_error>(HasSubstr("switched off")));
  // Both can be tapped and both are controls, so no preference decides between them and the
  // message lists their paths.
  EXPECT_THAT([&] { driver.Tap("Go"); }, ThrowsMessage<std::runtime_error>(HasSubstr("Screen/B/Go")));
  // Held for a second without a release, the button must look pressed and not yet have clicked.
  driver.RunScript("press A/Go\nwait 1");
  EXPECT_EQ(driver.Get("A/Go").Get<ui::Button>().GetLook(), ui::Look::Pressed);
  EXPECT_EQ(tapped, "");
  driver.RunScript("release");
  EXPECT_EQ(tapped, "Screen/A/Go");
  // No text contains "Of", so the message ends with the texts that are on the screen, here the
  // single "On".
  EXPECT_THAT([&] { driver.TapText("Of"); }, ThrowsMessage<std::runtime_error>(HasSubstr("screen: On")));
  driver.RunScript("tap text On");
  // The text itself is no button; the tap at its place has to reach the one around it.
  EXPECT_EQ(tapped, "Screen/B/Go");
}

TEST_F(DriverTest, FindsItsWayThroughALongList) {
  Object& screen = Show(
      R"({"name": "List", "use": "lists/list", "rect": {"size": [400, 400]}, "list": {"rows": ["#./Row"]},
                            "children": [{"name": "Row", "text": {}}]})");
  auto& list = *screen.FindBelow<ui::RecyclingList>();
  list.SetSource(
      {.count = [] { return 100; },
       .bind = [](ui::ListRow& row) { row.Get<ui::Label>().SetText(Format("Item {0}.", row.Index())); }});
  // Row[70] has not been made when the script asks for it. Any row that is there leads to the
  // list, which then scrolls to the index.
  driver.RunScript("expect Item 0.\nwheel List -5\nexpect no Item 0.\nwait 1\nscroll to Row[70]");
  EXPECT_TRUE(driver.Sees("Row[70]"));
  // The number is that of the item, not the place among the few rows that exist.
  EXPECT_EQ(driver.Text("Row[71]"), "Item 71.");
}

TEST_F(DriverTest, TypesIntoTheFieldThatHasTheFocus) {
  Show(R"({"name": "Name", "use": "controls/input"})");
  EXPECT_THROW(driver.Type("lost"), std::runtime_error);
  // The second text has to join the first, so the field must keep both focus and content through
  // the change of size.
  driver.RunScript("type Name Sir\nresize 1600 900\nwrite Robin\nexpect SirRobin");
}

TEST_F(DriverTest, AScriptFailsOnErrorsThatItDoesNotAllow) {
  The<Log>().SilenceConsole();
  // Logged before the script starts. The driver has listened since it was made, so even a script
  // that only waits must fail.
  LogError("The well is dry");
  EXPECT_THAT([&] { driver.RunScript("wait 0.1"); }, ThrowsMessage<std::runtime_error>(HasSubstr("well")));
  // A part of the message is enough to allow it.
  EXPECT_NO_THROW(driver.RunScript("allow error is dry"));
}

TEST_F(DriverTest, AllClocksFollowTheFrames) {
  const WallClock& wall = The<WallClock>();
  const int64_t start = wall.UnixMilliseconds();
  const double boot = wall.BootSeconds();
  // 30 seconds in short frames and 570 in the longest ones must come to the same 600 on each
  // clock.
  driver.Wait(30);
  driver.Skip(570);
  EXPECT_NEAR(double(wall.UnixMilliseconds() - start), 600'000, 2);
  EXPECT_NEAR(wall.BootSeconds() - boot, 600, 0.01);
  EXPECT_NEAR(The<Clock>().Time(), 600, 0.01);
}

TEST_F(DriverTest, ListsWhatIsWrongWithAScreen) {
  // Each case pairs the children of a screen with a part of the one fault expected; an empty
  // string stands for no fault. The last two differ in reach: Far at the bottom of the 3000 high
  // content can be scrolled into view, while 200 below that end it cannot.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"name": "A", "rect": {"size": [400, 60]}, "text": {"key": "HEROS"}})",
       "Screen/A: there is no term"},
      {R"({"name": "A", "text": "{0} left"})", "lacks a value"},
      {R"({"name": "A", "rect": {"size": [90, 40]}, "text": "Much too long for its box"})", "is cut"},
      {R"({"name": "A", "text": {"text": "Much too long", "wrap": false, "overflow": "run"}})",
       "leaves its box"},
      {R"({"name": "A", "rect": {"position": [360, 0]}, "text": "Edge"})", "leaves the window"},
      {R"({"name": "A", "text": "\uDBFF\uDFFD"})", "no font has"},
      {R"({"name": "A", "text": "One"}, {"name": "B", "text": "Two"})", "Screen/A: overlaps Screen/B"},
      {R"({"name": "A", "image": {}, "button": ""}, {"name": "B", "rect": {"position": [70, 0]}, "image": {}, "button": ""})",
       "overlaps"},
      {R"({"name": "A", "rect": {"position": [900, 0]}, "image": {}, "button": ""})", "outside the window"},
      {R"({"name": "A", "rect": {"position": [340, 0]}, "image": {}, "button": ""})", "partly outside"},
      {R"({"name": "A", "image": {}, "button": ""}, {"name": "B", "image": {}})",
       "\"Screen/B\" lies above it"},
      {R"({"name": "A", "rect": {"size": [90, 40]}, "text": "Much too long for its box", "excuse": {"cut": "A name"}})",
       ""},
      {R"({"name": "A", "rect": {"position": [900, 0]}, "image": {}, "button": {"interactable": false}})",
       ""},
      {R"({"name": "A", "scroll": {}, "children": [{"name": "All", "rect": {"anchor": "top", "size": [100, 3000]}, "children": [
            {"name": "Far", "rect": {"anchor": "bottom"}, "image": {}, "button": ""}]}]})",
       ""},
      {R"({"name": "A", "scroll": {}, "children": [{"name": "All", "rect": {"anchor": "top", "size": [100, 3000]}, "children": [
            {"name": "Far", "rect": {"anchor": "bottom", "position": [0, -200]}, "image": {}, "button": ""}]}]})",
       "cannot be tapped"},
  };
  for (const auto& [children, fault] : cases) {
    Object& screen = Show(children);
    if (*fault) {
      // ElementsAre with one matcher also demands that a mistake is reported once and brings no
      // second fault with it.
      EXPECT_THAT(driver.Faults(), ElementsAre(HasSubstr(fault))) << children;
    } else {
      EXPECT_THAT(driver.Faults(), ElementsAre()) << children;
    }
    // Otherwise the next case would share the window with this screen.
    screen.Destroy();
  }
  // Finding faults must not itself log errors, over all the cases together.
  EXPECT_THAT(driver.Errors(), ElementsAre());
}

TEST(Driver, ComparesPicturesCoarsely) {
  Pixels black(64, 64), white(64, 64);
  for (int y = 0; y < 64; ++y) {
    for (int x = 0; x < 64; ++x) black.At(x, y) = 0xFF000000, white.At(x, y) = 0xFFFFFFFF;
  }
  Pixels speck = black;
  // One white pixel among 256 shifts the mean of its cell by 1/256. Spread over the 16 cells of
  // the picture that is 1/4096, or about 0.00024.
  speck.At(3, 3) = 0xFFFFFFFF;
  EXPECT_NEAR(Driver::Difference(black, white), 1, 1e-6);
  EXPECT_LT(Driver::Difference(black, speck), 0.001);
  EXPECT_EQ(Driver::Difference(black, Pixels(32, 32)), 1);
}

}  // namespace
}  // namespace engine
