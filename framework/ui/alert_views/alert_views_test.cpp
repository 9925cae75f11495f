/*
 * Plays the framework's alerts in a headless program, with the features running on the content's
 * own configuration. Each test adds alerts, then taps, clicks or presses keys through the driver
 * and compares the answers, which handlers append to one string. A listener for the back key
 * stands in for the screens below and counts the presses that get through to it. The waits let
 * slides and fades finish; clicks made without a wait check that late answers are ignored.
 */
#include "framework/ui/alert_views/alert_views.h"

#include "engine/data/settings.h"
#include "engine/data/translations.h"
#include "engine/platform/links.h"
#include "engine/testing/driver.h"
#include "engine/ui/canvas.h"
#include "engine/ui/declare.h"
#include "engine/ui/input_field.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/alerts/declare.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/device/declare.h"
#include "framework/localization/declare.h"
#include "framework/localization/localization_feature.h"
#include "framework/testing/feature_testing.h"
#include "framework/ui/declare.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Alerts {
namespace {

using Localization::LocalizationFeature;
using Localization::LocalizationFeatureConfig;

// The framework's own alerts, as the player sees them.
class AlertViewsTest : public FeatureTest {
 protected:
  AlertViewsTest() {
    The<Translations>().Load({"framework"});
    DeclareTemplates();
    ui::DeclareUiComponents();
    DeclareAlerts();
    DeclareDevice();
    DeclareLocalization();
    DeclareCoreUi();
    The<Scaling::UICache>().RegisterAtlas("core", std::make_shared<Resolutor::AddressableAtlas>("{0}"));
    const GCConfig config = GCConfig::FromContent();
    Add<LocalizationFeature>(config.Read<LocalizationFeatureConfig>("localization"));
    alerts = &Add<AlertsFeature>(config.Read<AlertsFeatureConfig>("alerts"));
    Add<CoreDefaults::CoreDefaultsFeature>(CoreDefaults::CoreDefaultsFeatureConfig(), events);
    auto& backPress = Add<BackPress::BackPressFeature>();
    Start();
    backPress.Enable();
    // Each call raises the counter, so a test that ends with screensLeft at 0 has shown that the
    // alert kept the back key to itself.
    router = backPress.AddListener([this] { return ++screensLeft > 0; });
    Object& canvas = CreateObject("Canvas");
    canvas.Add<ui::Canvas>();
    alerts->SetRoot(&canvas);
  }
  // Handlers note the name with a sign: accepting "a" adds "a+", cancelling it adds "a-".
  void Ask(const std::string& name, AlertType type = AlertType::Positive) {
    alerts->AddAlert<YesNoAlert>(type, name, "text", "yes", "no", Note(name + "+"), Note(name + "-"));
  }
  Block<> Note(const std::string& what) {
    return [this, what] { answers += what; };
  }
  // Empties the string as well, so each check sees only the answers given since the last one.
  std::string Take() { return std::exchange(answers, ""); }
  // Counts views that have slid out and are inactive too, which is how a test can tell reuse from
  // a new view. The canvas has to be the first root of the scene.
  std::vector<YesNoAlertController*> Questions() const {
    return The<Scenes>().Active().Roots().front()->AllBelow<YesNoAlertController>(true);
  }

