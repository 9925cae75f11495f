/*
 * Brings up loading screens and alerts, one for each SCREEN entry, which pairs a name with a path
 * and, in some cases, the players to use. Most entries hand an alert straight to AlertsFeature,
 * with texts and callbacks made up for the purpose, so no real save, account or update is
 * involved.
 */
#include "foundation/base/di.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "tests/screens/sample.h"

using namespace Tovaru;
using namespace GameCore::Features::Alerts;
using namespace Managers::Router;

namespace {
AlertsFeature& Alerts() { return The<AlertsFeature>(); }
// Given as the callback of the buttons, so pressing one sets nothing further in motion.
void Nothing() {}
}  // namespace

SCREEN(StartLoading, "loading/start") {
  The<IRouter>().ShowLoadingScreen(kStartLoadingScreen, true).Forget();
}
SCREEN(Loading, "loading/plain") {
  The<IRouter>().ShowLoadingScreen(LoadingScreenKeys::loading, true).Forget();
}

SCREEN(Leaving, "alerts/yes_no") {
  // Escape has to reach the home page to bring up the question about leaving, so loading must be
  // over first.
  game.WaitForHome();
  game.driver->Key("Escape");
}
SCREEN(LeavingUnsaved, "alerts/yes_no", .players = {app::TestPlayer::Late}) {
  // This alert is handed the keys themselves, while the save errors further down are handed texts
  // already translated.
  Alerts().AddAlert<YesNoAlert>(AlertType::Destructive, "TQGC_EXIT_HEADER", "TQGC_EXIT_MESSAGE_NO_ROOM",
                                "TQGC_EXIT_CONFIRM", "CANCEL", Nothing);
}
SCREEN(WrongAccount, "alerts/yes_no", .players = {app::TestPlayer::Late}) {
  Alerts().AddAlert<YesNoAlert>(AlertType::Destructive, "TQGC_WRONG_ACCOUNT_ALERT_HEADER",
                                "TQGC_WRONG_ACCOUNT_ALERT_MESSAGE", "TQGC_WRONG_ACCOUNT_ALERT_ACTION",
                                "TQGC_WRONG_ACCOUNT_ALERT_CLOSE", Nothing);
}
SCREEN(StartError, "alerts/error") { AddInitErrorAlert(Alerts(), Nothing, 1004); }
// Passes a message of its own as the last argument, which StartError leaves out.
SCREEN(MistakeInContent, "alerts/error", .players = {app::TestPlayer::Late}) {
  AddInitErrorAlert(Alerts(), Nothing, -1,
                    "config/remote/upgrade_properties_config.json: Line 1204: unknown member \"hard_price\"");
}
SCREEN(SaveFailed, "alerts/error", .players = {app::TestPlayer::Late}) {
  using engine::Translate;
  Alerts().AddAlert<ErrorAlert>(Translate("TQGC_SAVE_FAILED_TITLE"), Translate("TQGC_SAVE_FAILED_DESC"),
                                Translate("TQGC_SAVE_FAILED_BTN"), Nothing);
}
SCREEN(SaveRefused, "alerts/error", .players = {app::TestPlayer::Late}) {
  // Filled into the translated text as its argument, to show the message with a long path in it.
  constexpr const char* kFile = "/home/christopher/.local/share/castle_waves/main.state";
  Alerts().AddAlert<ErrorAlert>(GameCore::Localize("TQGC_SAVE_FAILED_TITLE"),
                                GameCore::Localize("TQGC_SAVE_REFUSED_DESC", {kFile}),
                                GameCore::Localize("TQGC_SAVE_FAILED_BTN"), Nothing);
}
// Uses the one shared instance, where the other entries have a new alert built from arguments.
SCREEN(AppUpdate, "alerts/app_update") { Alerts().AddAlert(AppUpdateAlert::Instance()); }
SCREEN(SaveRestore, "alerts/save_restore") { Alerts().AddAlert<SaveRestoreAlert>(Nothing, Nothing); }
SCREEN(SaveSelect, "alerts/save_select") {
  Alerts().AddAlert<SaveSelectAlert>(5'400, 29'000'000, Nothing, Nothing);
}
SCREEN(AppTracking, "alerts/app_tracking") {
  // These callbacks are handed a query, so Nothing, which takes no argument, does not fit. The
  // query is dropped.
  auto ignore = [](AppTrackingAlert::Query) {};
  Alerts().AddAlert<AppTrackingAlert>(nullptr, ignore, ignore);
}
