// The clans in the whole game, played through their core.
#include <gmock/gmock.h>

#include <filesystem>

#include "app/testing/played_game.h"
#include "app/testing/two_games.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/modules/warehouse.h"
#include "clans/events/events_core.h"
#include "clans/testing/clan_driver.h"
#include "engine/core/loop.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/tqgc.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "services/clans/seed.h"

namespace Tovaru::Clans {
namespace {

using app::PlayedGame;
using app::TestPlayer;
using Game::CurrencyType;

const IState& Standing() { return Core()->State(); }
double Owned(CurrencyType currency) { return The<Game::MetaCurrencyManager>().GetCurrency(currency); }
Warehouse::GameResource Gold() { return Standing().Warehouse()->GetResourceWithTypeById(0, 1).value(); }

TEST(PlayedClans, AMemberAloneGetsGiftsAndFindsEverythingAgainAfterARestart) {
  PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  {
    // Built on game.driver, so the block ends its life before the restart.
    ClanDriver clans(*game.driver);
    clans.Join();
    const double crystals = Owned(CurrencyType::Hard);
    ASSERT_TRUE(clans.Await(Standing().StickersStorage()->TryBuySticker("love")).Success());
    EXPECT_EQ(Owned(CurrencyType::Hard), crystals - 30);
    ASSERT_TRUE(clans.Await(Standing().Warehouse()->RequestResource(Gold(), 100)).Success());
    for (const auto& wish : services::ClanSeed::Load().habits.wishes)
      EXPECT_TRUE(Standing().Warehouse()->GetResourceWithTypeById(wish.type, wish.id)) << wish.id;
  }
  // Two hours away bring the gifts. The second restart, with no time away, then shows that gifts,
  // sticker and waiting time come back from what was saved.
  game.Restart(2 * app::kHour);
  game.WaitForHome();
  game.driver->WaitUntil([] { return Standing().Warehouse()->HasIncomingDonations(); }, "the clan's gifts");
  game.Restart();
  game.WaitForHome();

  EXPECT_TRUE(Standing().IsUserClan(SeededClan::Open));
  EXPECT_TRUE(Standing().StickersStorage()->CheckStickerOwned("love"));
  EXPECT_FALSE(Standing().Warehouse()->IsRequestAvailableByTime());
  const double gold = Owned(CurrencyType::Soft);
  Standing().Warehouse()->SendAllIncomingDonationsToGame();
  EXPECT_GT(Owned(CurrencyType::Soft), gold);
}

TEST(PlayedClans, AFriendsRewardIsOnTheDiskAtOnceAsTheServerGivesItOnlyOnce) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  ClanDriver clans(*game.driver);
  auto& referrals = *The<Referrals::ReferralsFeature>().Referrals();
  const auto friends = clans.Await(referrals.LoadRewardInformation(Standing().Game()->PlayerId())).Result;
  auto onDisk = [&] { return engine::ReadFile(game.folder.Path("main.state")); };
  // Taken before the reward, so that a later change of the file counts. The game is neither left
  // nor restarted, hence the save has to come by itself.
  const auto before = onDisk();
  ASSERT_TRUE(clans.Await(Core()->TakeInviteReward(friends->rewardedItems.at(0).InstallationId)).Success());
  game.driver->WaitUntil([&] { return onDisk() != before; }, "the save");
}

TEST(PlayedClans, AGameThatIsKilledAfterFoundingAClanHasPaidForIt) {
  std::optional<PlayedGame> game(PlayedGame::Options{.player = TestPlayer::Late});
  game->WaitForHome();
  {
    ClanDriver clans(*game->driver);
    clans.Validate();
    const double crystals = Owned(CurrencyType::Hard);
    clans.Found();
    ASSERT_EQ(Owned(CurrencyType::Hard), crystals);
  }
  const double left = Owned(CurrencyType::Hard);
  const engine::TemporaryFolder whenKilled;
  // Copies the folder while the first game still runs, so the copy holds just what had reached the
  // disk by then. The emplace below destroys that game first, and anything it wrote while ending
  // would miss the copy.
  std::filesystem::copy(game->folder.Path(), whenKilled.Path(), std::filesystem::copy_options::recursive);
  game.emplace(PlayedGame::Options{.data = whenKilled.Path()});
  game->WaitForHome();
  game->driver->WaitUntil([] { return IsAdministrator(Standing().Role()); }, "his clan");
  EXPECT_EQ(Owned(CurrencyType::Hard), left);
}

// One visit of one of two players. Without a server he is at home.
struct Visit {
  // The device's folder outlives the visit, so a later visit with the same device goes on from
  // what this one stored.
  Visit(const engine::TemporaryFolder& device, const std::string& server, uint64_t seed,
        double secondsAway = 0)
      : game({.data = device.Path(),
              .secondsAway = secondsAway,
              .player = TestPlayer::Late,
              .seed = seed,
              .server = server}),
        clans(*game.driver) {
    game.WaitForHome();
    clans.Validate();
  }
  // Relies on the timeline coming newest first, as the first match is taken. Throws instead of
  // returning null, so callers can use the item straight away.
  std::shared_ptr<ClanChatFeedItem> Newest(ClanChatFeedItemType type) {
    for (const auto& item : clans.Await(Core()->GetTimeline(1)).Result.FeedItems) {
      if (item->FeedType() == type) return item;
    }
    throw std::runtime_error("The chat has no " + engine::NameOf(type));
  }
  std::string NewestText() { return Newest(ClanChatFeedItemType::Message)->info.message; }
  void WinPoint(int32_t pointId) {
    VersusEvent& versus = *FindVersusEvent();
    // Fetches the event's data before starting a battle on one of its points. A failed start ends
    // the method here instead of waiting for a battle that will not come.
    ASSERT_TRUE(clans.Await(versus.GetMainInfo()).Success());
    ASSERT_TRUE(clans.Await(versus.Battles().StartBattle(pointId)).Success());
    game.WaitForBattle();
    game.PlayBattle();
    game.CloseBattle();
    clans.Settle();
  }
  int32_t StarsOfTheClanOn(int32_t pointId) {
    VersusEvent& versus = *FindVersusEvent();
    // Fetches the map first, since the other player's win reaches this game through the server. It
    // throws because gtest's ASSERT macros need a function that returns void.
    if (!clans.Await(versus.GetMainInfo()).Success()) throw std::runtime_error("The map has not come");
    return versus.Data()->Points.ClansPoints.Of(Standing().Clan()->Id).At(pointId);
  }

