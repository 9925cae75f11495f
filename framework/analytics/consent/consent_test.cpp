/*
 * Drives the consent features through prepared replies and alerts, and checks what the player is
 * shown, what is stored and what reaches analytics. The fixture puts the files and replies in
 * place, adds one feature beside a FakeServices that stands for both analytics and the privacy
 * back end, and then calls Begin. A check is a task that stays open while an alert waits, so the
 * tests tap buttons through the driver and then look at the task. The last test needs no feature
 * and drives an InstallTrackingManager directly.
 */
#include "engine/platform/consent.h"
#include "engine/data/preferences.h"
#include "engine/net/answers.h"
#include "engine/platform/analytics.h"
#include "engine/platform/app_platform.h"
#include "engine/platform/device.h"
#include "foundation/testing/fake_analytics.h"
#include "framework/analytics/consent/app_tracking_feature.h"
#include "framework/analytics/consent/gdpr_feature.h"
#include "framework/core/privacy_sign_up.h"
#include "framework/time/time_module.h"
#include "framework/ui/testing/alerts_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features {
namespace {

using enum AppTracking::AppTrackingAlertRequestStatus;

struct FakeServices final : FakeFeature<PELX::IPrivacySignUp, Adapters::FakeAnalytics> {
  FakeServices() : FakeFeature(FeatureDependencyType::Analytics) {}
  Task<AsyncResultOf<PELX::GDPRStatus>> SignUpPrivacyPolicy(std::string player,
                                                            std::string country) override {
    signUps += player + country + " ";
    // The prepared answer serves for one call and is then replaced by a default one, which counts
    // as success. So a test that sets a failure gets it once, and the next sign-up goes through.
    co_return std::exchange(nextSignUp, {});
  }
  std::string signUps;
  AsyncResultOf<PELX::GDPRStatus> nextSignUp;
};

class ConsentTest : public ScreensWithAlertsTest {
 protected:
  GDPR::GDPRFeature& BeginWith(GDPR::GDPRFeatureConfig config, HttpReply lookup = Answers::NoConnection()) {
    // The country list and the lookup's reply are set before Begin, so that the features find them
    // when they start.
    backend.files["core_defaults.json"] = R"({"included_countries":["DE","FR"]})";
    The<Answers>().Replace("country", std::move(lookup));
    auto& feature = Add<GDPR::GDPRFeature>(config);
    Begin();
    return feature;
  }
  AppTracking::AppTrackingFeature& BeginTracking(AppTracking::ProviderKind provider) {
    backend.files["app_tracking_defaults.json"] = R"({"enabled":true,"time_between_alerts":600})";
    auto& feature =
        Add<AppTracking::AppTrackingFeature>(AppTracking::AppTrackingFeatureConfig{.provider = provider});
    Begin();
    return feature;
  }
  static int64_t Total() { return The<Chronometer::TimeModule>().TotalTime(); }

