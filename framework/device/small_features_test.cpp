/*
 * Tests several small features through the shared fixture, which builds them with Add and starts
 * them together. Services of the platform, such as the vibrator, the games service and the window,
 * are reached through the context, where the tests steer them and read what was asked of them.
 * Time moves only with Step, so work that takes some frames has to be stepped through before it is
 * checked.
 */
#include "engine/data/preferences.h"
#include "engine/platform/games_service.h"
#include "engine/platform/vibrator.h"
#include "engine/render/window.h"
#include "engine/ui/pointer.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/device/notification_configs.h"
#include "framework/device/sessions_feature.h"
#include "framework/device/social_feature.h"
#include "framework/device/vibration_feature.h"
#include "framework/testing/alert_testing.h"
#include "framework/testing/feature_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features {
namespace {

class SmallFeaturesTest : public FeatureTest {};

TEST_F(SmallFeaturesTest, TheConfigurationsOfNotificationsCanBeRead) {
  using namespace Notifications;
  const GCConfig config = GCConfig::FromContent();
  EXPECT_EQ(config.Read<LocalNotificationsFeatureConfig>("local_notifications").AndroidChannelId,
            "castle_waves");
  config.Read<RemoteNotificationsFeatureConfig>("remote_notifications");
  // The log has to stay empty, so reading either configuration may not complain of anything.
  EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(SmallFeaturesTest, EverySessionHasItsOwnIdentifier) {
  auto& first = Add<Sessions::SessionsFeature>();
  auto& second = Add<Sessions::SessionsFeature>();
  Start();
  // Finding no other character means that the identifier is made of lowercase hexadecimal digits
  // alone.
  EXPECT_EQ(first.SessionId().find_first_not_of("0123456789abcdef"), std::string::npos);
  EXPECT_EQ(first.SessionId().size(), 32u);
  EXPECT_NE(first.SessionId(), second.SessionId());
}

TEST_F(SmallFeaturesTest, NothingShakesUnlessThePlayerWantsIt) {
  auto& vibration = Add<Vibration::VibrationFeature>();
  Start();
  const auto& asked = The<Vibrator>().Asked();
  vibration.MediumVibrate();
  vibration.Cancel();
  // Before a save switches vibration on, neither call reaches the vibrator.
  EXPECT_TRUE(asked.empty());
  vibration.PrepareFromSave(Json::Parse(R"({"enbl":true})"));
  vibration.FewVibrates();
  EXPECT_EQ(asked, (std::vector<Vibrator::Pattern>{{{0, 40, 60, 40, 60, 40}, -1}}));
  EXPECT_EQ(vibration.GenerateSaveData().Write(), R"({"enbl":true})");
  The<Vibrator>().Remove();
  vibration.HighVibrate();
  // Still the one pattern from before: with the vibrator removed, nothing more is asked although
  // the player wants it.
  EXPECT_EQ(asked.size(), 1u);
}

TEST_F(SmallFeaturesTest, WhoSaidNoToAnAccountIsAskedAgainOnlyIfTheConfigurationSaysSo) {
  GamesService& service = The<GamesService>();
  service.RefuseSignIn(GamesService::kCancelled);
  auto& asksAgain =
      Add<SocialFeature::SocialFeature>(SocialFeature::SocialConfig{.doNotReconnectToTheSaveCloud = false});
  // A refused sign-in does not make the start of the features fail.
  EXPECT_TRUE(Start());
  EXPECT_EQ(asksAgain.Authenticate().Result().ErrorMessage,
            "Authenticate Failed With Message: Authentication canceled");

  service.RefuseSignIn("");
  // Built by hand rather than with Add, as the fixture has already started. This object has not
  // seen the refusal itself, so it must learn of it from outside.
  SocialFeature::SocialFeature asksOnce({.doNotReconnectToTheSaveCloud = true});
  asksOnce.Initialize({}, *TQGC::Features()).Forget();
  Step(3);
  // It counts as started although it left the player signed out.
  EXPECT_TRUE(asksOnce.IsInitialized());
  EXPECT_FALSE(service.IsSignedIn());
}

TEST_F(SmallFeaturesTest, TheBackKeyAsksTheNewestFirstAndAtLastWhetherToLeave) {
  auto& backPress = Add<BackPress::BackPressFeature>();
  Add<Alerts::AlertsFeature>();
  auto player = std::make_shared<Alerts::AlertPlayer>();
  FeaturesInitOptions options;
  options.AlertsRoot = &CreateObject("Alerts");
  options.AlertControllerFactories = {player};
  Start(options);
  The<Window>().Open({});
  The<ui::Pointers>().Listen();

  std::string order;
  bool isOpen = true;
  Bag bag;
  // The comma notes the name and then returns whether the listener took the press; this one always
  // declines.
  bag += backPress.AddListener([&] { return order += "router ", false; });
  // Takes one press, as if closing itself, and declines from then on.
  bag += backPress.AddListener([&] { return order += "fragment ", std::exchange(isOpen, false); });
  bag += backPress.OnExit().Subscribe([&] { order += "exit "; });
  bag += events.OnQuit(AppEventPriority::Game, [&] { order += "quit"; });
  auto press = [&] {
    for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp}) {
      The<Window>().Send({.kind = kind, .key = "Escape"});
      Step();
    }
  };
  press();
  EXPECT_EQ(order, "");  // not before the game begins
  backPress.Enable();
  press();
  // The newest listener took the press, so the router was not asked.
  EXPECT_EQ(order, "fragment ");
  press();
  // Now the fragment declines, the router is asked next and declines too, which leads to the
  // question whether to leave.
  EXPECT_EQ(order, "fragment fragment router ");
  press();
  player->Answer(&Alerts::YesNoAlert::CancelHandler);
  // The press made while the question was open has not queued a second one.
  EXPECT_EQ(player->Asked(), nullptr);  // once is enough
  press();
  // The last press went through the listeners again; only what follows the answer matters here.
  order.clear();
  player->Answer(&Alerts::YesNoAlert::ActionHandler);
  Step(2);
  // Listeners of the exit are told before the program quits.
  EXPECT_EQ(order, "exit quit");
}

}  // namespace
}  // namespace Tovaru::GameCore::Features
