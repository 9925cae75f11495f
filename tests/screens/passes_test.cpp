/*
 * Registers samples of the battle passes and the daily login. The helpers first bring a feature
 * into the wanted state through its own methods, then open its panel and wait for it to settle.
 * Variants such as the season pass or the wide layout are switched on by beforeStart, because they
 * have to be in place before the game starts. The bodies after that stay the same.
 */
#include "app/testing/other_passes.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "framework/ui/panels/battle_pass_options.h"
#include "framework/ui/panels/core_screens.h"
#include "tests/screens/sample.h"

namespace {

using namespace Tovaru::GameCore::Features;
using app::TestPlayer;
using engine::The;

// With the first free reward taken.
void ShowPass(app::PlayedGame& game, int32_t id, int32_t points, int32_t stage = -1) {
  // The panel is opened last, so it finds the points added and the reward already taken. A stage
  // of -1 is the default when a sample names none.
  auto& pass = app::PassWithId(id);
  pass.TriggerBattlePass();
  pass.AddPoints(points);
  pass.TakeReward({false, 1});
  Screens::CoreScreens()->OpenFragment(Screens::CoreFragmentKind::BattlePass,
                                       Screens::BattlePassFragmentOptions(&pass, stage));
  game.driver->Wait(2.5f);
}

void ShowClosingSeason(app::PlayedGame& game) {
  ShowPass(game, 1, 52);
  // Takes fourteen days off while the panel is already open; the second that follows lets it show
  // the change. The cast makes the product 64 bits wide.
  app::PassWithId(1).DebugAddTime(-14 * int64_t(app::kDay));
  game.driver->Wait(1);
}

void ShowDailyLogin(app::PlayedGame& game, int32_t day) {
  auto& logins = The<DailyLogin::DailyLoginFeature>();
  logins.TriggerDailyLogin(1);
  // The day is changed before the panel opens, so 7 shows the panel as it is on the seventh day.
  logins.OverrideCurrentDay(day);
  logins.TakeReward(1, false);
  Screens::CoreScreens()->OpenDailyLoginPanel();
  game.driver->Wait(2.5f);
}

}  // namespace

SCREEN(Pass, "passes/pass", .players = {TestPlayer::Late}) { ShowPass(game, 1, 52); }
SCREEN(PassNearItsEnd, "passes/pass", .players = {TestPlayer::Late}) { ShowPass(game, 1, 600, 19); }
SCREEN(GoldPass, "passes/pass", .players = {TestPlayer::Late}) { ShowPass(game, 2, 900); }
SCREEN(PassBought, "passes/pass", .players = {TestPlayer::Late}) {
  ShowPass(game, 1, 130, 4);
  app::PassWithId(1).SetPurchaseBattlePass();
  game.driver->Wait(2);
  // Buying brings up an alert over the pass. It has to be closed, since this sample expects the
  // pass itself on top; PassPurchased is the one that leaves the alert open.
  game.driver->Tap("PassPurchased/Content/Answers/Ok");
}
SCREEN(PassInfo, "passes/alerts/info", .players = {TestPlayer::Late}) {
  ShowPass(game, 1, 52);
  game.driver->Tap("ShowInfoAlertButton");
}
SCREEN(PassPurchased, "passes/alerts/purchased", .players = {TestPlayer::Late}) {
  // The restless player may have bought pass 1 already in an earlier visit. Then pass 2 is bought
  // instead, so that the alert still has a purchase to tell of.
  app::PassWithId(app::PassWithId(1).Purchased() ? 2 : 1).SetPurchaseBattlePass();
  game.driver->Wait(2);
}
SCREEN(StageSkip, "passes/alerts/skip", .players = {TestPlayer::Late}) {
  ShowPass(game, 1, 52);
  game.driver->Tap("Stage[2]/Body/Skip");
}
SCREEN(Season, "passes/pass", .players = {TestPlayer::Late}, .beforeStart = app::UseSeasonPass) {
  ShowPass(game, 1, 52);
}
SCREEN(SeasonClosing, "passes/pass", .players = {TestPlayer::Late}, .beforeStart = app::UseSeasonPass) {
  ShowClosingSeason(game);
}
SCREEN(SeasonInfo, "passes/alerts/season_info", .players = {TestPlayer::Late},
       .beforeStart = app::UseSeasonPass) {
  ShowClosingSeason(game);
  game.driver->Tap("ShowInfoAlertButton");
}
// As a landscape sample it is looked at only in the window of 1600 by 900.
SCREEN(WidePass, "passes/pass_wide", .players = {TestPlayer::Late}, .beforeStart = app::UseWideTracks,
       .isLandscape = true) {
  ShowPass(game, 1, 52);
}

SCREEN(DailyLogin, "daily_login/panel", .players = {TestPlayer::Late}) { ShowDailyLogin(game, 3); }
SCREEN(LastDailyLogin, "daily_login/panel", .players = {TestPlayer::Late}) { ShowDailyLogin(game, 7); }
SCREEN(WideDailyLogin, "daily_login/panel_wide", .players = {TestPlayer::Late},
       .beforeStart = app::UseWideTracks, .isLandscape = true) {
  ShowDailyLogin(game, 3);
}
