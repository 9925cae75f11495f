/*
 * Runs a daily login calendar against a clock that the tests set by hand, and checks which day it
 * is on, which rewards can be taken and when another calendar may start. The fixture starts a
 * seven-day calendar on day 10 of the total time, and each test moves on from there. All of them
 * share one time module, so a result depends on the last SetTime before it. Several tests also
 * save and reload the feature, or swap its list of calendars, between two checks.
 */
#include "framework/device/core_defaults_feature.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::DailyLogin {
namespace {

using engine::Json;

class DailyLoginTest : public FeatureTest {
 protected:
  static constexpr int64_t kWholeDay = 86400;

  // The order matters: the list must be known and the clock set before the calendar is triggered,
  // since it starts on the day of that moment. 864500 seconds are 10 whole days and 500 seconds,
  // so the start day is 10 and 85900 seconds of it are left.
  DailyLoginTest() {
    Start();
    core.ConnectWithGame(&game, nullptr);
    logins.ApplyConfigurationPatch(
        R"({"dl_list": [{"id": 4, "day_time_duration": 7, "enable_spare_time": true, "rewards": [
        {"day": 1, "main_reward": {"type": 1}, "alternative_reward": {"type": 2}},
        {"day": 2, "main_reward": {}}, {"day": 3, "main_reward": {}}]}]})");
    SetTime(10 * kWholeDay + 500);
    logins.TriggerDailyLogin(4);
  }

  // Loads the total time into the shared time module, so that a test can jump over days without
  // waiting.
  static void SetTime(int64_t seconds) {
    engine::The<Tovaru::Chronometer::TimeModule>().FromJson(Json::Object({{"tt", seconds}}));
  }

  // These two are added while the fixture is built, before its constructor calls Start.
  CoreDefaults::CoreDefaultsFeature& core =
      Add<CoreDefaults::CoreDefaultsFeature>(CoreDefaults::CoreDefaultsFeatureConfig(), events);
  DailyLoginFeature& logins = Add<DailyLoginFeature>();
};

// With start day 10 and a duration of 7 it ends as day 18 begins: 18 * 86400 - 864500 = 690700
// seconds. Its last second is thus on day 18 - 10 = 8, day 18 is the rest, and from day 19 another
// can start.
TEST_F(DailyLoginTest, ItRunsADayLongerThanItsDurationAndThenRestsForOne) {
  EXPECT_EQ(logins.SecondsToEnd(), 690700);
  EXPECT_EQ(logins.SecondsToNextDay(), 85900);
  const std::tuple<int64_t, int32_t, bool, bool> cases[]{{11 * kWholeDay - 1, 1, true, false},
                                                         {11 * kWholeDay, 2, true, false},
                                                         {18 * kWholeDay - 1, 8, true, false},
                                                         {18 * kWholeDay, 9, false, false},
                                                         {19 * kWholeDay, 10, false, true}};
  for (const auto& each : cases) {
    const int64_t time = std::get<0>(each);
    SetTime(time);
    EXPECT_EQ(
        std::tuple(time, logins.CurrentDay(), logins.IsDailyLoginActive(), logins.CanDailyLoginTrigger()),
        each);
  }
}

// On day 11 the third reward is a day off. On day 12 that one is reached, so the wait goes to day
// 19, when the next calendar can start: 7 days.
TEST_F(DailyLoginTest, AfterItsLastRewardTheNextOneIsThatOfTheNextCalendar) {
  for (const auto& [today, days] : {std::pair(11, 1), std::pair(12, 7), std::pair(18, 1), std::pair(19, 1)}) {
    SetTime(today * kWholeDay);
    EXPECT_EQ(logins.SecondsToNextReward(), days * kWholeDay) << today;
  }
}

TEST_F(DailyLoginTest, ADayThatIsReachedPaysOnce) {
  SetTime(11 * kWholeDay);
  EXPECT_EQ(logins.CountUntakenDays(), 2);
  EXPECT_FALSE(logins.TakeReward(3, false));
  // From here the alternatives count: day 1 has one of type 2, day 2 has none and so is refused
  // without being marked as taken.
  game.agrees = false;  // it wants the alternatives
  EXPECT_FALSE(logins.CheckCanTakeReward(2) || logins.TakeReward(2, false)) << "it has none";
  EXPECT_TRUE(logins.CheckCanTakeReward(1) && logins.TakeReward(1, true));
  game.agrees = true;
  EXPECT_FALSE(logins.TakeReward(1, false));
  EXPECT_TRUE(logins.TakeReward(2, false));
  EXPECT_THAT(game.calls, testing::ElementsAre("TakeDailyLoginReward 1", "TakeDailyLoginReward 2"));

  const Json saved = logins.GenerateSaveData();
  EXPECT_EQ(
      saved.Write(),
      R"({"id":4,"start_day":10,"current_day":2,"finished_day":18,"added_days":0,"override_current_day":-1,)"
      R"("substract_seconds":0,"taked_rewards":[{"id":1,"level":false},{"id":2,"level":true}]})");
  // The state is emptied first, so that what follows can only come from the save. The game now
  // agrees to main rewards, yet day 1 still shows type 2, because the saved false outweighs what
  // would be offered today.
  logins.SaveNotFound();
  logins.PrepareFromSave(saved);
  EXPECT_EQ(logins.RewardOf(1)->type, 2);

  // The third reward is the last, so the calendar is over although its time runs until day 18. The
  // next one still has to wait for day 19.
  SetTime(12 * kWholeDay);
  EXPECT_TRUE(logins.TakeReward(3, false));
  EXPECT_FALSE(logins.IsDailyLoginActive() || logins.CanDailyLoginTrigger());
}

