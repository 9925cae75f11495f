// One player, and the servers of several places: what belongs to one of them waits for him there.
#include <gmock/gmock.h>

#include <filesystem>

#include "app/testing/played_game.h"
#include "clans/testing/clan_driver.h"
#include "engine/net/answers.h"
#include "engine/platform/device.h"
#include "framework/backend/game_server/server_connection.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/tqgc.h"
#include "game/bonuses/labs/lab_conditions.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"
#include "services/core/server.h"

namespace Tovaru::Game {
namespace {

using app::kDay;
using app::kHour;
using app::kMinute;
using app::PlayedGame;
using app::TestPlayer;
using engine::Answers;
using engine::Json;

double Owned(CurrencyType currency) { return The<MetaCurrencyManager>().GetCurrency(currency); }

// A game that is not left is killed.
class Elsewhere : public testing::Test {
 protected:
  static constexpr const char *kHome = "home", *kAway = "away";

  // Only one place can have the folder "servers". The game is ended first, then the servers used
  // last are put away under the name of their place and those of the new place are brought in. A
  // place that was never visited has none yet and begins with an empty past. Starting at the same
  // place again moves its folder away and back. The player's own data stays where it is
  // throughout.
  void Start(const std::string& place, double secondsAway = 0, const Block<>& beforeStart = {}) {
    clans.reset();
    game.reset();
    if (!last.empty()) std::filesystem::rename(device.Path("servers"), device.Path(last));
    if (std::filesystem::exists(device.Path(place)))
      std::filesystem::rename(device.Path(place), device.Path("servers"));
    last = place;
    game.emplace(PlayedGame::Options{.data = device.Path(),
                                     .secondsAway = secondsAway,
                                     .player = TestPlayer::Late,
                                     .beforeStart = beforeStart});
  }
  void Visit(const std::string& place, double secondsAway = 0) {
    Start(place, secondsAway);
    game->WaitForHome();
    clans.emplace(*game->driver);
    clans->Validate();
  }
  void Leave() {
    // The clan driver works on the game's driver, so it has to go before the game does.
    clans.reset();
    game->Leave();
  }
  // The servers do it, and the game never hears of that.
  template <class Work>
  void KillBeforeTheAnswer(const char* command, Work work) {
    // The answer is held back before the work begins, or it could arrive at once. When it is held,
    // the servers have done their part; the next Start then kills the game, which still knows
    // nothing of it.
    The<Answers>().Hold(command);
    work();
    game->driver->WaitUntil([&] { return The<Answers>().Held(command) > 0; }, command);
    game->driver->Step(5);
  }