  Program program{{.headless = true}};
  Driver driver{program};
  Ref<AlertsFeature> alerts;
  Subscription router;
  int screensLeft = 0;
  std::string answers;
};

TEST_F(AlertViewsTest, AQuestionIsAnsweredOnceAndItsViewServesTheNextOne) {
  Ask("a", AlertType::Destructive);
  Ask("b");
  driver.WaitForText("A");
  EXPECT_EQ(driver.Get("Accept").Get<ui::Image>().GetSprite()->name, "button_red");
  auto& accept = driver.Get("Accept").Get<ui::Button>();
  accept.Click();
  // Click goes straight to the button, even while the panel slides out. Of these three clicks only
  // the first may count.
  accept.Click();
  driver.Get("Cancel").Get<ui::Button>().Click();
  EXPECT_EQ(Take(), "a+");
  driver.WaitForText("B");  // while the first still slides out
  // The first view has not been returned yet, so "b" had to get a second one.
  EXPECT_EQ(Questions().size(), 2u);
  driver.Wait(0.4f);
  driver.Key("Escape");
  EXPECT_EQ(Take(), "b-");
  driver.Wait(0.4f);

  // No look is meant for type 99. By now both views are back, so this third question must not
  // raise their number.
  Ask("c", AlertType(99));
  driver.WaitForText("C");
  driver.Wait(0.4f);
  EXPECT_EQ(driver.Get("Accept").Get<ui::Image>().GetSprite()->name, "button_green");  // the first look
  // The corner lies outside the panel, so the tap meets the background button, which cancels.
  driver.TapAt({5, 5});
  EXPECT_EQ(Take(), "c-");
  EXPECT_EQ(Questions().size(), 2u);
  EXPECT_EQ(screensLeft, 0);
}

TEST_F(AlertViewsTest, AQuestionCanBeAnsweredWhileTheGameStandsStill) {
  // Everything that moves the panel must run in real time. On game time it would stay below the
  // screen and the tap could not reach its button.
  The<Clock>().SetTimeScale(0);
  Ask("a");
  driver.Wait(0.4f);
  driver.Tap("Accept");
  driver.Wait(0.4f);
  EXPECT_EQ(Take(), "a+");
  // The slide out has ended as well, since only its end deactivates the view.
  EXPECT_EQ(driver.Find("Panel"), nullptr);
}

TEST_F(AlertViewsTest, AQuestionTakesTheKeysFromTheFieldBelow) {
  auto& field = alerts->Root()->AddChild("Field").Add<ui::InputField>();
  field.Focus();
  driver.Type("Hel");
  Ask("a");
  driver.Wait(0.4f);
  // The field had the focus until the question came, yet Escape must cancel the question and leave
  // the typed text alone.
  driver.Key("Escape");
  EXPECT_EQ(Take(), "a-");
  EXPECT_EQ(field.Text(), "Hel");
}

TEST_F(AlertViewsTest, AnErrorGoesOnlyByItsButton) {
  // The code -1 is shown as an extra line below the description. The second error has no handler
  // and therefore no button.
  alerts->AddAlert<ErrorAlert>("Oh", "One\nTwo\nThree\nFour", "Again", Note("again"), -1);
  alerts->AddAlert<ErrorAlert>("For ever", "", "", nullptr);
  driver.WaitForText("One\nTwo\nThree\nFour\n\n(Error: -1)");
  driver.Wait(0.4f);
  // Four lines and the code make a tall text; its top edge must still stay below the bottom edge
  // of the title.
  EXPECT_LT(driver.Get("Panel/Text").Rect().WorldBounds().High().y,
            driver.Get("Ribbon/Title").Rect().WorldBounds().Low().y);
  driver.Key("Escape");
  driver.TapAt({5, 5});
  EXPECT_EQ(screensLeft, 0);
  auto& accept = driver.Get("Accept").Get<ui::Button>();
  accept.Click();
  accept.Click();
  EXPECT_EQ(Take(), "again");
  EXPECT_EQ(driver.Text("Title"), "Oh");  // the next one waits until it has faded
  driver.WaitForText("For ever");
  EXPECT_EQ(driver.Find("Accept"), nullptr);
}

TEST_F(AlertViewsTest, ASaveIsChosenAfterSecondThoughts) {
  // 90061 seconds are 86400 + 3600 + 60 + 1, so the device save shows 1 d 1 h 1 min; the odd
  // second is not shown.
  alerts->AddAlert<SaveSelectAlert>(90061, 93784, Note("local"), Note("cloud"));
  driver.WaitForText("1 d 2 h 3 min");
  EXPECT_EQ(driver.Text("Device/Time"), "1 d 1 h 1 min");
  driver.Wait(0.4f);
  // Escape must choose nothing: the device save can still be tapped afterwards, and no answer has
  // been noted by the end.
  driver.Key("Escape");
  driver.Tap("Device");
  driver.Get("Cloud").Get<ui::Button>().Click();  // too late
  EXPECT_NE(driver.Find("Device/Selected"), nullptr);
  driver.Wait(0.6f);
  // Leads back from the confirmation to the choice, where the other save can still be picked.
  driver.Tap("Cancel");
  driver.Wait(0.4f);
  EXPECT_EQ(driver.Find("Continue"), nullptr);
  driver.Tap("Cloud");
  driver.Wait(0.6f);
  driver.Tap("Continue");
  driver.Get("Cancel").Get<ui::Button>().Click();  // too late again
  // Continue settles the choice, but the handler is called only some time later, so the string is
  // still empty here.
  EXPECT_EQ(Take(), "");
  driver.Wait(0.4f);
  EXPECT_EQ(Take(), "cloud");
  EXPECT_FALSE(alerts->IsHasAnyAlert());
}

TEST_F(AlertViewsTest, StartingOverNeedsASecondYes) {
  alerts->AddAlert<SaveRestoreAlert>(Note("restored"), Note("started over"));
  driver.WaitFor("Restore");
  driver.Wait(0.4f);
  // Neither press may restore or start over; the offer has to be there still for the tap on
  // NoThanks.
  driver.Key("Escape");
  driver.Wait(0.4f);
  driver.Key("Escape");
  driver.Wait(0.4f);
  driver.Tap("NoThanks");
  driver.Wait(0.4f);
  driver.Tap("StartOver");
  // A second click on the same button must not note the answer twice.
  driver.Get("StartOver").Get<ui::Button>().Click();
  EXPECT_EQ(Take(), "started over");
  driver.Wait(0.4f);
  EXPECT_FALSE(alerts->IsHasAnyAlert());
  EXPECT_EQ(screensLeft, 0);
}

TEST_F(AlertViewsTest, WhoDoesNotAllowTrackingDecidesLater) {
  const auto ask = [&] {
    // The null is the query, which the handlers here ignore.
    alerts->AddAlert<AppTrackingAlert>(
        nullptr, [this](AppTrackingAlert::Query) { answers += "yes"; },
        [this](AppTrackingAlert::Query) { answers += "later"; });
    driver.WaitFor("Allow");
    driver.Wait(0.4f);
  };
  ask();
  driver.Key("Escape");
  // Escape has already put the decision off, so allowing now comes too late.
  driver.Get("Allow").Get<ui::Button>().Click();
  driver.Wait(0.4f);
  EXPECT_EQ(Take(), "later");
  ask();
  driver.Tap("Allow");
  driver.Wait(0.4f);
  EXPECT_EQ(Take(), "yes");
  EXPECT_FALSE(alerts->IsHasAnyAlert());
}

TEST_F(AlertViewsTest, AnUpdateLeadsToTheStoreAndStays) {
  // Takes the place of the platform's links and keeps the address instead of opening it. It has to
  // be in place before the tap on Store.
  struct Browser final : Links {
    bool Open(std::string_view address) override { return opened = address, true; }
    std::string opened;
  };
  auto& browser = static_cast<Browser&>(context.Put<Links>(std::make_unique<Browser>()));
  alerts->AddAlert(AppUpdateAlert::Instance());
  driver.Tap("Store");
  EXPECT_TRUE(browser.opened.starts_with(The<Settings>().Text("store_address"))) << browser.opened;
  driver.Key("Escape");
  driver.Wait(0.4f);
  // Neither the visit to the store nor the back key may remove this alert.
  EXPECT_NE(driver.Find("Store"), nullptr);
  EXPECT_EQ(screensLeft, 0);
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Alerts
