/*
 * Plays the real game through a screen driver and checks what the events calendar shows, grants
 * and asks the server for. The fixture starts a late player's game, waits for the home page and
 * registers one fake handler that records opened events and granted prizes. Tests put canned
 * replies in place of the server's, open the calendar, then tap and wait as a player would. A
 * reply must be in place before the screen opens or reloads, as the calendar shows what it was
 * last told.
 */
#include <gmock/gmock.h>

#include "app/testing/other_games.h"
#include "app/testing/played_game.h"
#include "clans/testing/clan_driver.h"
#include "engine/net/answers.h"
#include "framework/core/tqgc.h"
#include "framework/meta_ui/events/event_item.h"
#include "framework/ui/panels/core_screens.h"
#include "game/meta/story/storyline_state.h"
#include "services/clans/commands.h"

namespace Tovaru::GameCore::Features::Events {
namespace {

using engine::Answers;
using engine::Json;
using testing::Contains;

// Of a type that the game leaves alone.
struct DailyEvents final : IEventRouteHandler, IEventRewardHandler {
  int32_t EventTypeId() const override { return EventsFeature::Constants::DailyEvent; }
  bool IsRouteAvailable() const override { return true; }
  void OpenEvent(const EventsItemData& event) override { opened.push_back(event.eventId); }
  void TakeEventReward(const EventsItemData&) override { ++granted; }
  std::vector<int32_t> opened;
  int granted = 0;
};

class CalendarTest : public testing::Test {
 protected:
  // The handlers are registered only after the home page is up. Through beforeStart a derived
  // fixture can change settings before the game starts.
  explicit CalendarTest(std::function<void()> beforeStart = {})
      : game({.player = app::TestPlayer::Late, .beforeStart = std::move(beforeStart)}) {
    game.WaitForHome();
    Calendar().RegisterRouteHandler(&daily);
    Calendar().RegisterRewardHandler(&daily);
  }
  static EventsFeature& Calendar() { return The<EventsFeature>(); }
  // Both dates are seconds counted from the moment of this call, negative for the past:
  // Event(-9000, -5400) began two and a half hours ago and ended one and a half hours ago.
  static Json Event(int64_t start, int64_t end, bool owesReward = false) {
    return Json::Object({{"event_type", 1},
                         {"event_id", 8},
                         {"got_reward", !owesReward},
                         {"start_date", CalendarTime() + start},
                         {"end_date", CalendarTime() + end}});
  }
  static void Answer(const char* command, const Json& response) {
    The<Answers>().Replace(command, Answers::Text(Json::Object({{"response", response}}).Write()));
  }
  // Replaces the whole reply, so a second call with another list also drops the first one.
  static void List(const char* list, const Json& events) {
    Answer("events/get", Json::Object({{list, events}}));
  }
  void Open() {
    Screens::CoreScreens()->OpenFragment(Screens::CoreFragmentKind::Events);
    game.driver->Wait(1);
  }

