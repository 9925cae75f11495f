/*
 * Tries the platform services as the game uses them, through The<>, in a fresh context and an
 * empty data folder for each test. StartGame throws the context away and makes a new one over the
 * same folder, so what is found afterwards must have come from disk. Tasks that finish at once are
 * read with Result, while ads need the loop to be stepped.
 */
#include <gmock/gmock.h>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/platform/ads.h"
#include "engine/platform/analytics.h"
#include "engine/platform/app_updates.h"
#include "engine/platform/clipboard.h"
#include "engine/platform/consent.h"
#include "engine/platform/crash_reports.h"
#include "engine/platform/device.h"
#include "engine/platform/games_service.h"
#include "engine/platform/links.h"
#include "engine/platform/processes.h"
#include "engine/platform/remote_config.h"
#include "engine/platform/screen.h"
#include "engine/platform/store.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A device whose game can be ended and started again over the same data folder.
struct PlatformTest : testing::Test {
  // Declared before the context, so it is destroyed after it and the services have their folder
  // until they are gone.
  TemporaryFolder folder;
  std::unique_ptr<Context> context;

  PlatformTest() { StartGame(); }
  void StartGame() {
    // The old services go before new ones are made. The assignment alone would build the new
    // context while the old one still lives.
    context.reset();
    context = std::make_unique<Context>();
    // This must come before a test asks for any service that opens its file when it is made.
    The<DataFolder>().Set(folder.Path());
  }
  void Step(float seconds = 0.1f) { The<Loop>().Step(seconds); }
};

TEST_F(PlatformTest, OpensOnlyWebPagesAndMails) {
  // Each refused address logs a warning, which would clutter the test's output.
  The<Log>().SilenceConsole();
  auto& links = The<Links>();
  // These fail in two ways: some have a scheme that is not on the list, the others have no colon
  // and so no scheme at all.
  for (const char* refused :
       {"", "file:///etc/passwd", "javascript:alert(1)", "steam://run/1", "--help", "http"}) {
    EXPECT_FALSE(links.Open(refused)) << refused;
  }
  // The scheme may be in capitals. Blank, quotes and '$' get encoded, while the brackets and '&'
  // stay; the Cyrillic letter is two bytes in UTF-8 and becomes %D0%B6.
  EXPECT_TRUE(links.Open("HTTPS://example.org/a b?q=\"$(reboot)'&x=ж#1"));
  EXPECT_TRUE(links.WriteMail("help@example.org", "It's broken", "a+b\nc"));
  // The '?' in the recipient has to arrive as %3F, or what follows would be read as a header.
  EXPECT_TRUE(links.WriteMail("help@example.org?attach=/x", "Hi"));
  // The list holds just the three accepted links, so the refused ones did not get as far as
  // starting a program.
  EXPECT_THAT(
      The<Processes>().Started(),
      ElementsAre(ElementsAre("xdg-open", "HTTPS://example.org/a%20b?q=%22%24(reboot)%27&x=%D0%B6#1"),
                  ElementsAre("xdg-open", "mailto:help@example.org?subject=It%27s%20broken&body=a%2Bb%0Ac"),
                  ElementsAre("xdg-open", "mailto:help@example.org%3Fattach=/x?subject=Hi")));
}

TEST_F(PlatformTest, ProgramsGetTheirArgumentsAsTheyAre) {
  auto& programs = The<Processes>();
  programs.Allow(true);
  // A shell would stumble over the quote, the '$', the blanks and the semicolon. The file gets
  // exactly this name only when the argument is passed on untouched.
  const std::string file = folder.Path("it's $HOME; here");
  EXPECT_TRUE(programs.Start({"touch", file}));
  // The program runs beside the test, so its file may appear later; the wait ends after 1000 times
  // 5 ms, about five seconds.
  for (int i = 0; i < 1000 && !ReadFile(file); ++i) usleep(5000);
  EXPECT_TRUE(ReadFile(file).has_value());
  EXPECT_FALSE(programs.Start({"no-such-program"}));
}

TEST_F(PlatformTest, ReadsLocales) {
  const std::tuple<const char*, const char*, const char*> cases[] = {{"en_GB.UTF-8", "en", "GB"},
                                                                     {"de_AT@euro", "de", "AT"},
                                                                     {"ru", "ru", ""},
                                                                     {"C.UTF-8", "", ""},
                                                                     {"", "", ""}};
  // "ru" has no underscore, so it is a language without a country. "C.UTF-8" is cut to "C" and
  // then cleared, which leaves both empty.
  for (auto [text, language, country] : cases) {
    const Locale locale(text);
    EXPECT_EQ(locale.Language(), language) << text;
    EXPECT_EQ(locale.Country(), country) << text;
  }
}

