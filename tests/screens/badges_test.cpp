/*
 * Shows the tabs of the player badges and the alert for a badge just earned. The tabs are reached
 * by opening the fragment and tapping, the alert by raising the stored progress.
 */
#include "clans/core/badges/player_badges.h"
#include "clans/core/clan_core.h"
#include "framework/ui/panels/core_screens.h"
#include "tests/screens/sample.h"

using namespace Tovaru;
using namespace GameCore::Features::Screens;
using app::TestPlayer;

namespace {
void OpenBadgesTab(app::PlayedGame& game, const char* tab) {
  CoreScreens()->OpenFragment(ClanFragmentKind::PlayerBadges);
  game.driver->Tap(tab);
}
}  // namespace

SCREEN(BadgesToWear, "clans/badges/screen", .players = {TestPlayer::Fresh, TestPlayer::Late}) {
  OpenBadgesTab(game, "BadgesTab");
}
SCREEN(BadgesToEarn, "clans/badges/screen", .players = {TestPlayer::Late}) { OpenBadgesTab(game, "GetTab"); }
SCREEN(BadgesToBuy, "clans/badges/screen", .players = {TestPlayer::Late}) { OpenBadgesTab(game, "BuyTab"); }

SCREEN(EarnedBadge, "alerts/clans/new_player_badge", .players = {TestPlayer::Late}) {
  // Nothing opens the alert here; it follows from the raised progress, and the wait gives it time
  // to appear.
  Clans::Core()->State().Modules().Find<Clans::Badges::PlayerBadgesStorage>()->IncrementEventTopProgress();
  game.driver->Wait(3);
}