  // Declared before the game and so destroyed after it: the calendar holds pointers to this
  // handler for as long as the game lives.
  DailyEvents daily;
  app::PlayedGame game;
  engine::Driver& driver = *game.driver;
};

TEST_F(CalendarTest, AMemberOpensItFromHomeAndAPrizeThatWasPaidIsOnlyReported) {
  Clans::ClanDriver clans(driver);
  clans.ChangeSeed([](services::ClanSeed& seed) { seed.versus.minStars = 0; });
  The<Game::ActivitiesState>().Storyline().SetPassedLocation(2, true);
  driver.Wait(0.1f);
  EXPECT_TRUE(driver.Sees("Events/Shut"));
  clans.Join();
  driver.Tap("Events");
  driver.WaitForText("CLAN WAR");
  driver.WaitFor("Enter");
  EXPECT_EQ(Calendar().GetFutureEventCounter(), 0);
  driver.Key("Escape");

  // An hour more than a day, so that the war he entered has ended and stands in the history.
  game.BeAway(25 * app::kHour);
  driver.Wait(1);
  Open();
  // Marks the prize as taken behind the open screen, which still shows the button. The tap then
  // just closes the calendar.
  Calendar().SetRewardTaken(Calendar().Data()->historyEvents.at(0).Key());
  driver.Tap("Take");
  driver.WaitForNo("Calendar");
  driver.Wait(1);
  Open();
  EXPECT_FALSE(driver.Find("Take"));
}

TEST_F(CalendarTest, APrizeIsGrantedOnceAlsoWhenTheScreenHasClosed) {
  List("history", Json::List({Event(-9000, -5400, true)}));
  // The server says that the prize has been paid already, so the tap must end in an error and
  // grant nothing.
  Answer("events/check-reward", Json::Object({{"got_reward", true}}));
  Open();
  driver.Tap("Take");
  driver.WaitForText("Something went wrong");
  EXPECT_EQ(daily.granted, 0);
  driver.WaitForNoText("Something went wrong");

  The<Answers>().Restore("events/check-reward");
  Answer("events/check-reward", Json::Object());
  The<services::Server>().Add("/clans/events/event-reward", [](auto&) {
    return Json::Object({{"successful", true}});
  });
  // The reply is held back while the screen closes. The grant must wait for it, and must still
  // come when no screen is left.
  The<Answers>().Hold("events/event-reward");
  driver.Tap("Take");
  driver.Key("Escape");
  driver.WaitForNo("Calendar");
  EXPECT_EQ(daily.granted, 0);
  The<Answers>().Restore("events/event-reward");
  driver.Wait(0.5f);
  EXPECT_EQ(daily.granted, 1);

  // The canned history still says that the prize is owed, so only the game's own record keeps the
  // second tap from granting it again.
  Open();
  driver.Tap("Take");
  driver.WaitForNo("Calendar");
  EXPECT_EQ(daily.granted, 1);
  // The key is copied before the restart, to ask the restarted game whether the record was saved.
  const EventKey event = Calendar().Data()->historyEvents[0].Key();
  game.Restart();
  game.WaitForHome();
  EXPECT_TRUE(Calendar().IsContainsInRewardsTaken(event));
}

TEST_F(CalendarTest, AServerThatIsGoneOrLiesShowsTheErrorUntilARetrySucceeds) {
  // No connection at all, and valid JSON whose response is a number instead of an object: both
  // must lead to the same error.
  for (const auto& reply : {Answers::NoConnection(), Answers::Text(R"({"response": 5})")}) {
    The<Answers>().Replace("events/get", reply);
    Open();
    driver.WaitForText("Check your connection");
    The<Answers>().Restore("events/get");
    driver.Tap("Error/Answers/Retry");
    driver.WaitForNoText("Check your connection");
    driver.WaitForText("CLAN WAR");
    driver.Key("Escape");
    driver.Wait(1);
  }
}

TEST_F(CalendarTest, EndedEventsSayHowLongAgo) {
  // Hours are rounded: 5400 s are 1.5 h and read "2 h", 9000 s are 2.5 h and read "3 h". Under a
  // minute no number is given.
  List("history",
       Json::List({Event(-9999, -5400), Event(-9999, -9000), Event(-9999, -600), Event(-9999, -20)}));
  Open();
  for (const char* text : {"2 h", "3 h", "10 min", "<1 min", "4 events"})
    EXPECT_THAT(driver.Texts(), Contains(text));
}

TEST_F(CalendarTest, AWarThatHasJustEndedIsListedAndTheNextOneSaysWhenItBegins) {
  Clans::ClanDriver(driver).Join();
  // Leaves 15 seconds of the war's day, so it can still be entered at first and ends while the
  // screen is open.
  game.BeAway(app::kDay - 15);
  Open();
  driver.WaitFor("Enter");
  driver.WaitForNo("Enter", 30);
  driver.WaitForText("<1 min");
  driver.WaitForText("SOON 09:1");
}

TEST_F(CalendarTest, AnEventForWhichThePlayerWaitsThereCanBeEnteredAsItBegins) {
  Clans::ClanDriver(driver).Join();
  List("future_events", Json::List({Event(6, 600)}));
  Open();
  // Open has waited one second, so 5 seconds from now is the same start as the 6 seconds given
  // before.
  List("current_event", Json::List({Event(5, 600)}));
  Calendar().GetMainInfo().Forget();  // the home page behind it may hear of it first
  driver.WaitFor("Enter", 10);
}

TEST_F(CalendarTest, ARunningEventIsEnteredAndItsEndReloadsOnce) {
  Clans::ClanDriver(driver).Join();
  // The dates are fixed once, so the reload at the end of the second event brings that ended event
  // again. This must not set off another reload.
  const Json calendar = Json::Object({{"current_event", Json::List({Event(-60, 600), Event(-60, 6)})}});
  const auto asked = std::make_shared<std::atomic<int>>();
  The<services::Server>().Add("/clans/events/get", [=](auto&) { return ++*asked, calendar; });
  Open();
  EXPECT_EQ(driver.FindAll("Enter").size(), 2u);
  *asked = 0;
  driver.Wait(10);
  EXPECT_EQ(*asked, 1);
  driver.Tap("Enter");
  driver.WaitForNo("Calendar");
  EXPECT_THAT(daily.opened, testing::ElementsAre(8));

  driver.Wait(1);
  Open();
  *asked = 0;
  auto& device = The<engine::WallClock>();
  // An hour back, in milliseconds.
  device.Set(device.UnixMilliseconds() - 3'600'000);  // set right, and the servers' dates follow
  driver.Wait(1);
  EXPECT_GT(*asked, 0);  // the home page behind it asks, too
}

struct WideCalendarTest : CalendarTest {
  WideCalendarTest() : CalendarTest(app::UseLandscapeCalendar) { driver.Resize(1280, 720); }
};

TEST_F(WideCalendarTest, ItOpensOnThePageThatHasSomethingAndMarksOnlyThat) {
  // Another id than that of the ended event, so that the two are told apart.
  const Json coming = Json::List({Event(2400, 9000).Set("event_id", 9)});
  Answer("events/get",
         Json::Object({{"future_events", coming}, {"history", Json::List({Event(-9999, -7300, true)})}}));
  Open();
  EXPECT_TRUE(driver.SeesText("2 HOURS AGO"));
  EXPECT_EQ(driver.Text("Soon/Badge"), "1");
  driver.Tap("Pages/Soon");
  EXPECT_TRUE(driver.SeesText("SOON"));
  EXPECT_FALSE(driver.Find("Take"));
  EXPECT_FALSE(driver.Find("Soon/Badge"));
  // The event begins in 2400 s, which is 40 minutes. Some seconds have passed since, so 39 are
  // left and the tens show 3.
  EXPECT_EQ(driver.Text("Minutes/Tens"), "3");
  driver.Tap("Pages/Now");
  EXPECT_TRUE(driver.SeesText("No events right now"));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Events