  // Declared first and so destroyed last: game and clans are gone before their folder is removed.
  const engine::TemporaryFolder device;
  std::string last;
  std::optional<PlayedGame> game;
  std::optional<Clans::ClanDriver> clans;
};

TEST_F(Elsewhere, WhatIsOpenAtHomeIsStillSavedAfterAVisit) {
  Visit(kHome);
  Leave();
  Visit(kAway);
  Leave();
  Visit(kHome);
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Hard, 5000);
  const double crystals = Owned(CurrencyType::Hard);
  Clans::ClanEdit form(Clans::Core()->PlayerId());
  form.Title = "Home Guard";
  form.Icon = {0};
  form.Country = "us";
  KillBeforeTheAnswer("clan/create", [&] { Clans::Core()->CreateClanRequest(form).Forget(); });
  Visit(kAway);
  EXPECT_FALSE(Clans::Core()->State().IsUserInClan());
  // The request left open at home must neither take effect nor cost anything at the other servers.
  EXPECT_EQ(Owned(CurrencyType::Hard), crystals) << "nobody here has sold him anything";
  Leave();
  Visit(kHome);
  clans->Settle();
  EXPECT_TRUE(IsAdministrator(Clans::Core()->State().Role()));
  // The price of the clan is taken exactly once, although the game was killed before it heard of
  // the purchase.
  EXPECT_EQ(Owned(CurrencyType::Hard), crystals - 500);
}

TEST_F(Elsewhere, ALostRewardOrCodeIsGivenByTheServerThatOwesIt) {
  Visit(kHome);
  auto& referrals = *The<Referrals::ReferralsFeature>().Referrals();
  const auto friends = clans->Await(referrals.LoadRewardInformation(Clans::Core()->PlayerId())).Result;
  const double crystals = Owned(CurrencyType::Hard), gold = Owned(CurrencyType::Soft);
  KillBeforeTheAnswer("take-reward-for-list", [&] {
    Clans::Core()->TakeInviteReward(friends->rewardedItems.at(0).InstallationId).Forget();
  });
  KillBeforeTheAnswer("code/use", [] { The<PELX::PELXFeature>().RequestCode("TREASURY").Forget(); });
  Visit(kAway);
  EXPECT_EQ(Owned(CurrencyType::Hard), crystals);
  EXPECT_EQ(Owned(CurrencyType::Soft), gold);
  Leave();
  // Start and not Visit, because the message about the reward has to be answered before home can
  // be reached.
  Start(kHome);
  game->driver->WaitForText("Great!");
  game->driver->TapText("Great!");
  game->WaitForHome();
  game->driver->Wait(3);
  EXPECT_GT(Owned(CurrencyType::Hard), crystals);
  EXPECT_EQ(Owned(CurrencyType::Soft), gold + 2500);
}

TEST_F(Elsewhere, WhoComesBeforeTheServersHasHisClanAsSoonAsHeAsksAgain) {
  Visit(kHome);
  clans->Join();
  Leave();
  // The connection is cut before the game starts, so even its first request fails.
  Start(kHome, 0, [] { The<Answers>().Replace("", Answers::NoConnection()); });
  game->WaitForHome();
  game->driver->Tap("ClansTab");
  game->driver->WaitFor("Retry");
  The<Answers>().Restore("");
  game->driver->Tap("Retry");
  game->driver->WaitUntil([] { return Clans::Core()->State().IsUserInClan(); }, "his clan");
}

TEST_F(Elsewhere, WhoComesBeforeTheServersSeesTheRankingAsSoonAsTheyAreThere) {
  Visit(kHome);
  Leave();
  Start(kAway, 0, [] { The<Answers>().Replace("", Answers::NoConnection()); });
  game->WaitForHome();
  The<Answers>().Restore("");
  const auto players = Clans::Core()->GetUsersTop(1, "all_time", "");
  game->driver->WaitUntil([&] { return players.IsDone(); }, "the players");
  EXPECT_TRUE(players.Result().Success());
}

TEST_F(Elsewhere, TheCodeOfALinkWaitsForWhoeverComesFirst) {
  // The patient player stays until the servers answer, the other one leaves and starts again. Each
  // has a place of his own, with servers that have not given out this code yet.
  for (const bool isPatient : {true, false}) {
    Visit(isPatient ? kHome : kAway);
    Leave();
    Start(last, 0, [] {
      The<engine::Device>().launchLink = "castlewaves://bonus?code=TREASURY";
      The<Answers>().Replace("", Answers::NoConnection());
    });
    game->WaitForHome();
    game->driver->Wait(6);
    // Measured while the servers are still out of reach, so the gold of the code cannot be in it.
    const double gold = Owned(CurrencyType::Soft);
    if (isPatient) {
      The<Answers>().Restore("");
      game->driver->Wait(30);
    } else {
      Leave();
      // This start sets no link, so the code can only come from what the game has kept.
      Start(last);
    }
    game->driver->WaitForText("Great!");
    EXPECT_EQ(Owned(CurrencyType::Soft), gold + 2500);
  }
}

TEST_F(Elsewhere, ACodeWithoutAnAnswerIsAskedForAgainWhenThePlayerReturnsToTheGame) {
  Visit(kHome);
  The<Answers>().Replace("code/use", Answers::NoConnection());
  const double gold = Owned(CurrencyType::Soft);
  EXPECT_FALSE(clans->Await(The<PELX::PELXFeature>().RequestCode("TREASURY")).Success());
  The<Answers>().Restore("code/use");
  // The failed request is not repeated by the test; coming back after a minute has to be enough.
  game->BeAway(kMinute);
  game->driver->WaitForText("Great!");
  EXPECT_EQ(Owned(CurrencyType::Soft), gold + 2500);
}

TEST_F(Elsewhere, WhatIsWonElsewhereIsNoGainOfTheDayOfHisReturn) {
  // Both updates are awaited, so the servers know the new score before gainsToday reads it.
  const auto win = [&](int32_t location) {
    The<ActivitiesState>().Storyline().SetPassedLocation(location, false);
    clans->Await(The<PlayerManager>().UpdatePlayer());
    clans->Await(Clans::Core()->UpdateScore());
  };
  const auto gainsToday = [] {  // his own, and his clan's
    Json gains;
    // Asks the database of the servers directly. The two scores come as one piece of text, so a
    // change in either makes it differ.
    The<services::Server>().Transact([&](services::Database& db) {
      gains = db.Value(R"(SELECT json_array(gains.score, clan_tops.score)
                          FROM gains JOIN clan_members USING (player_id) JOIN clan_tops USING (clan_id, period)
                          WHERE player_id = ? AND period = 'daily')",
                       Clans::Core()->PlayerId());
    });
    return gains.Write();
  };
  Visit(kHome);
  clans->Found();
  win(3);
  const std::string before = gainsToday();
  Leave();
  Visit(kAway);
  win(5);
  Leave();
  Visit(kHome);
  // He returns with location 5 passed, but the two since the 3 of this morning were won elsewhere
  // and must not count here.
  EXPECT_EQ(gainsToday(), before);
  // Shows that the day's gains still grow, so the check above has not passed merely because
  // nothing is counted any more.
  win(6);
  EXPECT_NE(gainsToday(), before);
}

