// The player on the game server, among his rivals and friends.
#include <gmock/gmock.h>

#include <filesystem>

#include "app/testing/played_game.h"
#include "engine/net/answers.h"
#include "engine/ui/input_field.h"
#include "foundation/adapters/game_adapter.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/core_screens.h"
#include "game/core/configs/wave_config.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {
namespace {

using app::PlayedGame;
using engine::Answers;
using engine::Json;
using GameCore::TQGC;
using GameCore::Adapters::IGameAdapter;
using GameCore::Features::Screens::CoreScreens;
using GameServer::ProfilePtr;

// Holds one game at a time and the text that its callbacks leave. Tests talk to the game through
// the adapter and check the outcome with the server, so a change that stayed on the device does
// not pass.
struct GameServerTest : testing::Test {
  // May be called again in the same test: emplace destroys the running game before it makes the
  // next, without the Leave of an orderly end.
  void Start(PlayedGame::Options options = {.player = TestPlayer::PastTutorial}) {
    game.emplace(std::move(options)).WaitForHome();
  }
  // Keeps the game's frames going until the task is done, since a blocked test would also block
  // the game that has to take the answer.
  template <class T>
  T Await(engine::Task<T> task) {
    game->driver->WaitUntil([&] { return task.IsDone(); }, "the answer");
    return task.Result();
  }
  static IGameAdapter& Adapter() { return The<IGameAdapter>(); }
  static PlayerManager& Manager() { return The<PlayerManager>(); }
  static GameServer::GameServerFeature& Feature() { return The<GameServer::GameServerFeature>(); }
  static const GameServer::ServerConnection& Connection() { return Feature().Connection(); }
  static GameServer::PlayerProfileCache& Cache() { return *Feature().PlayerCore().ProfileCache(); }
  // Asks the server instead of the profile cache, so it shows what has really arrived there. He
  // must be known there, because the result is dereferenced.
  GameServer::ServerPlayer OnServer() {
    return *Await(Connection().GetPlayerById(Adapter().PlayerId())).Result;
  }
  // Pages count from 1, and without a country the top covers all of them.
  GameServer::UserTopResponse Top(const char* period, int32_t page, const char* country = "") {
    return Await(Connection().GetUsersTop(Adapter().PlayerId(), Adapter().PlayerKey(), page, period, country))
        .Result;
  }
  // Returns what the callbacks have written and empties it, so that the next call waits for a new
  // answer. Callbacks that come in the same frame would be joined into one text.
  std::string Answered() {
    game->driver->WaitUntil([&] { return !answers.empty(); }, "the answer");
    return std::exchange(answers, "");
  }