  // Has to stand before clans, which is built from game.driver and is destroyed before it.
  PlayedGame game;
  ClanDriver clans;
};

constexpr int32_t kWonPoint = 1, kStarsForIt = 4;  // one for each wave, and one for the win

// Holds for both players, and again after the server's restart: two members, Bob's message as the
// newest, his 1000 of the 3000 that Ann asked for, and the stars of his win.
void ExpectAllThatTheyDid(Visit& player) {
  player.clans.Validate();
  ASSERT_TRUE(Standing().IsUserInClan());
  EXPECT_EQ(Standing().Clan()->Amount, 2);
  EXPECT_EQ(player.NewestText(), "Here you are");
  EXPECT_EQ(player.Newest(ClanChatFeedItemType::ResourceRequest)->info.CurrentValue, 1000);
  EXPECT_EQ(player.StarsOfTheClanOn(kWonPoint), kStarsForIt);
}

// Syncs with the server first, then measures how much gold the sending adds. A second call with no
// new gifts gives 0.
double TakeGifts(Visit& player) {
  const double gold = Owned(CurrencyType::Soft);
  player.clans.Await(Standing().Warehouse()->ValidateWithServer());
  Standing().Warehouse()->SendAllIncomingDonationsToGame();
  return Owned(CurrencyType::Soft) - gold;
}

constexpr const char* kFarewell = "I am off to a friend";

// Leaves on the device a clan, a message and a request for 100 gold, which ExpectHomeAsItWas looks
// for after the shared game.
void PlayAlone(const engine::TemporaryFolder& device, uint64_t seed) {
  Visit home(device, "", seed);
  home.clans.Join();
  home.clans.Await(Core()->SendMessage({kFarewell}));
  home.clans.Await(Standing().Warehouse()->RequestResource(Gold(), 100));
  home.game.Leave();
}

void ExpectHomeAsItWas(const engine::TemporaryFolder& device, uint64_t seed) {
  // Ten minutes away are enough for the home clan to fill the request for 100, so exactly 100 must
  // come in and nothing of the shared server's 1000.
  Visit home(device, "", seed, 10 * app::kMinute);
  EXPECT_TRUE(Standing().IsUserClan(SeededClan::Open));
  EXPECT_EQ(home.NewestText(), kFarewell);
  EXPECT_EQ(TakeGifts(home), 100);
}

void PlayBob(app::Turns& ann) {
  const engine::TemporaryFolder device;
  PlayAlone(device, 2);
  std::optional<Visit> bob(std::in_place, device, ann.Wait(), 2);
  ann.Pass();

  bob->clans.Join(bob->clans.Await(Core()->SearchClan({"night w"}, 1)).Result.at(0)->Id);
  EXPECT_EQ(bob->NewestText(), "Gold, anyone?");
  const double gold = Owned(CurrencyType::Soft);
  bob->clans.Await(
      Standing().Warehouse()->SendResource(bob->Newest(ClanChatFeedItemType::ResourceRequest)->info));
  EXPECT_EQ(Owned(CurrencyType::Soft), gold - 1000);
  bob->clans.Await(Core()->SendMessage({"Here you are"}));
  bob->WinPoint(kWonPoint);

  // The argument is evaluated before emplace ends the old visit, so Bob's first game stays open
  // while Ann checks his deeds and restarts the server. Pass returns the address she hands over
  // with Finish.
  bob.emplace(device, ann.Pass(), 2);
  ExpectAllThatTheyDid(*bob);
  bob->game.Leave();
  bob.reset();
  ExpectHomeAsItWas(device, 2);
}

TEST(PlayedClans, TwoWhoHavePlayedAloneMeetOnOneServerTalkShareFightAndGoHome) {
  app::OtherProcess bob(PlayBob);
  const engine::TemporaryFolder data, device;
  PlayAlone(device, 1);
  std::optional<app::SharedServers> servers(data.Path());
  bob.Pass(servers->address);

  std::optional<Visit> ann(std::in_place, device, servers->address, 1);
  ann->clans.Found("Night Watch");
  ann->clans.Await(Core()->SendMessage({"Gold, anyone?"}));
  ann->clans.Await(Standing().Warehouse()->RequestResource(Gold(), 3000));
  // A zero now shows that the four stars found later come from Bob's battle.
  EXPECT_EQ(ann->StarsOfTheClanOn(kWonPoint), 0);
  bob.Pass();

  ExpectAllThatTheyDid(*ann);
  EXPECT_EQ(TakeGifts(*ann), 1000);

  The<engine::Loop>().Quit();
  ann.reset();
  // Starts the servers again on the same data folder, so what follows has to come from disk. The
  // address is read anew, as the next visit needs that of the new servers.
  servers.emplace(data.Path());
  ann.emplace(device, servers->address, 1);
  ExpectAllThatTheyDid(*ann);
  EXPECT_EQ(TakeGifts(*ann), 0);
  bob.Finish(servers->address);
  The<engine::Loop>().Quit();
  ann.reset();
  ExpectHomeAsItWas(device, 1);
}

}  // namespace
}  // namespace Tovaru::Clans
