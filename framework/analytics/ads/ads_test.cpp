/*
 * Tests the ads from the drawing of an order up to the feature with its save, its events and its
 * callbacks. Most cases start the feature on the platform's ads service, whose behaviour each test
 * sets, and compare what the callbacks and the analytics heard as text. Others put small networks
 * of their own in place of the real ones. Lists of outcomes run on one shared state, so the order
 * of their entries matters.
 */
#include "engine/platform/ads.h"
#include "engine/core/random.h"
#include "foundation/testing/fake_analytics.h"
#include "framework/analytics/ads/ad_network_ids.h"
#include "framework/analytics/ads/ads_feature.h"
#include "framework/analytics/ads/other_networks.h"
#include "framework/time/time_module.h"
#include "framework/ui/testing/alerts_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Ads {
namespace {

using Tovaru::Ads::AdsDefaults;
using Tovaru::Ads::AdsManager;
using Tovaru::Ads::Distribution;

// Gathers what callbacks and analytics hear, so that a test can compare whole sequences and not
// only single calls.
class AdsTest : public FeatureTest {
 protected:
  void Begin() {
    Start();
    // Set after the start, because there is no manager before it.
    ads.Manager().SetAnalyticsAdapter(&analytics);
    Step(5);
  }
  // The words end in a space, so several outcomes of one show can be read in their order from a
  // single string.
  AdsCallbacks Noting() {
    return {.onSuccess = [this](const std::string& network) { heard += "success:" + network + " "; },
            .onSkip = [this] { heard += "skip "; },
            .onClick = [this] { heard += "click "; },
            .onFail = [this](int64_t code, const ErrorMessage&) { heard += Format("fail:{0} ", code); }};
  }
  static engine::Ads& Sdk() { return The<engine::Ads>(); }

