// The clans in the whole game, played through their core.
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>

#include <filesystem>

#include "app/testing/played_game.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/modules/warehouse.h"
#include "clans/testing/clan_driver.h"
#include "game/meta/shop/shopping_manager.h"
#include "services/clans/seed.h"

namespace Tovaru::Clans {
namespace {

using app::PlayedGame;
using app::TestPlayer;
using Game::CurrencyType;

const IState& Standing() { return Core()->State(); }
double Owned(CurrencyType currency) { return DI::Need<Game::ShoppingManager>().GetCurrencyValue(currency); }
Warehouse::GameResource Gold() { return Standing().Warehouse()->GetResourceWithTypeById(0, 1).value(); }

TEST(PlayedClans, AMemberAloneGetsGiftsAndFindsEverythingAgainAfterARestart) {
  PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  {
    ClanDriver clans(*game.driver);
    clans.Join();
    const double crystals = Owned(CurrencyType::Hard);
    ASSERT_TRUE(clans.Await(Standing().StickersStorage()->TryBuySticker("love")).Success());
    EXPECT_EQ(Owned(CurrencyType::Hard), crystals - 30);
    ASSERT_TRUE(clans.Await(Standing().Warehouse()->RequestResource(Gold(), 100)).Success());
    for (const auto& wish : services::ClanSeed::Load().habits.wishes)
      EXPECT_TRUE(Standing().Warehouse()->GetResourceWithTypeById(wish.type, wish.id)) << wish.id;
  }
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

// The servers as the program that several games share.
class SharedServers {
 public:
  explicit SharedServers(const std::string& data) {
    const std::string program =
        std::filesystem::read_symlink("/proc/self/exe").replace_filename("game_servers");
    output = popen(("echo $$; exec '" + program + "' --port 0 --data '" + data + "'").c_str(), "r");
    char line[256] = "";
    if (output && std::fgets(line, sizeof line, output)) process = std::atoi(line);
    while (process > 0 && address.empty() && std::fgets(line, sizeof line, output)) {
      if (const char* at = std::strstr(line, "http://")) address.assign(at, std::strcspn(at, "\n"));
    }
    EXPECT_NE(address, "") << program << " did not start";
  }
  SharedServers(const SharedServers&) = delete;
  ~SharedServers() {
    if (process > 0) kill(process, SIGTERM);
    if (output) pclose(output);
  }

  std::string address;

 private:
  FILE* output = nullptr;
  pid_t process = 0;
};

// One visit of one of two players.
struct Visit {
  Visit(const engine::TemporaryFolder& device, const SharedServers& servers)
      : game({.data = device.Path(), .player = TestPlayer::Late, .server = servers.address}),
        clans(*game.driver) {
    game.WaitForHome();
    clans.Validate();
  }
  std::shared_ptr<ClanChatFeedItem> Newest(ClanChatFeedItemType type) {
    for (const auto& item : clans.Await(Core()->GetTimeline(1)).Result.FeedItems) {
      if (item->FeedType() == type) return item;
    }
    throw std::runtime_error("The chat has no " + engine::NameOf(type));
  }

  PlayedGame game;
  ClanDriver clans;
};

TEST(PlayedClans, TwoGamesOnOneServerTalkAndShare) {
  const engine::TemporaryFolder data, anns, bobs;
  std::optional<SharedServers> servers(data.Path());
  {
    Visit ann(anns, *servers);
    ann.clans.Found("Night Watch");
    ann.clans.Await(Core()->SendMessage({"Gold, anyone?"}));
    ann.clans.Await(Standing().Warehouse()->RequestResource(Gold(), 3000));
  }
  {
    Visit bob(bobs, *servers);
    bob.clans.Join(bob.clans.Await(Core()->SearchClan({"night w"}, 1)).Result.at(0)->Id);
    EXPECT_EQ(bob.Newest(ClanChatFeedItemType::Message)->info.message, "Gold, anyone?");
    const double gold = Owned(CurrencyType::Soft);
    bob.clans.Await(
        Standing().Warehouse()->SendResource(bob.Newest(ClanChatFeedItemType::ResourceRequest)->info));
    EXPECT_EQ(Owned(CurrencyType::Soft), gold - 1000);
    bob.clans.Await(Core()->SendMessage({"Here you are"}));
  }
  servers.emplace(data.Path());

  Visit ann(anns, *servers);
  EXPECT_EQ(Standing().Clan()->Amount, 2);
  EXPECT_EQ(ann.Newest(ClanChatFeedItemType::Message)->info.message, "Here you are");
  const double gold = Owned(CurrencyType::Soft);
  ann.clans.Await(Standing().Warehouse()->ValidateWithServer());
  Standing().Warehouse()->SendAllIncomingDonationsToGame();
  EXPECT_EQ(Owned(CurrencyType::Soft), gold + 1000);
}

}  // namespace
}  // namespace Tovaru::Clans
