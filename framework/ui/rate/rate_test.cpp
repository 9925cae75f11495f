/*
 * Plays the rating dialogue through its buttons and checks the returned status, the opened links,
 * the reward calls and the saved dates. RateTest adds the feature while the fixture is built, and
 * each test then supplies its parameters and begins. The gate cases run from a table, while the
 * picture tests have a fixture of their own because they need other settings. Time is moved by
 * loading a value into the time module instead of waiting.
 */
#include "framework/time/time_module.h"
#include "framework/ui/rate/rate_feature.h"
#include "framework/ui/testing/alerts_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Rate {
namespace {

using enum RateRequestStatus;

class RateTest : public ScreensWithAlertsTest {
 protected:
  // The file is put in place before Begin, so the parameters are there for the start to read.
  void BeginWith(std::string params) {
    backend.files["rt_defaults.json"] = std::move(params);
    Begin();
  }
  static int64_t Now() { return The<Chronometer::TimeModule>().ActualTime(); }
  int64_t Saved(const char* name) const { return rate.GenerateSaveData()[name].AsLong(); }
  // The whole text is compared, so only payments of exactly 25 count. A test that uses this needs
  // a rate_reward_count of 25.
  int64_t TimesPaid() const { return std::count(game.calls.begin(), game.calls.end(), "GiveRateReward 25"); }
  // Waiting for the button to vanish keeps the next tap from meeting the old window. A failed
  // ASSERT leaves only this helper, and the calling test goes on.
  void SayYes() {
    ASSERT_EQ(rate.TryToOpenRate(), ShowingAlert);
    driver.Tap("GoodRateButton");
    driver.WaitForNo("GoodRateButton");
  }