  // As a member it is added before a test body adds the feature under test.
  FakeServices& services = Add<FakeServices>();
};

TEST_F(ConsentTest, TheFormComesAgainOnlyAfterItsTime) {
  auto& gdpr = BeginWith({});
  Consent& sdk = The<Consent>();
  auto formsAfter = [&](int64_t seconds) {
    // Backdates the stored time, so the check sees just these seconds as elapsed while the game
    // clock stands still in between. FormsShown is a running count, so the order of the calls
    // below matters.
    The<Preferences>().SetText("TQGC_GDPR_SHOW_TIME", std::to_string(Total() - seconds));
    const Task<> check = gdpr.CheckForGDPR("7");
    driver.WaitUntil([&] { return check.IsDone(); }, "the check");
    return sdk.FormsShown();
  };
  sdk.SetRegion(ConsentRegion::Other);
  // Outside the region the check returns before it looks at the time, so even an old entry brings
  // no form.
  EXPECT_EQ(formsAfter(26265601), 0);
  sdk.SetRegion(ConsentRegion::Gdpr);
  // The limit itself is still too early: 26265600 <= 26265600 shows nothing, and one second more
  // brings the form.
  EXPECT_EQ(formsAfter(26265600), 0);
  EXPECT_EQ(formsAfter(26265601), 1);
  // The finished form has started the interval anew, over the backdated entry.
  EXPECT_EQ(The<Preferences>().GetText("TQGC_GDPR_SHOW_TIME"), std::to_string(Total()));
}

TEST_F(ConsentTest, TheOwnAlertHoldsTheStartUntilTheServerHasTheConsent) {
  auto& gdpr = BeginWith({.useMediationSdk = false}, Answers::Text(R"({"countryCode":"DE"})"));
  // The first tap runs into this failure, so the alert stays and the check is still held. The
  // second tap meets the default success, which is why signUps names the player twice.
  services.nextSignUp = {500, "Down"};
  const Task<> check = gdpr.CheckForGDPR("7");
  driver.WaitFor("SignUpButton");
  driver.Tap("SignUpButton");
  driver.Wait(2);
  EXPECT_FALSE(check.IsDone());
  driver.Tap("SignUpButton");
  driver.WaitUntil([&] { return check.IsDone(); }, "the consent");
  EXPECT_EQ(services.signUps, "7DE 7DE ");
  // The player is recorded by now, so this check ends at once, without a lookup or an alert.
  EXPECT_TRUE(gdpr.CheckForGDPR("7").IsDone());
}

TEST_F(ConsentTest, WithoutALookupTheDeviceCountsAndNothingIsRecorded) {
  The<Locale>() = Locale("fr_FR");
  // This reply yields no country, so the device's FR decides. FR is on the list and the alert
  // comes, but after a failed lookup Ask passes an empty player on and the sign-up is skipped.
  auto& gdpr = BeginWith({.useMediationSdk = false}, Answers::Text("<html>"));
  const Task<> check = gdpr.CheckForGDPR("7");
  driver.WaitFor("SignUpButton");
  driver.Tap("SignUpButton");
  driver.WaitUntil([&] { return check.IsDone(); }, "the consent");
  EXPECT_EQ(services.signUps, "");
  EXPECT_FALSE(The<Preferences>().Has("TQGC_GDPR_SHOWED"));
}

TEST_F(ConsentTest, AFailedLookupCanBeTriedAgain) {
  auto& gdpr = BeginWith({.workWithoutInternet = false, .useMediationSdk = false});
  const Task<> check = gdpr.CheckForGDPR("7");
  driver.WaitForText("Try again");
  The<Answers>().Restore("country");
  The<Answers>().Replace("country", Answers::Text(R"({"countryCode":"US"})"));
  driver.TapText("Try again");
  driver.WaitUntil([&] { return check.IsDone(); }, "the check");
  // US is not on the list, so no alert follows the retry. The player is recorded all the same,
  // since a successful lookup is enough for that.
  EXPECT_EQ(The<Preferences>().GetText("TQGC_GDPR_SHOWED"), "7");
}

TEST_F(ConsentTest, TrackingIsAskedForAndSwitchedOn) {
  auto& tracking = BeginTracking(AppTracking::ProviderKind::Editor);
  EXPECT_EQ(services.TakeNames(), "");
  auto asking = tracking.TryToRequestAppTrackingAuthorization();
  driver.Tap("NotNow");
  driver.WaitForNo("NotNow");
  EXPECT_EQ(asking.Result(), AppTrackingDecisionDelayed);

  asking = tracking.TryToRequestAppTrackingAuthorization();
  driver.Tap("Allow");
  // Leaves time for the tracker, which switches the SDK on in a task that nobody awaits.
  driver.Wait(0.5f);
  EXPECT_EQ(asking.Result(), AppTrackingAuthorized);
  EXPECT_TRUE(The<SocialSdk>().IsTracking());
  EXPECT_EQ(services.TakeNames(),
            "app_tracking_alert_view app_tracking_alert_delayed app_tracking_alert_view "
            "app_tracking_alert_allowed has_advertising_id app_tracking_system_alert_allowed ");
  EXPECT_EQ(services.profile["att_status"].Text(), "Authorized");

  tracking.PrepareFromSave(Json());
  // Loading an empty save does not bring the question back once the permission is there.
  EXPECT_FALSE(tracking.CanShowInTestMode()) << "he has allowed it";
  // A last alert one second in the future makes the elapsed time negative, so it falls short of
  // the 600 seconds.
  tracking.PrepareFromSave(Json::Object({{"prvs_alrt_tm", Total() + 1}}));
  EXPECT_EQ(tracking.TryToRequestAppTrackingAuthorization(true).Result(),
            NotEnoughTimePassedFromPreviousAttempt);
  EXPECT_TRUE(
      tracking.ApplyConfigurationPatch(Json::Parse(R"([{"op":"replace","path":"/enabled","value":false}])")));
  EXPECT_EQ(tracking.TryToRequestAppTrackingAuthorization().Result(), Disabled);
}

TEST_F(ConsentTest, WhoHasRefusedIsLedToTheSettings) {
  The<Consent>().SetTracking(TrackingConsent::Denied);
  auto& tracking = BeginTracking(AppTracking::ProviderKind::Consent);
  // The default of true makes a missing entry fail as well, so this shows that has_idfa was really
  // sent as false.
  EXPECT_EQ(services.last["has_idfa"].AsBool(true), false);
  const auto asking = tracking.TryToRequestAppTrackingAuthorization();
  driver.Tap("Allow");
  // Changed while the request is still waiting, as if the player had come back from the settings
  // with the permission.
  The<Consent>().SetTracking(TrackingConsent::Authorized);
  driver.Wait(0.5f);
  EXPECT_EQ(asking.Result(), AppTrackingAuthorizedAfterSettings);
}

TEST_F(ConsentTest, ARestrictedDeviceIsNeverAskedAndWaitsAreKeptToTheSecond) {
  The<Consent>().SetTracking(TrackingConsent::Restricted);
  auto& tracking = BeginTracking(AppTracking::ProviderKind::Consent);
  tracking.PrepareFromSave(Json::Object({{"prvs_alrt_tm", 1000}}));
  // With the last alert at 1000 and a wait of 600, 1599 is one second short and 1600 is enough. At
  // 1599 the answer names the time and not the restriction, so the time is checked first.
  for (const auto& [now, answer] :
       {std::pair(1599, NotEnoughTimePassedFromPreviousAttempt), {1600, AppTrackingRestricted}}) {
    The<Chronometer::TimeModule>().FromJson(Json::Object({{"tt", now}}));
    EXPECT_EQ(tracking.TryToRequestAppTrackingAuthorization().Result(), answer);
  }
}

TEST_F(ConsentTest, LinksThatAreNotEmptyReachAnalyticsOnce) {
  using namespace AppTracking::InstallTracking;
  struct Source final : IAttributionProvider {
    bool UrlReceived() const override { return wasAsked; }
    void GetAttributionUrl(Block<std::string> answer, FailBlock) override {
      wasAsked = true, answer("from=friend");
    }
    void GetOpenUrl(Block<std::string> answer, FailBlock) override { answer(""); }
    bool wasAsked = false;
  };
  InstallTrackingManager manager({std::make_shared<Source>()});
  manager.SendAttributionToTrackingServices();
  manager.SendAttributionToTrackingServices();
  // Two passes leave one entry: the second finds wasAsked set and skips the provider, and the
  // empty open link is dropped. ASSERT ends the test on a wrong count, before the index below is
  // used.
  ASSERT_EQ(The<engine::Analytics>().Specials().size(), 1);
  EXPECT_EQ(The<engine::Analytics>().Specials()[0].details["url"].Text(), "from=friend");
}

}  // namespace
}  // namespace Tovaru::GameCore::Features
