#include "framework/backend/game_server/local_player.h"

#include <gtest/gtest.h>

namespace Tovaru::GameServer {
namespace {

constexpr int64_t kDay = 86'400, kNoon = 20'000 * kDay + kDay / 2;

TEST(LocalPlayerTest, TheWeeklyScoreIsTheGainOfTheLastSevenDays) {
  const struct {
    int64_t day;
    double score, weekly;
  } steps[] = {{0, 100, 0},   {0, 110, 0},   {1, 150, 40},   {4, 200, 90}, {3, 210, 100},
               {6, 300, 190}, {7, 320, 170}, {10, 400, 190}, {17, 900, 0}, {18, 905, 5},
               {400, 950, 0}, {18, 960, 0},  {19, 980, 20}};  // the clock was a year ahead for a while
  LocalPlayer player;
  for (const auto& step : steps) {
    player.Score = step.score;
    player.Spheres = int64_t(step.score);
    player.UpdateWeeklyScore(kNoon + step.day * kDay);
    const engine::Json saved = std::exchange(player, {}).ToJson();
    player.FromJson(saved);
    EXPECT_EQ(player.WeeklyScore(), step.weekly) << step.day;
    EXPECT_EQ(player.WeeklySpheres(), step.weekly) << step.day;
  }
  player.UpdateWeeklyScore(kNoon + 2 * kDay,
                           false);  // an unheard time service, and a device that runs behind
  EXPECT_EQ(player.WeeklyScore(), 20);
}

TEST(LocalPlayerTest, ADamagedRecordIsReadAsFarAsItGoes) {
  LocalPlayer player;
  player.FromJson(
      engine::Json::Parse(R"({"lp_first_day_ts": 0, "lp_last_day_ts": 8640000, "lp_days_score": [5],
      "lp_badge_list": {"hero": {"tp": 1, "lvl": 2}}})"));
  player.UpdateWeeklyScore(101 * kDay);
  EXPECT_EQ(player.WeeklyScore(), 0);
  EXPECT_EQ(player.ToJson()["lp_badge_list"]["hero"]["lvl"], 2);
  EXPECT_FALSE(player.ToJson().Has("lp_token"));
}

}  // namespace
}  // namespace Tovaru::GameServer