// ---- What waits ----

struct Waits {
  double research, reward, bonus;  // seconds left
};
// Looked up on each call, as every start makes a new game with entities of its own.
Entity Bolts() { return The<LabsUpgradeManager>().Labs().Find("bolts")->entity; }
Waits Look() {
  // Without a research under way its time left is taken as 0.
  const auto* research = Bolts().Has<Components::LabPayAcceleration>()
                             ? Bolts().Get<Components::LabPayAcceleration>().research
                             : nullptr;
  return {research ? double(research->TimeLeft()) : 0, The<ShopState>().Status().RewardTimer(),
          The<GoldBonusState>().time};
}
// Starts three things that run down with time and returns what is left of each, to be compared
// after the absences.
Waits BeginToWait(PlayedGame& game) {
  for (const CurrencyType price : {CurrencyType::Hard, CurrencyType::Soft2})
    The<MetaCurrencyManager>().AddCurrency(price, 1e6);
  auto& labs = The<LabsUpgradeManager>();
  while (true) {  // the later ones take longer
    labs.BeginResearch(Bolts());
    game.driver->Wait(1);
    // The shorter ones are finished at once until one has more than ten hours to go. The tests let
    // about four hours pass at most, so it is still running at the end and its loss can be
    // measured.
    if (Look().research > 10 * kHour) break;
    labs.EndResearch(Bolts());
    game.driver->Wait(1);
  }
  auto& status = The<ShopState>().Status();
  status.OverrideStatus(PlayerStatus::StatusType::Diamond);
  status.OnShowAlert();
  status.OnTakeReward();
  // Two days, for the same reason: a timer that reached zero would no longer show how much time
  // has passed.
  The<GoldBonusState>().time = 2 * kDay;
  return Look();
}
void ExpectThatTimeHasPassed(const Waits& before, double seconds) {
  // Seconds allowed for the running time of the starts themselves: after two hours the loss may
  // lie between 7170 and 7230.
  constexpr double kOfTheStarts = 30;
  const Waits now = Look();
  EXPECT_NEAR(before.research - now.research, seconds, kOfTheStarts);
  EXPECT_NEAR(before.reward - now.reward, seconds, kOfTheStarts);
  EXPECT_NEAR(before.bonus - now.bonus, seconds, kOfTheStarts);
}

TEST_F(Elsewhere, TheTimeAwayCountsAlsoForWhoIsKilledRightAfterHisArrival) {
  Visit(kHome);
  const Waits before = BeginToWait(*game);
  Leave();
  Visit(kAway, 2 * kHour);
  ExpectThatTimeHasPassed(before, 2 * kHour);
  // The game at the other place was not left, so it is killed here. Its two hours must already be
  // saved, for only one more is added.
  Visit(kHome, kHour);
  ExpectThatTimeHasPassed(before, 3 * kHour);
}

TEST_F(Elsewhere, TheTimeOfAStartThatWaitsForThePlayerCounts) {
  const auto hideTime = [] { The<Answers>().Replace("gettime", Answers::NoConnection()); };
  Visit(kHome);
  hideTime();
  // Comes before BeginToWait, so these hours are not part of what is measured.
  game->BeAway(47 * kHour);
  const Waits before = BeginToWait(*game);
  Leave();
  // Both rounds wait at the message for the servers' time. The first is killed there by the next
  // start, the second gets its answer and goes on.
  for (const bool isAnswered : {false, true}) {
    Start(kHome, kHour, hideTime);
    game->AllowError("Offline time exceeded");
    game->driver->WaitForText("or start the game without");
    game->BeAway(kHour);
    game->driver->Wait(6 * kMinute);  // long enough for a save
    if (!isAnswered) continue;
    The<Answers>().Restore("gettime");
    game->driver->TapText("Try again");
  }
  game->WaitForHome();
  // Each round has an hour before the start, an hour away and six minutes of waiting: twice 7560
  // makes 15,120 seconds.
  ExpectThatTimeHasPassed(before, 2 * (2 * kHour + 6 * kMinute));
}

}  // namespace
}  // namespace Tovaru::Game
