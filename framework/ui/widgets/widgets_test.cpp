/*
 * Runs the widgets on real layouts and compares what is seen, such as sprite names, alphas,
 * positions and seconds, with what was asked for. Time scale is zero throughout, so durations are
 * taken from the unscaled clock. Asset loads are held back or made to fail through the AssetGate,
 * which lets a test choose the order in which pictures arrive. Callbacks that must not come report
 * a failure themselves.
 */
#include "framework/ui/testing/screens_testing.h"
#include "framework/ui/widgets/button_loaders.h"
#include "framework/ui/widgets/loaders.h"
#include "framework/ui/widgets/sprite_views.h"
#include "framework/ui/widgets/state_widgets.h"
#include "framework/ui/widgets/toggled_item.h"

using namespace engine;

namespace Tovaru::GameCore {
namespace {

class WidgetsTest : public ScreensTest {
 protected:
  WidgetsTest() { The<Clock>().SetTimeScale(0); }  // they all work in a pause
  static std::string SpriteOf(const Object& object) {
    const auto& sprite = object.Get<ui::Image>().GetSprite();
    // An empty name stands for an image without a sprite, so a comparison fails instead of reading
    // through null.
    return sprite ? sprite->name : "";
  }
  float Alpha(const std::string& name) { return driver.Get(name).Get<ui::Image>().GetColor().a; }
  // Real seconds until it has happened.
  double TimeUntil(const bool& happened) {
    // Measured from this call, not from the start of the animation, so two calls in a row time two
    // phases that follow each other.
    const double start = The<Clock>().UnscaledTime();
    driver.WaitUntil([&] { return happened; }, "the callback");
    return The<Clock>().UnscaledTime() - start;
  }
};

TEST_F(WidgetsTest, TheNewestLookKeepsItsPictureWhicheverArrivesLast) {
  auto& mark = Make<SimpleGraphicsStateExtender>("widgets/state_mark");
  // The picture for loading is kept back until the one for the error has had three steps to
  // arrive. When it is released it comes last, and must not replace the newer warning.
  The<AssetGate>().Hold("icons/timer");
  mark.SetLoading(true);
  mark.SetOnError(true);
  EXPECT_FALSE(mark.IsLoading());
  driver.Step(3);
  The<AssetGate>().Release("icons/timer");
  driver.Step(3);
  EXPECT_EQ(SpriteOf(mark.GetObject()), "icons/warning");
  // Loading already ended when the error was set, so this must not clear the error as a side
  // effect.
  mark.SetLoading(false);  // no change
  EXPECT_TRUE(mark.IsOnError());
  mark.SetOnError(false);
  EXPECT_EQ(SpriteOf(mark.GetObject()), "ui/marker_next");
  mark.SetDisabled(true);
  EXPECT_EQ(mark.GetObject().Get<ui::Image>().GetColor().a, 0.5f);
}

TEST_F(WidgetsTest, AButtonShowsItsIconOrItsText) {
  auto& button = Make<StateExtendedButton>("widgets/state_button");
  EXPECT_TRUE(driver.Find("Text") && !driver.Find("Icon"));
  button.SetOnSuccess(true);
  driver.Step(3);
  EXPECT_EQ(SpriteOf(driver.Get("Icon")), "widgets/tick");
  EXPECT_EQ(driver.Find("Text"), nullptr);
  // The icon cannot be loaded this time, so the button has to fall back to its text, and the
  // failure is reported exactly once.
  The<AssetGate>().FailNext("icons/timer");
  button.SetLoading(true);
  driver.Step(3);
  EXPECT_TRUE(driver.Find("Text") && !driver.Find("Icon"));
  EXPECT_EQ(driver.Errors().size(), 1u);
}

TEST_F(WidgetsTest, AFieldLooksEmptyActiveFilledAndWrong) {
  using State = StateExtendedInputField::State;
  auto& entry = Make<ErrorInputView>("widgets/error_input");
  auto& field = driver.Get("Input").Get<StateExtendedInputField>();
  driver.Step();
  EXPECT_EQ(field.CurrentState(), State::Empty);
  driver.Type("Input", "abc");
  EXPECT_EQ(field.CurrentState(), State::Active);
  entry.SetErrorMessage("Too short");
  entry.SetError(true);
  driver.WaitForText("Too short");
  driver.Step(3);
  EXPECT_EQ(SpriteOf(field.GetObject()), "widgets/field_error");
  // The text "abc" is still there, so without the focus and the error the field is Filled, not
  // Empty.
  field.Leave();
  entry.SetError(false);
  EXPECT_EQ(field.CurrentState(), State::Filled);
  EXPECT_EQ(SpriteOf(field.GetObject()), "field");
  field.SetText("");
  EXPECT_EQ(field.CurrentState(), State::Empty);
}

TEST_F(WidgetsTest, ASpriteViewShowsOnlyWhatWasAskedForLastAndCountsItsLoads) {
  auto& view = Make<AddressableSpriteView>("widgets/sprite");
  auto& fitter = view.GetObject().Add<ui::AspectFitter>();
  The<AssetGate>().Hold("coin");
  // This load hangs while the next one overtakes it. The newest task is done after three steps,
  // yet IsActiveLoading stays true because the held load still counts.
  view.SetSprite("coin").Forget();
  const Task<> newest = view.SetSprite("ui/ribbon_blue");
  driver.Step(3);
  EXPECT_TRUE(newest.IsDone() && AddressableSpriteView::IsActiveLoading());
  The<AssetGate>().Release("coin");
  driver.Step(3);
  EXPECT_EQ(SpriteOf(view.GetObject()), "ui/ribbon_blue");
  // The fitter has taken over the proportions of the wide ribbon, not those of the coin that
  // arrived later.
  EXPECT_GT(fitter.Ratio(), 1.5f);

  The<AssetGate>().FailNext("key");
  view.SetSprite("key").Forget();
  driver.Step(3);
  // A failed load must also leave the count, and the image is switched off so that the previous
  // ribbon is not shown in its place.
  EXPECT_FALSE(view.Image().IsEnabled() || AddressableSpriteView::IsActiveLoading());
  view.SetSprite("no/such").Forget();
  EXPECT_TRUE(HasLogged("no/such"));
  view.SetSprite("coin").Forget();
  // The object goes while its load may still be under way. The sprite must be given back all the
  // same, or the count below would not reach zero.
  view.GetObject().Destroy();
  driver.Step(3);
  EXPECT_EQ(The<Assets<Sprite>>().CountLoaded(), 0u);
}

TEST_F(WidgetsTest, NotchesAreUsedAgain) {
  auto& notches = Make<NotchProgressView>("widgets/notches");
  auto show = [&](int32_t total, int32_t active) {
    notches.UpdateNotches(total, active);
    driver.Step(3);
    std::string row;
    for (auto* notch : notches.GetObject().AllBelow<ui::Image>())
      row += SpriteOf(notch->GetObject()) == "ui/marker_done" ? "x" : "o";
    return row;
  };
  EXPECT_EQ(show(5, 2), "xxooo");
  EXPECT_EQ(show(5, 4), "xxxxo");
  // More active notches than the total: all three are drawn as done, and none is cut off.
  EXPECT_EQ(show(2, 3), "xxx");
  // Done and open notches are kept apart and reused. The most done at once were 4, in the second
  // call, and the most open 3, in the first; one more child is there besides. Making new ones at
  // each call would have added 5 + 5 + 3.
  EXPECT_EQ(notches.GetObject().Children().size(), 1u + 4 + 3);
}

TEST_F(WidgetsTest, TheCircleFinishesOneThingBeforeTheNext) {
  auto& loader = Make<CircleLoader>("widgets/circle_loader");
  bool shown = false, hidden = false;
  bag += loader.OnShow().Subscribe([&] { shown = true; });
  bag += loader.OnHide().Subscribe([&] { hidden = true; });
  loader.Show();
  // Asked for before showing has begun to move, the hiding waits its turn: 0.6 seconds to show,
  // then another 0.6 to hide.
  loader.Hide();
  EXPECT_NEAR(TimeUntil(shown), 0.6, 0.04);
  loader.Show();
  EXPECT_NEAR(TimeUntil(hidden), 0.6, 0.04);
  // The second Show was called during the hiding and starts as soon as that ends.
  EXPECT_EQ(loader.State(), CircleLoader::LoaderState::Showing);
  driver.Wait(1);
  loader.Hide();
  driver.Wait(0.7f);
  EXPECT_FALSE(loader.IsWork());
}

TEST_F(WidgetsTest, GlaresSweepAgainAndAgainWithoutWanderingOff) {
  for (const char* address : {"widgets/shine", "widgets/pulse_loader"}) {
    Object& widget = Make(address);
    const RectTransform& glare = widget.Child("Glare")->Rect();
    // Read once, before any sweep. If a round left the glare displaced, later rounds would miss
    // the bounds measured from here.
    const float home = glare.AnchoredPosition().x;
    for (int round = 0; round < 3; ++round) {
      driver.WaitUntil([&] { return glare.AnchoredPosition().x > home + 100; }, "a sweep");
      // Switched off and on in the middle of a sweep, the widget must not take the glare's place
      // at that moment for its new home.
      if (round == 1) widget.SetActive(false), widget.SetActive(true);
      driver.WaitUntil([&] { return glare.AnchoredPosition().x < home + 20; }, "its return");
    }
  }
}

TEST_F(WidgetsTest, AButtonShowsTheOutcomeOfItsRequest) {
  using enum OnStoppedBehaviour;
  // The seconds run from the stop to its callback; the last four numbers are the alphas expected
  // then. ShowIndicator leaves the tick or the cross, Hide fades out even the ground, and Reset
  // brings the content back.
  const struct {
    bool success;
    OnStoppedBehaviour behaviour;
    float seconds, content, tick, cross, ground;
  } cases[] = {{true, ShowIndicator, 0.9f, 0, 1, 0, 1},
               {false, ShowIndicator, 0.9f, 0, 0, 1, 1},
               {true, Hide, 1.2f, 0, 0, 0, 0},
               {false, Reset, 1.2f, 1, 0, 0, 1}};
  // One button goes through all cases, so each start also has to recover from the end state of the
  // case before, such as everything hidden.
  auto& button = Make<StateButtonLoaderAnimator>("widgets/state_loader_button");
  for (const auto& each : cases) {
    bool shown = false, stopped = false;
    button.StartLoadingAnimation([&] { shown = true; });
    // A second start while one is running is ignored, together with its callback. The same goes
    // for the second stop below.
    button.StartLoadingAnimation([] { ADD_FAILURE(); });
    EXPECT_NEAR(TimeUntil(shown), 1.35, 0.04);
    // Stays false if the button still counts as loading when the callback comes, and then the wait
    // below never succeeds.
    button.StopLoadingAnimation(0, each.success, each.behaviour, [&] { stopped = !button.LoadingStarted(); });
    button.StopLoadingAnimation(0, true, Hide, [] { ADD_FAILURE(); });
    EXPECT_NEAR(TimeUntil(stopped), each.seconds, 0.04);
    EXPECT_EQ(std::tuple(driver.Get("Content").Get<ui::Group>().Alpha(), Alpha("Tick"), Alpha("Cross"),
                         Alpha("Loader button")),
              std::tuple(each.content, each.tick, each.cross, each.ground));
  }
}

TEST_F(WidgetsTest, AnAnswerThatComesAtOnceLeavesNoSpinnerBehind) {
  auto& button = Make<ButtonLoaderAnimator>("widgets/loader_button");
  bool stopped = false;
  button.StartLoadingAnimation();
  // Stops before the start has had a single frame. The two seconds after the callback would reveal
  // a start animation that lived on and faded the spinner in.
  button.StopLoadingAnimation(0, false, false, [&] { stopped = true; });
  EXPECT_NEAR(TimeUntil(stopped), 0.75, 0.04);
  driver.Wait(2);
  EXPECT_EQ(Alpha("LoadingIndicator"), 0);
  EXPECT_EQ(driver.Get("Content").Get<ui::Group>().Alpha(), 1);

  button.StartLoadingAnimation([] { ADD_FAILURE(); });
  button.StopLoadingAnimation(0.5f, true, true, [] { ADD_FAILURE(); });
  // Disabling drops the start and the stop that are pending, so neither callback may come in the
  // three seconds that follow.
  button.SetEnabled(false);
  driver.Wait(3);
  EXPECT_FALSE(button.LoadingStarted());
}

TEST_F(WidgetsTest, TogglesAndDropDownsTellWhatHappens) {
  AddTemplate("inverse", "controls/switch",
              R"({"components": [{"type": "ToggledItem", "toggle": "#", "isInverse": true}]})");
  std::string told;
  auto note = [&](bool on) { told += on ? "+" : "-"; };
  auto& item = Make<ToggledItem>("inverse");
  bag += item.OnValueChanged().Subscribe(note);
  item.SetActivity(true);
  item.SetActivity(false);
  EXPECT_TRUE(item.IsOn());
  // The toggle begins off, which already means true here, so the first call is heard once. The
  // second moves it to on and is heard twice: from the toggle and from SetActivity.
  EXPECT_EQ(std::exchange(told, ""), "+--");

  auto& dropDown = Make<ui::DropDown>("controls/drop_down");
  dropDown.AddOption({"One"});
  bag += dropDown.GetObject().Add<DropdownEvents>().OnDropdownStateChanged().Subscribe(note);
  // Lets the new component start, which tells the closed state as the first "-". Opening and
  // closing add "+-", and the second Close changes nothing.
  driver.Step();
  dropDown.Open();
  dropDown.Close();
  dropDown.Close();
  EXPECT_EQ(told, "-+-");
}

}  // namespace
}  // namespace Tovaru::GameCore
