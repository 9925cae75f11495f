/*
 * Plays through the driver to check which rewarded ads count as shown, and how long an absence
 * makes the ads reload.
 */
#include <gtest/gtest.h>

#include "app/testing/played_game.h"
#include "engine/platform/ads.h"
#include "framework/analytics/ads/ads_feature.h"
#include "framework/core/tqgc.h"

namespace app {
namespace {

using engine::The;
using Tovaru::GameCore::TQGC;
using namespace Tovaru::GameCore::Features::Ads;

TEST(Ads, OnlyAnAdWatchedToItsEndCountsAndTheCountSurvivesARestart) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  The<engine::Ads>().ShowDebugger();
  auto watch = [&](float seconds, const std::string& outcome) {
    game.driver->Tap("Answers/Rewarded");
    game.driver->Tap("LocalAd/Panel/Picture");
    game.driver->Wait(seconds);
    game.driver->Tap("LocalAd/Panel/Close");
    game.driver->WaitForText(outcome);
  };
  watch(4, "closed early");
  // Closing after 4 seconds must not restart this time, or it would be near zero here.
  EXPECT_GT(The<AdsFeature>().TimeSinceLastShow(AdType::Rewarded), 3);
  watch(5, "was watched");
  EXPECT_LE(The<AdsFeature>().TimeSinceLastShow(AdType::Rewarded), 1);
  game.driver->Key("Escape");
  game.Leave();

  game.Restart();
  game.WaitForHome();
  // Two ads were opened but only the one left open for 5 seconds counts, and the number has to
  // come back after the restart.
  EXPECT_EQ(The<AdsFeature>().Manager().ViewCounter(), 1);
}

TEST(Ads, OnlyALongPauseLoadsThemAnew) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  const AdsFeature& ads = The<AdsFeature>();
  std::string heard;
  engine::Bag bag;
  bag += ads.OnAfterResumeAdsReloadStart().Subscribe([&] { heard += "start "; });
  bag += ads.OnAfterResumeAdsReloadEnd().Subscribe([&] { heard += "end "; });
  // The limit is exclusive: 1800 seconds away reloads nothing, 1801 does. The text heard is not
  // cleared between passes, so the second expects exactly one start and one end in total.
  for (const auto& [seconds, expected] : {std::pair(1800, ""), {1801, "start end "}}) {
    game.BeAway(seconds);
    game.driver->Wait(2);
    EXPECT_EQ(heard, expected);
  }
}

}  // namespace
}  // namespace app