TEST_F(PlatformTest, TheDeviceIsTheSameInEveryRun) {
  const std::string id = The<Device>().id;
  // A UUID as text has 32 hexadecimal digits and 4 hyphens. An id that could not be read would
  // have the length 0.
  EXPECT_EQ(id.size(), 36u);
  StartGame();
  EXPECT_EQ(The<Device>().id, id);
}

TEST_F(PlatformTest, TheSafeAreaLeavesOutNotches) {
  auto& screen = The<Screen>();
  int changes = 0;
  auto listening = screen.OnChange().Subscribe([&] { ++changes; });
  screen.Resize(1000, 2000);
  // The same size again is no change, so the count below is 2: the first Resize and the hidden
  // edges.
  screen.Resize(1000, 2000);
  screen.SetHiddenEdges(0, 30, 0, 70);
  // 30 off the top and 70 off the bottom leave 1900 of 2000, beginning at 30.
  EXPECT_EQ(screen.SafeArea(), (Rect{0, 30, 1000, 1900}));
  EXPECT_EQ(changes, 2);
}

TEST_F(PlatformTest, CloudSlotsSurviveAndTheLongestPlayedWins) {
  auto& games = The<GamesService>();
  EXPECT_EQ(games.Open("save").Result().status, GamesStatus::NotSignedIn);
  // Any text that is not empty makes SignIn fail and comes back as its state; "" lets it succeed
  // again.
  games.RefuseSignIn(GamesService::kCancelled);
  EXPECT_FALSE(games.SignIn().Result().success);
  games.RefuseSignIn("");
  EXPECT_TRUE(games.SignIn().Result().success);

  EXPECT_THAT(games.Read({"save"}).Result().value, IsEmpty());
  // The length is given because the text begins with a zero byte, where a plain C string would
  // end. The seven bytes check that Base64 brings back any data.
  const std::string bytes("\0\xff save", 7);
  EXPECT_EQ(games.Commit({"save", "time:300", 300}, bytes).Result(), GamesStatus::Success);
  // Now the slot has two versions, ours with 300 seconds and another device's with 200.
  games.CommitElsewhere({"save", "time:200", 200}, "shorter");
  StartGame();

  auto& again = The<GamesService>();
  // Being signed in is not stored, so the new run has to do it again before it can open anything.
  again.SignIn().Forget();
  // Open keeps the version of 300 seconds and drops the one of 200.
  EXPECT_EQ(again.Open("save").Result().value.description, "time:300");
  EXPECT_EQ(again.Read({"save"}).Result().value, bytes);
  again.CommitElsewhere({"save", "time:900", 900}, "longer");
  // This time the other device has played longer, 900 against 300, so its version replaces ours.
  EXPECT_EQ(again.Open("save").Result().value.playedSeconds, 900);
  EXPECT_EQ(again.Read({"save"}).Result().value, "longer");

  again.Fail(GamesStatus::TimedOut);
  // The failure stops Commit before it writes. Otherwise this empty save would take the slot's
  // place.
  EXPECT_EQ(again.Commit({"save"}, "").Result(), GamesStatus::TimedOut);
  again.Fail(GamesStatus::Success);
  EXPECT_EQ(again.List().Result().value.size(), 1u);
  again.Delete({"save"}).Forget();
  EXPECT_THAT(again.List().Result().value, IsEmpty());
}

TEST_F(PlatformTest, PaidPurchasesWaitUntilTheyAreHandedOut) {
  // The price below is written the German way, so the locale is set before the store prepares its
  // products.
  The<Locale>() = Locale("de_DE");
  const std::vector<StoreProduct> products{{"gems", true, 4.99}, {"no_ads", false, 2}};
  auto& store = The<Store>();
  EXPECT_TRUE(store.Prepare(products).Result());
  EXPECT_EQ(store.Find("gems")->price, "4,99 €");

  // This holds for one purchase: the first Buy is cancelled, and the second is paid again.
  store.EndNextWith(Purchase::Outcome::Cancelled);
  EXPECT_EQ(store.Buy("gems").Result().outcome, Purchase::Outcome::Cancelled);
  EXPECT_EQ(store.Buy("gems").Result().outcome, Purchase::Outcome::Paid);
  // "no_ads" is finished at once, while the paid "gems" are left open on purpose to be found after
  // the restart.
  store.Finish(store.Buy("no_ads").Result());
  StartGame();

  auto& again = The<Store>();
  again.Prepare(products).Forget();
  // ASSERT ends the test here when nothing is open, because the next lines take the first element.
  ASSERT_EQ(again.Open().size(), 1u);
  EXPECT_EQ(again.Open()[0].product, "gems");
  again.Finish(again.Open()[0]);
  EXPECT_THAT(again.Open(), IsEmpty());
  // A product that is bought for good fails the second time, even though its first purchase was
  // finished before the restart.
  EXPECT_EQ(again.Buy("no_ads").Result().outcome, Purchase::Outcome::Failed) << "bought for good already";
  EXPECT_EQ(again.Buy("unheard_of").Result().outcome, Purchase::Outcome::Failed);
}