  RateFeature& rate = Add<RateFeature>(configs.Read<RateFeatureConfig>("rate"));
};

struct Gate {
  const char* params;
  bool isAllowed;
  RateRequestStatus expected;
};
class RateGateTest : public RateTest, public testing::WithParamInterface<Gate> {};

// The half second gives a window time to appear, so a refusal is also checked to have opened
// nothing.
TEST_P(RateGateTest, TheFirstClosedGateIsTheAnswer) {
  backend.allowsRating = GetParam().isAllowed;
  BeginWith(GetParam().params);
  EXPECT_EQ(rate.TryToOpenRate(), GetParam().expected);
  driver.Wait(0.5f);
  EXPECT_EQ(alerts.IsHasAnyAlert(), GetParam().expected == ShowingAlert);
}
// Several rows close two gates at once to fix their order. With 60 seconds required both for the
// session and online, the session is the answer. Forcing passes even a forbidden rating and a
// missing session count, and empty parameters leave every gate open.
INSTANTIATE_TEST_SUITE_P(
    Gates, RateGateTest,
    testing::Values(Gate{R"({"min_session_time":60})", false, DisabledInPelx},
                    Gate{R"({"min_session_time":60,"min_online_time":60})", true, NotEnoughSessionTime},
                    Gate{R"({"min_online_time":60,"min_sessions_count":5})", true, NotEnoughOnlineTime},
                    Gate{R"({"min_sessions_count":5})", true, NotEnoughSessionsCount},
                    Gate{R"({"min_sessions_count":5,"force_show_rate":true})", false, ShowingAlert},
                    Gate{"{}", true, ShowingAlert},
                    // It would thank with less than nothing, and gives way to the game's own.
                    Gate{R"({"enable_reward":true,"rate_reward_count":-25})", true, NotEnoughSessionTime}));

// Forcing is what lets the question appear a second time after an answer was recorded. The second
// yes leads to the review with no new payment, so the count stays at 1.
TEST_F(RateTest, WhoLikesItIsPaidOnceAndLedToTheStore) {
  BeginWith(R"({"enable_reward":true,"rate_reward_count":25,"force_show_rate":true})");
  SayYes();
  driver.WaitForText("×25");
  driver.Wait(0.5f);
  driver.Key("Escape");
  driver.Tap("ReviewButton");
  driver.WaitForNo("ReviewButton");
  EXPECT_EQ(links.opened.size(), 1);
  // The clock may tick between the answer and this check, so one second of difference is allowed.
  EXPECT_NEAR(Saved("rtdt"), Now(), 1);

  SayYes();
  driver.WaitFor("ReviewButton");
  EXPECT_EQ(TimesPaid(), 1);
}

TEST_F(RateTest, WhoDoesNotIsOfferedAMailAndNotAskedAgain) {
  BeginWith("{}");
  rate.TryToOpenRate();
  driver.Tap("BadRateButton");
  driver.Tap("WriteMessageButton");
  // This has to be an ASSERT, because the next line reads the first element.
  ASSERT_EQ(links.opened.size(), 1);
  EXPECT_TRUE(links.opened[0].starts_with("mailto:"));
  EXPECT_EQ(rate.TryToOpenRate(), AlreadyRated);
}

TEST_F(RateTest, ClosingPostpones) {
  BeginWith(R"({"late_min_span":100})");
  rate.TryToOpenRate();
  driver.Tap("Close");
  EXPECT_EQ(rate.TryToOpenRate(), NotEnoughTimePassedAfterPreviousRate);
  // Puts the time at 101, beyond the span of 100, so the question may be asked again.
  The<Chronometer::TimeModule>().FromJson(Json::Object({{"tt", 101}}));
  EXPECT_EQ(rate.TryToOpenRate(), ShowingAlert);
}

// A yes alone is not final: putting off the review gives the same status as closing the question.
TEST_F(RateTest, AReviewCanBePutOff) {
  BeginWith(R"({"late_min_span":100})");
  SayYes();
  driver.Tap("NotNowButton");
  EXPECT_TRUE(links.opened.empty());
  EXPECT_EQ(rate.TryToOpenRate(), NotEnoughTimePassedAfterPreviousRate);
}

// With the day at 5000, an answer at 5000 still counts, while one at 4999 is dropped to -1 and
// becomes a postponement dated at the current time, 700.
TEST_F(RateTest, AnAnswerFromBeforeTheMakersDayCountsAsPostponed) {
  BeginWith("{}");
  The<Chronometer::TimeModule>().FromJson(Json::Object({{"tt", 700}}));
  backend.dayX = 5000;
  rate.PrepareFromSave(Json::Parse(R"({"rtdt":5000,"ltdt":-1})"));
  EXPECT_EQ(rate.TryToOpenRate(), AlreadyRated);
  rate.PrepareFromSave(Json::Parse(R"({"rtdt":4999,"ltdt":-1})"));
  EXPECT_EQ(Saved("rtdt"), -1);
  // The postponement is written as an object with a total, though a plain -1 is accepted on
  // reading. Saved() reads plain numbers and would not do here.
  EXPECT_EQ(rate.GenerateSaveData()["ltdt"]["total"].AsLong(), 700);
}

class RatePictureTest : public ScreensWithAlertsTest {
 protected:
  Vec2 AskWithLike(const std::string& picture) {
    // Only the picture differs from the defaults, so the parameters are still looked for in
    // rt_defaults.json, which the next line fills.
    auto& rate = Add<RateFeature>(RateFeatureConfig{.likeButtonSprite = picture});
    backend.files["rt_defaults.json"] = "{}";
    Begin();
    rate.TryToOpenRate();
    driver.Wait(0.5f);
    return driver.Get("GoodRateSprite").Rect().Size();
  }
};

// The width follows from the height: a picture of 200 x 100 in a row 80 high should ask for 160.
TEST_F(RatePictureTest, TheLikeIsAsHighAsItsButtonAndKeepsItsShape) {
  const Vec2 size = AskWithLike("alerts/meadow");
  const Vec2 picture = The<Assets<Sprite>>().LoadNow("alerts/meadow")->size;
  EXPECT_NEAR(size.y, driver.Get("GoodRateButton/Row").Rect().Size().y, 0.01);
  EXPECT_NEAR(driver.Get("GoodRateSprite").Get<ui::LayoutElement>().Preferred().x,
              size.y * picture.x / picture.y, 0.01);
}

// AskWithLike also fetches GoodRateSprite, so the object has to exist even when its picture cannot
// be found.
TEST_F(RatePictureTest, WithoutItTheQuestionIsAskedAllTheSame) {
  AskWithLike("nothing/there");
  EXPECT_TRUE(driver.SeesText(Translate("TQGC_RATE_GOOD")));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Rate
