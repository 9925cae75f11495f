/*
 * Registers samples of the engine's own ads debugger, ad and store, called directly without a
 * button of the game. The purchase is not awaited, so the store stays open.
 */
#include "engine/platform/ads.h"
#include "engine/platform/store.h"
#include "tests/screens/sample.h"

SCREEN(AdsDebugger, "stand_ins/ads_debugger", .players = {app::TestPlayer::PastTutorial}) {
  engine::The<engine::Ads>().ShowDebugger();
}
SCREEN(LocalAd, "stand_ins/ad", .players = {app::TestPlayer::PastTutorial}) {
  engine::The<engine::Ads>().Show(engine::AdKind::Rewarded, "rewarded");
  game.driver->WaitFor("LocalAd");
}
SCREEN(LocalStore, "stand_ins/store", .players = {app::TestPlayer::PastTutorial}) {
  engine::The<engine::Store>().Buy("hard_3").Forget();
  game.driver->WaitFor("LocalStore");
}