  std::optional<PlayedGame> game;
  std::string answers;
  const Block<> done = [this] { answers += "done"; };
  // A failure is written as its code, so a test can tell "400" from "-1" and both from "done".
  const FailBlock failed = [this](int64_t code, auto&) { answers += std::to_string(code); };
};

TEST_F(GameServerTest, OneWhoIsKilledRightAfterTheServersAnswerIsNotCreatedAgain) {
  engine::TemporaryFolder disk;
  game.emplace();
  const LazyInject<PlayerManager> player;
  // The injected manager is tested first, since it may not exist yet while the game starts.
  game->driver->WaitUntil([&] { return player && !player->PlayerId().empty(); }, "the new player");
  // These two frames are all the time the game has to bring the id and the key to the disk.
  game->driver->Step(2);
  const std::string id = player->PlayerId(), key = player->Player().PrivateKey;
  // Copied while the game still runs, so the copy has nothing that an orderly end would have
  // saved.
  std::filesystem::copy(game->folder.Path(), disk.Path(), std::filesystem::copy_options::recursive);
  Start({.data = disk.Path(), .seed = 2});
  // The same key proves that he is the same player; one created again would have got another.
  EXPECT_EQ(Adapter().PlayerKey(), key);
  EXPECT_EQ(Adapter().Nickname(), "Player#" + id);
}

TEST_F(GameServerTest, OneWhoGetsNoIdPlaysWithoutAProfile) {
  // A server that fails, one that sends no JSON, and one whose answer has an id and nothing more:
  // none of them may leave him with half a profile.
  for (const auto& reply : {Answers::Status(500), Answers::Text("<html>"),
                            Answers::Text(R"({"error_code": 0, "response": {"player_id": "7"}})")}) {
    // The reply has to be in place before the game starts, as it asks for the new player on its
    // way home.
    Start({.player = TestPlayer::PastTutorial,
           .beforeStart = [&] { The<Answers>().Replace("player/create", reply); }});
    EXPECT_EQ(Adapter().PlayerId(), "");
    Adapter().UpdatePlayer("Ann", "", "us", 0, done, failed);
    // Without an id the change must still be answered, with a failure, or whoever waits for it
    // would wait forever.
    EXPECT_NE(Answered(), "done");
  }
}

TEST_F(GameServerTest, AServerThatDoesNotKnowHimGetsToKnowHimAndTheLastOneKeepsHisPlace) {
  // Outlives the single runs, so the device and the servers both remember from one run to the
  // next.
  const engine::TemporaryFolder disk;
  const std::string here = disk.Path("servers"), away = disk.Path("away");
  const auto come = [&](const Block<>& beforeStart = {}) {
    Start({.data = disk.Path(), .player = TestPlayer::PastTutorial, .beforeStart = beforeStart});
    return Adapter().PlayerId();
  };
  // The game has to be gone before the servers' folder is moved, and has to have saved before
  // that.
  const auto leave = [&] {
    game->Leave();
    game.reset();
  };
  const std::string id = come(), nick = Adapter().Nickname();
  leave();
  // With their folder away, the servers start empty and know nobody.
  std::filesystem::rename(here, away);
  // A failing server does not say that he is unknown, so he must keep his id. Taking the error for
  // a no would cost him his place.
  EXPECT_EQ(come([] { The<Answers>().Replace("get-timed-top", Answers::Status(500)); }), id) << "who knows?";
  leave();
  // Now the servers answer, and do not know him: he gets a new id and brings his old name along.
  const std::string another = come();
  EXPECT_NE(another, id);
  EXPECT_EQ(OnServer().Nick, nick);
  leave();
  EXPECT_EQ(come(), another);
  leave();
  // The servers that knew him first are back, and they have not heard of the second id. He must
  // return to the first one instead of becoming a third player.
  std::filesystem::remove_all(here);
  std::filesystem::rename(away, here);
  EXPECT_EQ(come(), id);
}

TEST_F(GameServerTest, TheServerHearsOfHisProfileAndOfAScoreThatHasGrown) {
  Start();
  Adapter().SetActiveBadge({"vip", 2});
  // Nobody asks for an update here; the badge has to reach the server by itself.
  game->driver->Wait(0.2f);
  EXPECT_EQ(OnServer().ActiveBadge.Level, 2);
  Manager().Player().Networks = {{"fb", "11"}, {"vk", "12"}};
  Adapter().UpdatePlayer("Ann", "", "us", 0, done, failed);
  EXPECT_EQ(Answered(), "done");
  // 11 is his id in the other network, so asking for both in "vk" finds him by 12 alone.
  EXPECT_EQ(Await(Connection().GetPlayersBySocialIds("vk", {"11", "12"})).Result.at(0)->Nick, "Ann");
  Adapter().UpdatePlayer("Bo", "", "de", 0, done, failed);  // too short for the server
  EXPECT_EQ(Answered(), "400");
  // The refused name and country must not stay on the device: "Ann" and "us" joined give "Annus".
  EXPECT_EQ(Adapter().Nickname() + Adapter().Country(), "Annus");
  // Both go out in the same frame. The second is turned down at once with -1 while the first is
  // still on its way, so its answer comes first and the name ends as "Anna".
  for (const char* name : {"Anna", "Annette"}) Adapter().UpdatePlayer(name, "", "us", 0, done, failed);
  EXPECT_EQ(Answered(), "-1") << "one change at a time";
  EXPECT_EQ(Answered(), "done");
  EXPECT_EQ(Adapter().Nickname(), "Anna");

  // Carries his own key with another player's id, which the server must refuse.
  GameServer::LocalPlayer thief = Manager().Player();
  thief.Id = "1001";
  EXPECT_EQ(Await(Connection().UpdatePlayer(thief, "", "", 0)).ErrorCode, 403);

  StorylineState& story = The<ActivitiesState>().Storyline();
  story.SetPassedLocation(2, false);
  // Seven waves, whatever the content says, so that the expected score does not change with it.
  The<MapsDataConfig>().locations[size_t(story.GetNextLocation())].waves.resize(7);
  story.GetLocation(story.GetNextLocation())->SetLastPassedWave(3, true);
  // Refuses one update and then lets the next ones through.
  The<Answers>().Replace("player/update", Answers::Status(500), 1);
  // The score does not change between the two rounds. If the game took it for reported after the
  // refused attempt, the second round would send nothing and the server would still lack it.
  for (const bool isHeard : {false, true}) {
    Manager().UpdatePlayerScore();
    game->driver->Wait(0.2f);
    EXPECT_EQ(OnServer().Score == 342, isHeard);
  }
}

TEST_F(GameServerTest, AChangeIsPaidAndSeenWhateverBecomesOfItsAnswer) {
  Start();
  const auto crystals = [] { return std::stoll(Adapter().CurrencyAmount()); };
  // Returns while the answer is held back: the server has dealt with the change, and the game does
  // not know it yet.
  const auto beginChange = [&](const char* nickname) {
    The<Answers>().Hold("player/update");
    Adapter().UpdatePlayer(nickname, "", "us", 50, done, failed);
    game->driver->WaitUntil([] { return The<Answers>().Held("player/update") == 1; }, nickname);
  };
  Adapter().AddHardCurrency(50);
  beginChange("Anna");
  // He spends all he has before the answer comes, so the price of 50 cannot be taken when it does.
  Adapter().SpendHardCurrency(crystals(), {});
  Manager().UpdatePlayerScore();  // with the old name, unless it waits
  The<Answers>().Restore("player/update");
  EXPECT_EQ(Answered(), "done");
  game->driver->Wait(0.5f);
  EXPECT_EQ(OnServer().Nick, "Anna");
  EXPECT_EQ(crystals(), 0);
  // The debt is settled from the next money: 150 - 50 leaves the 100 expected below.
  Adapter().AddHardCurrency(150);
  Await(Manager().UpdatePlayer());
  EXPECT_EQ(crystals(), 100) << "he has owed it";

  engine::TemporaryFolder disk;
  beginChange("Annette");
  // The copy shows the device and the servers in the middle of the change, with the answer still
  // held. The new run has to find out by itself that the name was accepted, and take the price
  // once: 100 - 50 = 50.
  std::filesystem::copy(game->folder.Path(), disk.Path(), std::filesystem::copy_options::recursive);
  Start({.data = disk.Path(), .seed = 2});
  game->driver->Wait(1);
  EXPECT_EQ(Adapter().Nickname() + OnServer().Nick, "AnnetteAnnette");
  EXPECT_EQ(crystals(), 50);
}

TEST_F(GameServerTest, HeStandsAmongRivalsInTopsAndLeagues) {
  Start();
  // Without a score he stands behind the rivals, beyond the first hundred places.
  EXPECT_GT(Top("all_time", 1).LocalUserInfo.Place, 100) << "he has won nothing yet";
  GameServer::LocalPlayer player = Manager().Player();
  for (const double score : {100.0, 250.5}) {  // what he comes with, and what he wins here
    player.Score = score;
    EXPECT_EQ(Await(Connection().UpdatePlayer(player, "", "", 0)).Result.Score, score);
  }
  for (const char* period : {"all_time", "weekly", "daily"}) {
    for (const char* country : {"", "us"}) {
      // Places count from 1 and a page has 20 rows. Place 21 gives 20 / 20 + 1 = page 2 and row 20
      // % 20 = 0; place 20 is still page 1, row 19.
      const int64_t place = Top(period, 1, country).LocalUserInfo.Place;
      const auto page = Top(period, int32_t(place - 1) / 20 + 1, country).PlayersList;
      EXPECT_EQ(page.at(size_t(place - 1) % 20).PlayerId, player.Id) << period << country;
      // The highest score stands first.
      EXPECT_TRUE(std::ranges::is_sorted(page, std::greater(), [](auto& row) { return row.Score; }));
    }
  }
  EXPECT_EQ(Top("all_time", 1, "de").PlayersList.size(), 10);
  // A page past the end is empty and not an error.
  EXPECT_TRUE(Top("all_time", 8).PlayersList.empty());
  // Eight days are more than a week, so his score no longer counts in the weekly top. Place 0
  // means that he is not in it, while his rivals still fill the page.
  game->BeAway(8 * app::kDay);
  EXPECT_EQ(Top("weekly", 1).LocalUserInfo.Place, 0);
  EXPECT_EQ(Top("weekly", 1).PlayersList.size(), 20);

  // He belongs to no league until the leagues are activated for him.
  EXPECT_EQ(Await(Connection().GetLeague(player.Id)).ErrorCode, 404);
  EXPECT_TRUE(Await(Connection().ActivateLeagues(player.Id, player.Score, player.PrivateKey)).Result);
  const auto league = Await(Connection().GetLeague(player.Id)).Result;
  EXPECT_EQ(league.LeagueType, 3);
  EXPECT_GT(league.PlayersList.size(), 5);
  // The list of boundaries starts at 0, so league 3 has its lower bound at index 2.
  for (const auto& rival : league.PlayersList)
    EXPECT_GE(rival->Score, league.LeagueBoundaries.at(2).StartBound);
}

TEST_F(GameServerTest, ProfilesAreAskedForOnceInTenMinutes) {
  Start();
  // Taken before anything is loaded. The cache fills this same object later, so a screen that
  // holds it sees the name arrive.
  const ProfilePtr rival = Cache().GetCachedPlayer("1001");
  // An unknown id does not spoil the request for the others; he gets a made-up name and no date of
  // registration.
  EXPECT_TRUE(Await(Cache().LoadPlayersAsync({"1001", "nobody", Adapter().PlayerId()})).Success());
  EXPECT_EQ(rival->Nickname(), "IronOak");
  EXPECT_EQ(Cache().GetCachedPlayer("nobody")->ShownName(), "Player#nobody");
  EXPECT_EQ(Cache().GetCachedPlayer("nobody")->RegisterDate(), -1);

  The<Answers>().Replace("player/getByIds", Answers::Status(503));
  // 590 seconds are just under ten minutes and 11 more just over. The replaced reply would betray
  // a request: the first load succeeds without one, the second gets the 503.
  game->BeAway(590);
  // Result is read without waiting, so the answer must be there at once, from the cache.
  EXPECT_TRUE(Cache().LoadPlayersAsync({"1001", Adapter().PlayerId()}).Result().Success());
  game->BeAway(11);
  EXPECT_EQ(Await(Cache().GetPlayerAsync("1001")).ErrorCode, 503);
  // A failed reload leaves the old profile as it was.
  EXPECT_EQ(rival->Nickname(), "IronOak");
}

TEST_F(GameServerTest, TheWayToTheClansLeadsThroughTheRegistration) {
  Start({.player = TestPlayer::Late});
  engine::Driver& driver = *game->driver;
  // Makes him unregistered again, so that the clans ask for a profile first.
  Feature().PrepareFromSave(Json::Object({{"registered", false}}));
  driver.Tap("HeroesTab");
  driver.Wait(1);
  driver.Tap("ClansTab");
  driver.Wait(0.6f);
  driver.Tap("Panel/Close");
  driver.Wait(0.5f);
  // Closing is a way out at this point, since he has not sent anything yet.
  EXPECT_FALSE(driver.Find("Registration"));

  driver.TapTwice("ClansTab");  // the second tap does not leave the field that has come
  driver.Wait(0.6f);
  driver.Type("Al");
  EXPECT_FALSE(driver.Sees("Next"));
  auto& keyboard = The<engine::ui::ScreenKeyboard>();
  // The keyboard now covers 0.4 of the screen, and with it comes the button that was not to be
  // seen before.
  keyboard.Report(0.4f);
  driver.Tap("Next");
  keyboard.Report(0);
  // Two letters are too few, so he stays with the name and gets neither the button to save nor the
  // one for the icon.
  EXPECT_TRUE(driver.SeesText("At least 3 characters"));
  EXPECT_FALSE(driver.Sees("SaveButton") || driver.Sees("IconEdit"));
  driver.Type("Nickname/Input", "exander III");
  // Typing adds to what is there: "Al" and "exander III" make 13 characters of the 15 allowed.
  driver.WaitForText("13/15");

  The<Answers>().Replace("player/update", Answers::Status(500), 1);
  driver.Wait(0.5f);
  driver.Key("Return");
  driver.WaitForText("could not be created");
  // A refused profile must not count as a registration, or he would not be asked again.
  EXPECT_FALSE(Manager().IsRegistered());
  // While the answer is held, Escape must not close the registration, as the server may already
  // have his name.
  The<Answers>().Hold("player/update");
  driver.Wait(0.5f);
  driver.Tap("SaveButton");
  driver.Key("Escape");
  driver.Wait(0.5f);
  EXPECT_TRUE(driver.Find("Registration"));
  The<Answers>().Restore("player/update");
  driver.WaitUntil([&] { return !driver.Find("Registration"); }, "the profile");

  // The new run must know from its save that he is registered.
  game->Restart();
  game->WaitForHome();
  EXPECT_TRUE(Manager().IsRegistered());
  EXPECT_EQ(OnServer().Nick, "Alexander III");
}

TEST_F(GameServerTest, WhoSendsHisNameBeforeTheRegistrationHasQuiteComeCanStillCloseIt) {
  Start();
  Feature().PrepareFromSave(Json::Object({{"registered", false}}));
  The<Answers>().Replace("player/update", Answers::Status(500), 1);
  const engine::Task<> asking = Manager().RequestRegistration();
  // One frame and no more, so the panel is still coming in when he types and sends.
  game->driver->Step();
  game->driver->Type("Alex");
  game->driver->Key("Return");
  game->driver->WaitForText("could not be created");
  game->driver->Wait(0.5f);
  // The failed attempt must give the panel back to him. If it stayed locked, the task would not
  // end and his way back would be barred.
  game->driver->Tap("Panel/Close");
  game->driver->WaitUntil([&] { return asking.IsDone(); }, "the way back");
}

TEST_F(GameServerTest, ARegistrationThatMakesWayForAnotherScreenIsOver) {
  Start();
  Feature().PrepareFromSave(Json::Object({{"registered", false}}));
  const engine::Task<> asking = Manager().RequestRegistration();
  game->driver->Wait(0.6f);
  // Takes the panel away from outside, without an answer from the player.
  CoreScreens()->CloseCurrentPanel();
  game->driver->Step(2);
  EXPECT_TRUE(asking.IsDone()) << "the hub opens no other page before";
}

TEST_F(GameServerTest, InLandscapeTheRegistrationAsksForEverythingAtOnce) {
  Start();
  // Changed before the registration opens, so that it is built for landscape.
  const_cast<GameCore::ApplicationSettings*>(TQGC::AppSettings())->Screen.TargetOrientation =
      engine::Orientation::LandscapeLeft;
  Feature().PrepareFromSave(Json::Object({{"registered", false}}));
  const engine::Task<> asking = Manager().RequestRegistration();
  game->driver->Wait(0.6f);
  game->driver->Type("Ann");
  // The name, the icon and the button to save share one page, so there is no next step.
  EXPECT_FALSE(game->driver->Sees("Next"));
  game->driver->Tap("RandomButton");
  game->driver->Tap("SaveButton");
  game->driver->WaitUntil([&] { return asking.IsDone(); }, "the profile");
  EXPECT_EQ(OnServer().Icon, Adapter().Icon());
}

TEST_F(GameServerTest, AChangeCostsItsPriceOnceAndOnlyWhenTheServerHasAcceptedIt) {
  Start();
  engine::Driver& driver = *game->driver;
  Adapter().AddHardCurrency(100);
  const auto badge = Adapter().UnlockedBadges().at(0);
  Adapter().SetActiveBadge({badge.Id, badge.Level});  // else he could save the one that the page offers him
  // Read after the setup, as the balance that the checks below compare with.
  const int crystals = std::stoi(Adapter().CurrencyAmount());
  CoreScreens()->OpenPlayerInfo(Adapter().PlayerId());
  driver.Wait(1);
  driver.Tap("SubmitButton");
  driver.Wait(0.5f);
  // Nothing has been changed yet, so there is nothing to save.
  EXPECT_TRUE(driver.Sees("DisabledButton"));
  driver.Type("Nickname/Input", " II");
  EXPECT_TRUE(driver.Sees("SubmitButton")) << "also while he is still writing";
  driver.Tap("EditController/NextButton");

  driver.Tap("EditProfile/Container/Body/SubmitControl/SubmitButton");
  // The question about the price can be declined, which leaves the change unsent and the page
  // open.
  driver.Tap("Alert/Panel/Answers/Cancel");
  driver.Wait(1);  // he thinks better of it, and then again
  // The first attempt fails at the server, and the next one goes through.
  The<Answers>().Replace("player/update", Answers::Status(500), 1);
  driver.Tap("EditProfile/Container/Body/SubmitControl/SubmitButton");
  driver.Tap("ConfirmButton");
  driver.WaitFor("Retry");
  // Paying before the answer would show here as 50 too few.
  EXPECT_EQ(std::stoi(Adapter().CurrencyAmount()), crystals);
  driver.Tap("Retry");
  driver.Tap("ConfirmButton");
  driver.WaitUntil([&] { return !driver.Find("EditProfile"); }, "the end of the editing");
  // Two confirmed attempts, one accepted: 50 is taken once and not twice.
  EXPECT_EQ(std::stoi(Adapter().CurrencyAmount()), crystals - 50);
  driver.Wait(0.5f);
  EXPECT_EQ(driver.Text("NicknameText"), "Sir Tester II");
}

TEST_F(GameServerTest, ARivalsProfileCanBeLoadedAgainButNotEdited) {
  Start();
  // Loses the first request alone, so that the retry finds the server again.
  The<Answers>().Replace("player/getByIds", Answers::NoConnection(), 1);
  CoreScreens()->OpenPlayerInfo("1051");
  game->driver->WaitFor("Retry");
  game->driver->Tap("Retry");
  game->driver->WaitForText("Germany");
  EXPECT_FALSE(game->driver->Sees("SubmitButton"));
}

TEST_F(GameServerTest, EachInvitedFriendIsRewardedOnce) {
  Start();
  auto& feature = The<Referrals::ReferralsFeature>();
  auto& referrals = *feature.Referrals();
  const std::string id = Adapter().PlayerId();
  // Opens the link as a friend would, which is the one click found in the list below.
  Await(The<engine::Http>().Fetch(engine::HttpRequest::Get(Await(referrals.LoadLink(id)).Result)));
  const auto list = Await(referrals.LoadRewardInformation(id)).Result;
  ASSERT_EQ(list->NotTakenCount(), 2);
  EXPECT_EQ(list->clickTimestamps.size(), 1);

  const std::string first = list->rewardedItems[0].InstallationId;
  // The reward belongs to him, so another player's id does not find it.
  EXPECT_EQ(Await(referrals.TakeReward("1001", first, "a")).ErrorCode, 404);
  EXPECT_EQ(Await(referrals.TakeReward(id, first, "b")).Result.rewardCount, 1);
  // The server itself remembers that this one is taken; a second request conflicts with the first.
  EXPECT_EQ(Await(referrals.TakeReward(id, first, "c")).ErrorCode, 409);
  // A reply that claims nine rewards with this out_key must be refused as unreadable, and must not
  // change the list.
  The<Answers>().Replace(
      "take-reward-for-list",
      Answers::Text(R"({"error_code": 0, "response": {"reward_count": 9, "out_key": "0"}})"));
  EXPECT_EQ(Await(referrals.TakeReward(id, first, "d")).ErrorMessage, "Parse server answer error");
  // Loading again gives back the same list, so those who hold it see the new count: two friends,
  // one taken, one left.
  EXPECT_EQ(Await(referrals.LoadRewardInformation(id)).Result, list);
  EXPECT_EQ(list->NotTakenCount(), 1);

  // The mock reads what the real feature saves, so the two must agree on the format.
  Referrals::ReferralsModuleMock mock({.InviteReward = 5});
  mock.FromJson(feature.GenerateSaveData());
  const auto madeUp = Await(mock.TakeReward(id, "x", "")).Result;
  EXPECT_EQ(madeUp.rewards.back().InstallationId, "x");
  // At 5 for each invitation, two rewards would have to give 10.
  EXPECT_EQ(mock.CalculateReward(madeUp.rewardCount), 5.0 * double(madeUp.rewards.size()));
  EXPECT_EQ(mock.ToJson()["invtd_frnds_cnt"], Json(2));
}

}  // namespace
}  // namespace Tovaru::Game
