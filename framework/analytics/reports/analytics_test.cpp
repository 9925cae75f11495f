/*
 * Tests the analytics feature, its SDK service and the shop reporters against the engine's own
 * analytics object, which keeps the events, special reports and profile it was given. The feature
 * tests add the feature, call Start and then read what arrived. Order matters, since an event sent
 * before Start is lost and the second service needs a Step.
 */
#include "engine/platform/analytics.h"
#include "framework/analytics/reports/analytics_feature.h"
#include "framework/analytics/reports/analytics_sdk_service.h"
#include "framework/testing/feature_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Analytics {
namespace {

// Counts the events of both overloads, but only the one with parameters updates last.
struct CountingService final : AnalyticsService {
  std::string ConfigKey() const override { return "counting"; }
  void SendEvent(const std::string&, const Json& parameters) override { ++count, last = parameters; }
  void SendEvent(const std::string&) override { ++count; }
  int32_t count = 0;
  Json last;
};

class AnalyticsTest : public FeatureTest {
 protected:
  static engine::Analytics& Sdk() { return The<engine::Analytics>(); }
};

TEST_F(AnalyticsTest, SentEventsReachOneServiceAFrameAndPostedOnesAllAtOnce) {
  const auto first = std::make_shared<CountingService>(), off = std::make_shared<CountingService>(),
             last = std::make_shared<CountingService>();
  // Placed between the two others, so the test also shows that a disabled service is passed over
  // and does not end the round.
  off->Enabled = false;
  auto& analytics =
      Add<AnalyticsFeature>(AnalyticsFeatureConfig(), AnalyticsFeature::Services{first, off, last});
  analytics.SendEvent("early", Json::Object());
  Start();
  analytics.SendEvent("sent", Json::Object());
  // The early event is dropped and not kept for later, or first would have counted 2 here.
  EXPECT_EQ(std::pair(first->count, last->count), std::pair(1, 0));
  Step();
  EXPECT_EQ(last->count, 1);

  analytics.PostEvent("posted", Json::Object({{"day", "mine"}}), Adapters::AdditionalProps{true, true, true});
  EXPECT_EQ(last->last.Write(), R"({"day":"mine"})");
  EXPECT_TRUE(HasLogged("day already"));
  EXPECT_EQ(off->count, 0);
}

TEST_F(AnalyticsTest, EachStepOfACounterIsReportedOnce) {
  auto& analytics = Add<AnalyticsFeature>();
  Start();
  analytics.AddStringToUserProfile("clan", "Oaks");
  // The steps 1 and 2 are reported one by one and add up to 3. Had the first step stayed in the
  // list, the sum would be 1 + 1 + 2 = 4.
  for (double step : {1, 2}) {
    analytics.AddUserProfileCounter("battles", step);
    analytics.ReportUserProfile();
  }
  EXPECT_EQ(Sdk().Profile()["battles"].AsInt(), 3);
  EXPECT_EQ(Sdk().Profile()["clan"].Text(), "Oaks");
}

TEST_F(AnalyticsTest, OnlyARealPurchaseIsRevenueAndItsReceiptStaysOutOfTheLog) {
  auto& analytics = Add<AnalyticsFeature>();
  Start();
  const PELX::PELXShopItem item(Json::Parse(R"({"id":3,"iap":"crystals_1"})"), "7");
  // Amount differs from the order's price on purpose, so the checks below can tell which of the
  // two a report was made from.
  PurchaseReport purchase{.Amount = 2.01, .IsSandbox = true, .Receipt = "paid-in-full"};
  purchase.Order = {.Product = {.InAppName = "crystals_1", .ActualPrice = Adapters::CommercePrice{0.99}},
                    .Referrer = Adapters::CommerceReferrer{.Type = "offer"}};
  analytics.Purchase(item, purchase);
  EXPECT_EQ(Sdk().Events().back().name, "test_purchase");
  EXPECT_TRUE(Sdk().Specials().empty());

  purchase.IsSandbox = false;
  analytics.Purchase(item, purchase);
  // Without an item the failure has no id to give, and id_in_config becomes -1.
  analytics.PurchaseFailed(nullptr, "7", "", purchase.Receipt);
  ASSERT_EQ(Sdk().Specials().size(), 2);
  EXPECT_EQ(Sdk().Specials()[0].details["price"]["micros"].AsLong(), 2'010'000);
  const Json& line = Sdk().Specials()[1].details["items"][0];
  EXPECT_EQ(line["revenue"].Write(), R"({"micros":990000,"unit":"USD"})");
  EXPECT_EQ(line["referrer"].Write(), R"({"type":"offer"})");
  // Event 0 is the sandbox purchase, so event 1 is the real one.
  EXPECT_EQ(Sdk().Events()[1].details["receipt"].Text(), "paid-in-full");
  EXPECT_FALSE(HasLogged("paid-in-full"));
  const Json& failure = Sdk().Events().back().details;
  EXPECT_EQ(failure["id_in_config"].AsInt(), -1);
  // The message is the outer key, here an empty one, and the receipt lies beneath it.
  EXPECT_EQ(failure["errorMessage"].Write(), R"({"":{"receipt":"paid-in-full"}})");
}

TEST_F(AnalyticsTest, ReportsOfTheShopCanGoToTheLogInstead) {
  using namespace Tovaru::Analytics;
  AnalyticsSdkService service(CreateDummyReporter());
  // The empty first step adds neither text nor a separator, so the path reads "hub > gems".
  service.ReportScreenViewEcommerceEvent({.Name = "shop", .Path = {"", "hub", "gems"}});
  service.ReportPurchaseEcommerceEvent(
      {.Product = {.InAppName = "crystals_1", .ActualPrice = Adapters::CommercePrice{0.99}}});
  EXPECT_TRUE(HasLogged("Screen view for shop with path: hub > gems"));
  EXPECT_TRUE(HasLogged("Purchased crystals_1 for $0.99"));
  EXPECT_TRUE(Sdk().Specials().empty());
}

// Here 0.0000019 is 1.9 micros and is cut to 1, while 2.01 and 1.99 * 0.7 must not lose a micro to
// binary rounding. The value 1e300 does not fit the result type and gives 0.
TEST(Ecommerce, MicrosAreCutAndNotRounded) {
  for (const auto& [price, micros] : {std::pair(0.0000019, 1),
                                      {2.01, 2'010'000},
                                      {1.99 * 0.7, 1'393'000},
                                      {5, 5'000'000},
                                      {-0.5, -500'000},
                                      {1e-300, 0},
                                      {1e300, 0}}) {
    EXPECT_EQ(Tovaru::Analytics::Ecommerce::Micros(price), micros) << price;
  }
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Analytics