  ToldBackend& backend = Add<ToldBackend>();
  AdsFeature& ads = Add<AdsFeature>();
  Adapters::FakeAnalytics analytics;
  std::string heard;
};

TEST_F(AdsTest, FixedPlacesComeFirstAndTheRestIsDrawnByWeight) {
  // A fixed seed makes the count below the same on every run.
  The<Random>().Seed(1);
  const Distribution shares(
      Json::Parse(R"({"alpha":10000,"bravo":"20000","charlie":5,"delta":1,"echo":null})"));
  int32_t deltaFirst = 0;
  for (int32_t i = 0; i < 2000; ++i) {
    const Distribution::Order order = shares.PrioritizeAds();
    ASSERT_EQ(order[0], "bravo");
    ASSERT_EQ(order[1], "alpha");
    // Four networks are on. The null for "echo" leaves it off, like those not named, so the fifth
    // place stays empty.
    ASSERT_EQ(order[4], "");
    deltaFirst += order[2] == "delta";
  }
  // With draws a and b, "delta" leads when b is greater than 5a, which has a chance of 1 in 10:
  // about 200 of 2000. The deviation is near 13, so 50 leaves ample room.
  EXPECT_NEAR(deltaFirst, 200, 50);
  // Both weigh 0 whatever is drawn, and the others are negative. The tie goes to the later slot,
  // which is that of "foxtrot".
  EXPECT_EQ(Distribution(Json::Parse(R"({"alpha":0,"foxtrot":0})")).PrioritizeAds()[0], "foxtrot");
}

TEST_F(AdsTest, ACountryHasItsLastEntryOrTheDefault) {
  const auto file = engine::Read<AdsDefaults>(
      Json::Parse(R"({"rewarded_distribution":{"RU":{"alpha":1},"ru":{"bravo":1},"Default":{"echo":1}}})"));
  // "RU" and "ru" are separate keys that become equal in lower case, and "ru" sorts last.
  EXPECT_EQ(file.GetDistribution(AdType::Rewarded, "Ru")->PrioritizeAds()[0], "bravo");
  EXPECT_EQ(file.GetDistribution(AdType::Rewarded, "de")->PrioritizeAds()[0], "echo");
  // The file has no interstitial section, hence neither an own entry nor a default.
  EXPECT_FALSE(file.GetDistribution(AdType::Interstitial, "ru"));
}

TEST_F(AdsTest, AServedFileThatNamesNoCountriesGivesWay) {
  // A plain 5 is no object, so reading this copy fails as a whole, and ads are available from the
  // parameters used in its stead.
  backend.files["ads_defaults.json"] = R"({"rewarded_distribution": 5, "mediation": {}})";
  Begin();
  EXPECT_TRUE(ads.IsRewardedAdsAvailable());
  EXPECT_TRUE(HasLogged("A copy is passed over"));
}

// The cases share one manager, so the views add up from the 9 in the save. A skip and both
// failures leave it at 9, the clicked ad makes it 10 and the interstitial 11. The offer wall is
// refused for want of a distribution and leaves no event.
TEST_F(AdsTest, EveryShowIsAnsweredReportedAndCountedOnce) {
  struct Case {
    AdType type;
    engine::Ads::Behaviour behaviour;
    const char *heard, *events;
    int64_t views;
  };
  const Case cases[] = {
      {AdType::Rewarded, {.isClosedEarly = true}, "skip ", "ads_rew_request ads_rew_start ads_rew_skip ", 9},
      {AdType::Rewarded, {.displayError = 3}, "fail:3 ", "ads_rew_request ads_rew_start ads_rew_error ", 9},
      {AdType::Interstitial,
       {.displayError = 3},
       "fail:3 success:mediation ",
       "ads_int_request ads_int_start ads_int_error ",
       9},
      {AdType::Rewarded,
       {.isClicked = true},
       "click success:mediation ",
       "ads_rew_request ads_rew_start ads_rew_click ads_10_watched ads_rew_view ads_view ",
       10},
      {AdType::Interstitial,
       {},
       "success:mediation ",
       "ads_int_request ads_int_start ads_int_view ads_view ",
       11},
      {AdType::OfferWall, {}, "fail:-1 ", "", 11},
  };
  // Given before the start, so it takes the way through earlyState. The credits are written as
  // text here and must come out as a number in the save below.
  ads.PrepareFromSave(Json::Parse(R"({"ads_mngr":{"vw_cntr":9,"rcvd_crdts":"2.5"}})"));
  Begin();
  for (const Case& each : cases) {
    Sdk().Behave(each.behaviour);
    ads.Show(each.type, Noting(), "");
    Wait(1);
    // Taking the text also empties it, so each case starts afresh.
    EXPECT_EQ(std::exchange(heard, {}), each.heard);
    EXPECT_EQ(analytics.TakeNames(), each.events);
    EXPECT_EQ(ads.Manager().ViewCounter(), each.views);
  }
  EXPECT_EQ(ads.GenerateSaveData().Write(), R"({"ads_mngr":{"vw_cntr":11,"rcvd_crdts":2.5}})");
}

TEST_F(AdsTest, FailedLoadsAreRetriedAndReportedLateButReachNoCaller) {
  Sdk().Behave({.loadError = 204});
  Start();
  Wait(1);
  // The load failed before there was an adapter, and yet its event must arrive once there is one.
  ads.Manager().SetAnalyticsAdapter(&analytics);
  EXPECT_EQ(analytics.TakeNames(), "mediation_fail_load ");
  Sdk().Behave({.loadError = -103});
  // Nothing is ready, so the caller gets -2 at once and a new load is asked for, which fails as
  // well. The code -103 brings no load event, unlike 204 before.
  ads.Show(AdType::Rewarded, Noting(), "shop");
  Wait(4);
  EXPECT_EQ(analytics.TakeNames(), "ads_rew_request ads_rew_no_tap_n_reload ");
  int32_t failures = 0;
  // Counts rewarded events of every outcome, which here are the failed retries, since loading
  // keeps failing until the behaviour is reset.
  const Subscription counting =
      Sdk().OnEvent().Subscribe([&](const AdEvent& event) { failures += event.kind == AdKind::Rewarded; });
  Wait(6.5);
  EXPECT_EQ(failures, 2);
  Sdk().Behave({});
  // No one asks for a load here: a pending retry must bring the ad by itself.
  Wait(3.5);
  EXPECT_TRUE(ads.IsRewardedAdsAvailable());
  // Only the refusal of the show was heard, none of the failed loads.
  EXPECT_EQ(heard, "fail:-2 ");
}

TEST_F(AdsTest, ANetworkWithNothingReadyIsPassedOverAndOneThatIsOffForRewardsShowsNothing) {
  // "alpha" and "bravo" hold fixed places and "mediation" weighs 0, which still counts as on. The
  // show must go past networks that have nothing ready to reach it.
  backend.files["ads_defaults.json"] = R"({"mediation":{"rewarded_placement_id_android":"r"},
      "alpha":{},"bravo":{},"charlie":{},"delta":{},"echo":{},"foxtrot":{},"rewarded_distribution":{"us":
      {"alpha":10000,"bravo":10000,"charlie":5,"delta":1,"echo":1,"foxtrot":1,"mediation":0}}})";
  Begin();
  ads.Show(AdType::Rewarded, Noting(), "shop");
  Wait(1);
  EXPECT_EQ(heard, "success:mediation ");
  for (const char* name : {"alpha", "bravo", "charlie", "delta", "echo", "foxtrot"})
    EXPECT_TRUE(HasLogged("Module activated: " + std::string(name))) << name;

  // An empty country turns every network off for rewarded ads. That removes "mediation" from the
  // manager although its interstitial weight is 1.
  const Json file = Json::Parse(R"({"mediation":{"interstitial_placement_id_android":"i"},
      "rewarded_distribution":{"us":{}},"interstitial_distribution":{"us":{"mediation":1}}})");
  // Without a tracking provider the modules start at once, so a missing ad is not due to waiting
  // for a status.
  AdsManager other(engine::Read<AdsDefaults>(file), Tovaru::Ads::CreateModules(file, {}), "us", nullptr);
  Step(5);
  EXPECT_FALSE(other.IsAvailable(AdType::Interstitial));
}

