/*
 * Plays the whole game and checks which analytics events it records and how published experiments
 * and features change a start. Conditions are set in beforeStart, which runs ahead of every start,
 * restarts included, so a test can give each run other remote values. The tests then wait for the
 * home screen before they read events, tuning or currencies.
 */
#include "engine/platform/analytics.h"

#include <gtest/gtest.h>

#include "app/testing/running_offers.h"
#include "engine/net/answers.h"
#include "engine/platform/app_platform.h"
#include "engine/platform/remote_config.h"
#include "engine/platform/store.h"
#include "foundation/base/di.h"
#include "framework/analytics/consent/app_tracking_feature.h"
#include "framework/analytics/consent/gdpr_feature.h"
#include "framework/core/feature_storage.h"
#include "game/core/configs/quests_config.h"
#include "game/meta/shop/shopping_manager.h"

using engine::The;

namespace app {
namespace {

// Counts exact matches of the name. The test of days away needs the list to begin afresh with each
// run.
int64_t TimesSent(const std::string& name) {
  const auto& events = The<engine::Analytics>().Events();
  return std::count_if(events.begin(), events.end(), [&](const auto& each) { return each.name == name; });
}

void JoinExperiment(const char* key, const char* patch) {
  auto& service = The<engine::RemoteConfig>();
  service.Publish("experiment_7", "patience");
  service.Publish("group_7", "b");
  service.Publish(key, patch);
}

TEST(Analytics, ADayOfReturnIsReportedOnce) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  // Back after 7 days gives one event; one hour later the next run must give none.
  for (const auto& [away, times] : {std::pair(7 * kDay, 1), {kHour, 0}}) {
    game.Leave();
    game.Restart(away);
    game.WaitForHome();
    EXPECT_EQ(TimesSent("open_game_in_7_days"), times);
  }
}

TEST(Analytics, AnExperimentPatchesTheTuningAlsoWhenItsServiceFailsLater) {
  int32_t run = 0;
  PlayedGame game({.player = TestPlayer::PastTutorial, .beforeStart = [&] {
                     auto& service = The<engine::RemoteConfig>();
                     // From the second start on nothing is published, so the 77 checked below must
                     // come from what the first run kept.
                     if (++run > 1) return service.FailFetches(engine::RemoteConfig::Reason::Throttled);
                     JoinExperiment(
                         "quests_config_patch",
                         R"([{"op":"replace","path":"/quests_parameters/ads_time_reset","value":77}])");
                   }});
  // The first pass expects the entry event once and restarts; the second expects the same tuning
  // but no second entry.
  for (int64_t entries : {1, 0}) {
    game.WaitForHome();
    EXPECT_EQ(The<Tovaru::Game::QuestsConfig>().parameters.adsTimeReset, 77);
    EXPECT_EQ(TimesSent("experiment_entry"), entries);
    if (entries > 0) game.Restart(kDay);
  }
}

TEST(Analytics, WhatWasPaidForAnOfferThatAnExperimentTookAwayWaitsForItsReturn) {
  using namespace Tovaru::Game;
  // The lambda below holds this pointer by reference, so a new text assigned before a restart is
  // what that start publishes. The test operation lets the patch apply only if offer 3 is the
  // gothic one.
  const char* patch = R"([{"op":"test","path":"/offers/3/id","value":"gothic"},
                          {"op":"remove","path":"/offers/3"}])";
  PlayedGame game(
      {.player = TestPlayer::PastTutorial, .beforeStart = [&] { JoinExperiment("offers_patch", patch); }});
  game.WaitForHome();
  ASSERT_FALSE(TheOffers().Storage().FindOfferById("gothic"));
  auto crystals = [] { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard); };
  const double before = crystals();

  game.AllowError("No offer says");
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  const auto buying =
      The<ShoppingManager>().BuyShopItem(*TheOffers().Storage().FindShopItemByName("OFFER_GOTHIC"), "gothic");
  game.driver->WaitUntil([&] { return buying.IsDone(); }, "the purchase");
  // The payment went through but the offer is gone, so the purchase cannot succeed yet.
  EXPECT_FALSE(buying.Result().Success());

  // An empty patch leaves the offers whole, and the start after it pays out the 200 crystals.
  patch = "[]";
  game.Restart(kDay);
  game.WaitForHome();
  EXPECT_EQ(crystals(), before + 200);
}

// The feature as another game would configure it.
template <class T, class Config>
void Reconfigure(Tovaru::GameCore::FeatureDependencyType kind, void (*change)(Config&)) {
  // The factory takes its config by value, so change edits a copy. Callers must name both template
  // arguments, since Config cannot be deduced from a lambda.
  The<Tovaru::GameCore::FeatureCatalogue>().Add<Config>(kind, [change](Config config) {
    change(config);
    return std::make_unique<T>(config);
  });
}

TEST(Analytics, AGameThatAsksForConsentAndTrackingAsksOnceBeforeItsHub) {
  using namespace Tovaru::GameCore::Features;
  using Kind = Tovaru::GameCore::FeatureDependencyType;
  auto configure = [] {
    Reconfigure<GDPR::GDPRFeature, GDPR::GDPRFeatureConfig>(
        Kind::GDPR, [](auto& config) { config.useMediationSdk = false; });
    Reconfigure<AppTracking::AppTrackingFeature, AppTracking::AppTrackingFeatureConfig>(
        Kind::AppTracking, [](auto& config) { config.provider = AppTracking::ProviderKind::Editor; });
    The<engine::Answers>().Replace("country", engine::Answers::Text(R"({"countryCode":"DE"})"));
    // 86400 seconds are one day, far longer than the restart below takes, so no second alert is
    // due.
    JoinExperiment("att_patch", R"([{"op":"replace","path":"/enabled","value":true},
        {"op":"add","path":"/request_on_init","value":true},
        {"op":"add","path":"/time_between_alerts","value":86400}])");
  };
  PlayedGame game({.player = TestPlayer::PastTutorial, .beforeStart = configure});
  for (const char* button : {"SignUpButton", "Allow"}) {
    game.driver->WaitFor(button);
    game.driver->Wait(1);
    game.driver->Tap(button);
  }
  game.WaitForHome();
  EXPECT_TRUE(The<engine::SocialSdk>().IsTracking());
  game.Leave();

  game.Restart();
  game.WaitForHome();
  game.driver->Wait(1);
  EXPECT_FALSE(game.driver->Sees("Alerts/Alert"));
}

}  // namespace
}  // namespace app
