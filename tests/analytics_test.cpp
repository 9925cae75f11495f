#include "engine/platform/analytics.h"

#include <gtest/gtest.h>

#include "app/testing/played_game.h"
#include "engine/platform/remote_config.h"
#include "foundation/base/di.h"
#include "game/core/configs/quests_config.h"

namespace app {
namespace {

using engine::The;

int64_t TimesSent(const std::string& name) {
  const auto& events = The<engine::Analytics>().Events();
  return std::count_if(events.begin(), events.end(), [&](const auto& each) { return each.name == name; });
}

TEST(Analytics, ADayOfReturnIsReportedOnce) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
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
                     if (++run > 1) return service.FailFetches(engine::RemoteConfig::Reason::Throttled);
                     service.Publish("experiment_7", "patience");
                     service.Publish("group_7", "b");
                     service.Publish(
                         "quests_config_patch",
                         R"([{"op":"replace","path":"/quests_parameters/ads_time_reset","value":77}])");
                   }});
  for (int64_t entries : {1, 0}) {
    game.WaitForHome();
    EXPECT_EQ(Tovaru::DI::Need<Tovaru::Game::QuestsConfig>().parameters.adsTimeReset, 77);
    EXPECT_EQ(TimesSent("experiment_entry"), entries);
    if (entries > 0) game.Restart(kDay);
  }
}

}  // namespace
}  // namespace app