TEST_F(DailyLoginTest, WhoWasAwayPastItsEndGoesOnWhereHeWas) {
  SetTime(12 * kWholeDay);
  const Json saved = logins.GenerateSaveData();
  // Saved on day 12, the third of the calendar. Days 15 and 17 are before its end and count on as
  // usual: 15 - 10 + 1 = 6. Day 30 is past it, so spare time resumes at the saved day 3.
  for (const auto& [today, day] : {std::pair(15, 6), std::pair(17, 8), std::pair(30, 3)}) {
    SetTime(today * kWholeDay);
    logins.PrepareFromSave(saved);
    EXPECT_EQ(logins.CurrentDay(), day);
    EXPECT_TRUE(logins.IsDailyLoginActive());
  }
}

TEST_F(DailyLoginTest, WhatASaveLeavesOutIsNought) {
  // The start day alone would give 10 - 10 + 1 = 1. The fields left out are read as 0 and not as
  // the -1 of a fresh state, and the result is 0.
  logins.PrepareFromSave(Json::Parse(R"({"id": 4, "start_day": 10})"));
  EXPECT_EQ(logins.CurrentDay(), 0);
}

TEST_F(DailyLoginTest, ACalendarThatIsNoLongerListedGivesNothing) {
  logins.ApplyConfigurationPatch(R"({"dl_list": []})");
  EXPECT_FALSE(logins.IsDailyLoginActive() || logins.TakeReward(1, false));
  EXPECT_EQ(logins.SecondsToEnd(), 0);
}

TEST_F(DailyLoginTest, OnceACalendarIsNoLongerListedTheNextOneWaitsOnlyForADayWithoutAGift) {
  const auto listOnly = [this](int32_t id) {
    logins.ApplyConfigurationPatch(
        R"({"dl_list": [{"day_time_duration": 7, "rewards": [{"day": 1, "main_reward": {}}], "id": )" +
        std::to_string(id) + "}]}");
  };
  // The list is swapped only after this gift is taken, as the gift is what holds back the next
  // calendar until tomorrow.
  ASSERT_TRUE(logins.TakeReward(1, false));
  listOnly(5);
  EXPECT_FALSE(logins.CanDailyLoginTrigger()) << "he has the gift of this day";
  EXPECT_EQ(logins.SecondsToNextReward(), logins.SecondsToNextDay());
  // Being unlisted does not erase the progress: once calendar 4 is back, its taken day is still
  // known.
  listOnly(4);
  EXPECT_FALSE(logins.CanDailyLoginTrigger()) << "it goes on";
  EXPECT_TRUE(logins.CheckRewardTaken(1));

  listOnly(5);
  SetTime(11 * kWholeDay);
  EXPECT_TRUE(logins.CanDailyLoginTrigger());
  logins.TriggerDailyLogin(5);
  listOnly(4);
  EXPECT_TRUE(logins.CanDailyLoginTrigger()) << "he has not fetched it yet";
  listOnly(5);
  ASSERT_TRUE(logins.TakeReward(1, false));
  listOnly(4);
  EXPECT_FALSE(logins.CanDailyLoginTrigger());
  SetTime(12 * kWholeDay);
  EXPECT_TRUE(logins.CanDailyLoginTrigger());
}

TEST_F(DailyLoginTest, ItsClockCanBeMovedForDebugging) {
  // Day 4 instead of day 1 moves the clock by three whole days, and the 500 seconds into the day
  // stay.
  logins.OverrideCurrentDay(4);
  EXPECT_EQ(logins.CurrentDay(), 4);
  EXPECT_EQ(logins.SecondsToEnd(), 690700 - 3 * kWholeDay);
  logins.OverrideCurrentDay(-1);
  // The seconds are added to the time: 864500 + 85900 = 950400, which is exactly the start of day
  // 11.
  logins.SubstractSeconds(85900);
  EXPECT_EQ(logins.CurrentDay(), 2);
  EXPECT_EQ(logins.SecondsToNextDay(), kWholeDay);
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::DailyLogin