TEST_F(AdsTest, AnOutcomeThatCameWhileThePlayerWasAwayIsToldOnce) {
  using Tovaru::Ads::EchoAdsNetModule;
  // Puts the module into the state that a show would have left behind, with handlers waiting, as
  // no real network is there to do it.
  struct Connected final : EchoAdsNetModule {
    Connected(State outcome, Tovaru::Ads::ShowHandlers handlers) : EchoAdsNetModule(Json::Object()) {
      currentState = outcome;
      shown = std::move(handlers);
    }
  };
  using enum EchoAdsNetModule::State;
  for (const auto outcome : {None, Showed, Skip, Fail}) {
    Connected echo(outcome, {[this] { heard += "success "; }, Noting().onSkip, {}, Noting().onFail});
    echo.OnAppResumed();
    // The second resume must stay silent. None adds nothing at all, so four outcomes give three
    // words.
    echo.OnAppResumed();
  }
  EXPECT_EQ(heard, "success skip fail:-1 ");
}

TEST_F(AdsTest, CreditsOfAnOfferWallAreKeptUntilTheyAreTaken) {
  struct Wall final : Tovaru::Ads::AdsNetModule {
    // The name must be one of kAdsNames, or the manager would drop the module.
    Wall() : AdsNetModule(Json::Object(), "delta") {}
    bool IsAvailable(AdType type) const override { return type == AdType::OfferWall; }
    void Show(AdType, Tovaru::Ads::ShowHandlers handlers) override {
      handlers.onSuccess();
      // Paid out after the success, while nobody listens to the manager yet. The negative amount
      // is ignored, so 2 and 3 remain.
      for (double amount : {2, -3, 3}) creditsReceived.Raise(amount);
    }
  };
  Tovaru::Ads::AdsModules modules;
  modules.push_back(std::make_unique<Wall>());
  // A rewarded weight of 0 is enough to keep the module, though it has no rewarded ads.
  const Json file = Json::Parse(
      R"({"rewarded_distribution":{"default":{"delta":0}},"offerwall_distribution":{"default":{"delta":1}}})");
  AdsManager manager(engine::Read<AdsDefaults>(file), std::move(modules), "us", nullptr);
  manager.Show(AdType::OfferWall, Noting(), "");
  const Subscription late =
      manager.OnOfferWallCreditsReceived([&](double total) { heard += Format("{0}", total); });
  EXPECT_EQ(heard, "success:delta 5");
  EXPECT_EQ(manager.TakeOfferWallCredits(), 5);
  // Taking clears the total, so the same credits cannot be paid out twice.
  EXPECT_EQ(manager.TakeOfferWallCredits(), 0);
}

TEST(AdNetworkIds, TheFirstStringOfEveryDictCounts) {
  Tovaru::Ads::Configuration::AdNetworkIdXmlFile file;
  // Strings in comments or outside a dict do not count. The nested dict has a first string of its
  // own and does not use up that of the outer one. An empty first string still counts as the
  // first, so the last dict yields nothing.
  file.text = R"(<?xml version="1.0"?><array><!-- <dict><string>no</string></dict> --><string>no</string>
      <dict><key>Id</key><dict><string>inner</string></dict><string>outer</string><string>no</string></dict>
      <dict><string/><string>no</string></dict></array>)";
  // The outer dict opens first, so its identifier leads, although its string stands after the
  // inner one.
  EXPECT_EQ(file.Identifiers(), (std::vector<std::string>{"outer", "inner"}));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Ads