TEST_F(PlatformTest, AdsRewardWhoWatchesToTheEnd) {
  auto& ads = The<Ads>();
  std::vector<AdEvent::What> seen;
  auto listening = ads.OnEvent().Subscribe([&](const AdEvent& event) { seen.push_back(event.what); });
  // Runs one ad from loading to closing and returns the events it caused, in their order.
  auto watch = [&](Ads::Behaviour behaviour) {
    seen.clear();
    ads.Behave(behaviour);
    ads.Load(AdKind::Rewarded, "unit");
    Step();
    // After a failed load nothing is ready and Show is not called, so the last case sees
    // LoadFailed alone.
    if (ads.IsReady(AdKind::Rewarded, "unit")) ads.Show(AdKind::Rewarded, "unit");
    // Ten steps of 0.1 seconds make one second, enough for an ad that stays on screen for half a
    // second.
    for (int i = 0; i < 10; ++i) Step();
    return seen;
  };
  using What = AdEvent::What;
  EXPECT_THAT(watch({}), ElementsAre(What::Loaded, What::Displayed, What::Rewarded, What::Hidden));
  // An ad closed early is still displayed and hidden, but brings no reward.
  EXPECT_THAT(watch({.isClosedEarly = true}), ElementsAre(What::Loaded, What::Displayed, What::Hidden));
  EXPECT_THAT(watch({.displayError = 5}), ElementsAre(What::Loaded, What::DisplayFailed));
  EXPECT_THAT(watch({.loadError = 204}), ElementsAre(What::LoadFailed));
}

TEST_F(PlatformTest, RemoteValuesCountFromTheirActivationOn) {
  // A clock set by hand keeps the age of the last fetch from depending on the real time.
  The<WallClock>().Set(1'000'000'000);
  auto& config = The<RemoteConfig>();
  config.SetDefaults({{"speed", "1"}});
  config.Publish("speed", "2");
  config.Publish("exp_7", "a");
  config.Fetch(3600).Forget();
  // The fetched "2" is there but does not count before Activate, so the default still answers.
  EXPECT_EQ(config.Get("speed").source, RemoteConfig::Source::Default);
  EXPECT_TRUE(config.Activate().Result());
  EXPECT_EQ(config.Get("speed").text, "2");
  EXPECT_THAT(config.Keys("exp_"), ElementsAre("exp_7"));

  config.Publish("speed", "3");
  config.Fetch(3600).Forget();  // the last answer is young enough
  // The second Fetch asked for nothing new, so there is nothing to activate and "3" stays unseen.
  EXPECT_FALSE(config.Activate().Result());
  config.FailFetches(RemoteConfig::Reason::Throttled);
  // With an age of 0 the earlier answer is too old, so this one really tries and meets the
  // failure.
  config.Fetch(0).Forget();
  EXPECT_EQ(config.LastFetch().status, RemoteConfig::Status::Failure);
  StartGame();
  // The activated "2" outlives the restart, and neither the failed fetch nor the default replaces
  // it.
  EXPECT_EQ(The<RemoteConfig>().Get("speed").text, "2");
}

TEST_F(PlatformTest, ReportsAreKept) {
  auto& crashes = The<CrashReports>();
  crashes.SetUser("7");
  // Of 70 breadcrumbs the last 64 stay: "0" to "5" are dropped, and "6" is the oldest in the
  // report.
  for (int i = 0; i < 70; ++i) crashes.LeaveBreadcrumb(std::to_string(i));
  crashes.Send("It broke");
  The<Analytics>().SendProfile(
      {{ProfileChange::Kind::Add, "wins", 2}, {ProfileChange::Kind::Set, "name", "Ada"}});
  StartGame();
  const auto& report = The<CrashReports>().Sent().at(0);
  EXPECT_EQ(report.user, "7");
  EXPECT_EQ(report.breadcrumbs.front(), "6");
  // 1 is added to the 2 from before the restart. The 3 below shows that the profile was read back
  // from its file, with the name untouched.
  The<Analytics>().SendProfile({{ProfileChange::Kind::Add, "wins", 1}});
  EXPECT_EQ(The<Analytics>().Profile(), Json::Object({{"wins", 3}, {"name", "Ada"}}));
}

TEST_F(PlatformTest, ConsentGoesByTheCountry) {
  for (auto [locale, region] : {std::pair{"de_DE", ConsentRegion::Gdpr},
                                {"en_US", ConsentRegion::Other},
                                {"", ConsentRegion::Unknown}}) {
    // Region asks for the locale at each call, so the same Consent follows the new country at
    // once.
    The<Locale>() = Locale(locale);
    EXPECT_EQ(The<Consent>().Region(), region) << locale;
  }
}

}  // namespace
}  // namespace engine
