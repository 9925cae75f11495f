/*
 * Registers samples of the settings panels, the coupon panel, a fragment with its loader or error,
 * the arena leagues and a toast. Most are opened straight through CoreScreens, without the buttons
 * that lead there in play. After each body the sample's template has to be the topmost screen, and
 * to stay so.
 */
#include "engine/net/answers.h"
#include "foundation/base/di.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/router/router.h"
#include "framework/ui/panels/core_screens.h"
#include "framework/ui/panels/fragment.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "game/api/routes.h"
#include "tests/screens/sample.h"

using namespace Tovaru;
using namespace GameCore;
using namespace Features::Screens;
using app::TestPlayer;

namespace {
// The languages page only serves as a host: its Fragment shows the loader or the error, and
// fragments/panel is then what has to be on top.
Fragment& OpenSomePage(app::PlayedGame& game) {
  CoreScreens()->OpenFragment(CoreFragmentKind::Languages);
  return game.driver->Get("Languages").Get<Fragment>();
}
}  // namespace

SCREEN(Settings, "settings/settings") { game.driver->Tap("SettingsButton"); }
SCREEN(SettingsWithAction, "settings/settings", .players = {TestPlayer::Late}) {
  SettingsFragmentOptions options;
  // This is a key for the translations, not the text of the button.
  options.ActionButtonLocalisationKey = "TQGC_SAVE_SELECT_BTN";
  CoreScreens()->OpenSettings(options);
}

// As at the start of the game: over the loading screen.
SCREEN(Languages, "settings/languages", .players = {TestPlayer::Late}) {
  The<Managers::Router::IRouter>().ShowLoadingScreen(Managers::Router::kStartLoadingScreen, true).Forget();
  The<IScreens>().OpenLanguages().Forget();
  // Marks a language without confirming it. SelectButton, which the settings test taps next, is
  // left alone, so the panel stays open.
  game.driver->Tap("ru/Button");
}

SCREEN(Coupon, "settings/coupon", .players = {TestPlayer::Late}) { CoreScreens()->OpenCouponPanel(); }
SCREEN(CouponRefused, "settings/coupon", .players = {TestPlayer::Late}) {
  CoreScreens()->OpenCouponPanel();
  game.driver->Type("Entry/Input", "?");
  game.driver->Tap("ApplyButton");
}
SCREEN(CouponNotSaved, "settings/coupon", .players = {TestPlayer::Late}) {
  // The answer has to be replaced before ApplyButton is tapped, or the code would meet the usual
  // one.
  The<engine::Answers>().Replace("code/use", engine::Answers::Text(R"({"error_code": 14})"), 1);
  CoreScreens()->OpenCouponPanel();
  game.driver->Type("Entry/Input", "WELCOME");
  game.driver->Tap("ApplyButton");
}

SCREEN(FragmentLoader, "fragments/panel", .players = {TestPlayer::Late}) {
  OpenSomePage(game).ShowLoader({.title = engine::Translate("LOADING_WORD")});
}
SCREEN(FragmentError, "fragments/panel", .players = {TestPlayer::Late}) {
  OpenSomePage(game).ShowError([] {});
}

SCREEN(ArenaLeagues, "arena/leagues_panel", .players = {TestPlayer::Late}) {
  CoreScreens()->OpenPVPArenaLeaguesPanel();
}
SCREEN(Toast, "arena/leagues_panel", .players = {TestPlayer::Late}) {
  CoreScreens()->OpenPVPArenaLeaguesPanel();
  // The screen to be on top is still the leagues panel, so the toast must not count as a barrier
  // over it.
  The<Features::Notifications::NotificationsFeature>().ShowNotification(
      {NotificationType::Warning, engine::Translate("CLANS_ERROR_COMMON_DESCRIPTION"), 60});
}
