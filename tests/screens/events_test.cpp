/*
 * Shows the events calendar with mock, empty or failing answers, and the settings with the other
 * games switched on. Changes to features run in beforeStart, ahead of the game's start, whereas
 * the server's answers are replaced in the sample itself, before OpenEvents makes the calendar ask
 * for them.
 */
#include "app/testing/other_games.h"
#include "engine/net/answers.h"
#include "framework/meta_ui/events/event_item.h"
#include "framework/ui/panels/core_screens.h"
#include "tests/screens/sample.h"

using namespace Tovaru::GameCore::Features::Screens;
using app::TestPlayer;

namespace {

void UseMock() {
  app::ChangeFeature("events", [](engine::Json& record) { record.Set("useNetworkMock", true); });
}

void UseWideMock() {
  UseMock();
  app::UseLandscapeCalendar();
}

// Without a page the calendar stays as it opens. With one, the window is made wide first, because
// the page's tab is then looked for in the landscape layout.
void OpenEvents(app::PlayedGame& game, const std::string& page = "") {
  game.WaitForHome();
  CoreScreens()->OpenFragment(CoreFragmentKind::Events);
  game.driver->Wait(1);
  if (page.empty()) return;
  game.driver->Resize(1600, 900);
  game.driver->Tap("Pages/" + page);
}

}  // namespace

SCREEN(Calendar, "events/calendar", .players = {TestPlayer::Late}) { OpenEvents(game); }
SCREEN(CalendarFull, "events/calendar", .players = {TestPlayer::Late}, .beforeStart = UseMock) {
  OpenEvents(game);
  game.driver->ScrollTo("PrizesWait");
}
SCREEN(CalendarYear, "events/calendar", .players = {TestPlayer::Late}) {  // one has ended in each month
  using engine::Json;
  Json ended = Json::List();
  for (int64_t month = 1; month <= 12; ++month) {
    // A month is a twelfth of 365.25 days, or 2,629,800 seconds, so the twelfth event ended a full
    // year ago. Each event lasts one day, 86,400 seconds.
    const int64_t end = Tovaru::GameCore::Features::Events::CalendarTime() - month * 2'629'800;
    ended.Add(Json::Object(
        {{"event_type", 0}, {"event_id", month}, {"start_date", end - 86'400}, {"end_date", end}}));
  }
  // The history sits inside "response", and the other lists are left out.
  engine::The<engine::Answers>().Replace(
      "events/get",
      engine::Answers::Text(Json::Object({{"response", Json::Object({{"history", ended}})}}).Write()));
  OpenEvents(game);
}
SCREEN(CalendarError, "events/calendar", .players = {TestPlayer::Late}) {
  // Also has to come before the calendar opens, or the usual answer would be used.
  engine::The<engine::Answers>().Replace("events/get", engine::Answers::NoConnection());
  OpenEvents(game);
}
SCREEN(CalendarSoon, "events/calendar_landscape", .players = {TestPlayer::Late}, .beforeStart = UseWideMock,
       .isLandscape = true) {
  OpenEvents(game, "Soon");
}
SCREEN(CalendarBefore, "events/calendar_landscape", .players = {TestPlayer::Late}, .beforeStart = UseWideMock,
       .isLandscape = true) {
  OpenEvents(game, "Before");
}
SCREEN(
    SettingsWithGames, "settings/settings", .players = {TestPlayer::Late},
    .beforeStart = [] { app::SwitchOn("tq_games"); }) {
  CoreScreens()->OpenSettings();
  game.driver->Wait(1);
  game.driver->ScrollTo("VersionText");
}
