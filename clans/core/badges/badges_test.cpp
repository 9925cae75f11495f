/*
 * Runs the badge storages against a fake game and a test server whose answers can be refused or
 * held back. The fixture declares the badges before a core begins, and the tests then drive
 * progress, purchases, bonus codes and the clock, checking levels, reports and balances. Two tests
 * build a second core with a game of their own, because they need its shop or its badges.
 */
#include <gmock/gmock.h>

#include "clans/core/badges/clan_badges.h"
#include "clans/core/badges/code_adapter.h"
#include "clans/core/badges/player_badges.h"
#include "clans/testing/clan_testing.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "services/clans/seed.h"

namespace Tovaru::Clans::Badges {
namespace {

using engine::Json;
using enum BadgeOffsetType;

constexpr const char *kMessages = "player_total_messages", *kRoyal = "player_royal";
constexpr const char* kReport = "clan-user/send-badge";

// It has badges of its own, and sends whoever wants to pay to its shop.
struct BadgeGame final : GameCore::Adapters::FakeGameAdapter {
  const IBadgeConfigurationRepository* PlayerBadgesConfig() const override { return &own; }
  // The callback is kept instead of run, so a test decides when the player returns from the shop.
  void PrepareForSpendHardCurrency(int64_t, Block<> done, FailBlock) override { waiting.push_back(done); }

  CoreBadgesConfig own;
  std::vector<Block<>> waiting;
};

PlayerBadgesStorage& Connect(ClanCore& core, BadgeGame& game) {
  core.Start();
  // The game is connected after the start, and the storage is looked up only then, as it knows no
  // badge before.
  core.ConnectWithGame(&game, nullptr);
  return *core.State().Modules().Find<PlayerBadgesStorage>();
}

struct BadgesTest : ClanCoreTest {
  BadgesTest() {
    DeclareBadges();
    params.At("player_badges").Set("update_interval", 0);
    // The player's time in the game counts from now, so a test adds what it needs with PassTime.
    game.startGameDate = The<engine::WallClock>().UnixSeconds();
  }
  PlayerBadgesStorage& Own() { return *State().Modules().Find<PlayerBadgesStorage>(); }
  int32_t Level(const char* id) { return Own().FindBadgeById(id) ? Own().FindBadgeById(id)->Level : 0; }
  // Reports not yet accepted are part of the saved state, so the saved list shows how many are
  // left.
  size_t Unreported() { return Own().ToJson()["badges_list"].Size(); }
  // The alert of a new badge needs the screens of the clans, which are not here.
  void Begin() {
    ClanCoreTest::Begin();
    hiddenAlerts = The<GameCore::Features::Alerts::AlertsFeature>().HideAlerts();
  }
  // Held by the fixture so that the alerts stay hidden for the whole test.
  engine::Subscription hiddenAlerts;
};

TEST_F(BadgesTest, ProgressRaisesSeveralLevelsWithOneReportAndStopsAtTheLast) {
  // The first three entries set goals of 1, 5 and 10. "3" may extend the list, but the maximum
  // still comes from the shipped row; "9", "-1" and "1x" are ignored.
  params.At("player_badges").Set("badges", Json::Parse(R"({"player_total_messages": {
      "0": {"upgrade_value": 1}, "1": {"upgrade_value": 5}, "2": {"upgrade_value": 10},
      "3": {"upgrade_value": 11}, "9": {}, "-1": {}, "1x": {}}})"));
  Begin();
  clans.Join();
  Own().UpdateBadgeProgress(kMessages, 7, false);
  clans.Settle();
  // 7 passes the goals 1 and 5 but not 10, hence level 2, and one report names that level instead
  // of one for each step.
  EXPECT_EQ(Level(kMessages), 2);
  EXPECT_EQ(clans.CountSent(kReport), 1);
  EXPECT_EQ(clans.LastForm(kReport)["level"].AsInt(), 2);
  EXPECT_EQ(game.UnlockedBadges().back().CurrentProgressValue, 7);
  // At level 2 the next goal is entry 2, with 10 messages; the look of level 1 is entry 0, with a
  // single message.
  EXPECT_EQ(Own().GetLocalizedDescription(kMessages, NextIcon, 2), "10 messages sent in chat");
  EXPECT_EQ(Own().GetLocalizedDescription(kMessages, CurrentIcon, 1), "1 message sent in chat");

  // Neither a value that isn't finite nor a lower one may change the level.
  for (double progress : {INFINITY, NAN, 0.0f}) Own().UpdateBadgeProgress(kMessages, progress, false);
  EXPECT_EQ(Level(kMessages), 2);
  Own().UpdateBadgeProgress(kMessages, 1e9, true);
  EXPECT_EQ(Level(kMessages), 3);
}

TEST_F(BadgesTest, ABadgeThatIsOnlyShownAtItsHighestLevelIsWornAtThatOne) {
  Begin();
  // Both are worn at level 1 and then reach 2. The first is worn at its new level, while the
  // second stays at 1, the level that was chosen.
  for (const auto& [id, wornAtLast] : {std::pair(kMessages, 2), std::pair("player_life_time", 1)}) {
    Own().UpdateBadgeProgress(id, 10, false);
    Own().SetActiveBadge(id, 1);
    Own().UpdateBadgeProgress(id, 100, false);
    EXPECT_EQ(Level(id), 2);
    EXPECT_EQ(game.ActiveBadge().Level, wornAtLast) << id;
  }
}

TEST_F(BadgesTest, AReportStaysUntilItIsAcceptedOrPointless) {
  // One report is already waiting in the saved state, which has to be set before Begin reads it;
  // the progress below adds the second.
  saved = Json::Parse(R"({"plrbdgs": {"badges_list": [{"id": "player_lucky", "level": 1}]}})");
  Begin();
  Refuse(kReport, 7, 1000);
  clans.Join();
  Own().UpdateBadgeProgress(kMessages, 10, true);
  driver.Wait(1.5f);
  EXPECT_EQ(Unreported(), 2);

  answers.Restore(kReport);
  answers.Hold(kReport);
  driver.Wait(3);
  // An unanswered report proves nothing, so both entries stay.
  EXPECT_EQ(Unreported(), 2);
  EXPECT_EQ(clans.CountSent(kReport), 1);
  answers.Restore(kReport);
  // Outside a clan nobody can hear of the levels, so this refusal empties the list although
  // nothing was accepted.
  Refuse(kReport, ClanErrorCodes::UserNotInClanErrorCode);
  driver.Wait(3);
  EXPECT_EQ(Unreported(), 0);
  EXPECT_EQ(clans.CountSent(kReport), 1);
}

TEST_F(BadgesTest, TheClanHearsOnceOfALevelWhoseReportWasNotAnswered) {
  Begin();
  clans.Join();
  answers.Hold(kReport);
  Own().UpdateBadgeProgress(kMessages, 10, false);
  driver.Wait(12);
  // The long wait brings no answer, so the report has to be kept and sent again.
  EXPECT_EQ(Unreported(), 1);
  answers.Restore(kReport);
  driver.Wait(3);
  EXPECT_EQ(Unreported(), 0);
  // Sending again must not repeat the news: the chat holds exactly one item for this player's
  // badge.
  const ClanChatFeed chat = Await(core->GetTimeline(1)).Result;
  EXPECT_EQ(std::ranges::count_if(chat.FeedItems,
                                  [this](auto& item) {
                                    return item->FeedType() == ClanChatFeedItemType::PlayerBadge &&
                                           item->playerId == game.playerId;
                                  }),
            1);
}

TEST_F(BadgesTest, EachLevelIsSoldOnceAtItsOwnPrice) {
  game.hardCurrency = 1000;
  Begin();
  // An empty id and an unknown one fail with different codes.
  EXPECT_EQ(Await(Own().BuyBadge("")).ErrorCode, 1);
  EXPECT_EQ(Await(Own().BuyBadge("nonsense")).ErrorCode, 3);
  EXPECT_TRUE(Await(Own().BuyBadge(kRoyal)).Success());
  // The first level cost 400 of 1000. The second costs 900, more than the 600 left, so the
  // purchase fails and the balance stays.
  EXPECT_EQ(Await(Own().BuyBadge(kRoyal)).ErrorCode, kLocalFailure);  // 900
  EXPECT_EQ(game.hardCurrency, 600);
  // Exactly the price is enough. After that there is no further level to sell, which gives code 4.
  game.hardCurrency = 900;
  EXPECT_TRUE(Await(Own().BuyBadge(kRoyal)).Success());
  EXPECT_EQ(Await(Own().BuyBadge(kRoyal)).ErrorCode, 4);
  EXPECT_EQ(game.hardCurrency, 0);

  Own().SetActiveBadge(kRoyal, 2);
  // A reset takes the level away and also the badge that the player is wearing.
  Own().ResetBadge(kRoyal);
  EXPECT_EQ(game.ActiveBadge().Id, "");
  EXPECT_EQ(Level(kRoyal), 0);
}

TEST_F(BadgesTest, ALevelThatIsGoneWhenHeComesBackFromTheShopCostsNothing) {
  BadgeGame shopper;
  Begin();
  ClanCore own(core->FullSettings(), The<GameServer::GameServerFeature>());
  PlayerBadgesStorage& badges = Connect(own, shopper);

  // Each badge is ordered twice before any payment, so both orders are for the same level.
  const Outcome royal = badges.BuyBadge(kRoyal), royalAgain = badges.BuyBadge(kRoyal);
  const Outcome lucky = badges.BuyBadge("player_lucky"), luckyAgain = badges.BuyBadge("player_lucky");
  // The first return raises the level. For the royal badge the second then meets a price of 900
  // instead of 400, and the lucky one has no level left; the game is charged only 400 and 150.
  for (const Block<>& comeBack : shopper.waiting) comeBack();
  EXPECT_TRUE(royal.Result().Success() && lucky.Result().Success());
  EXPECT_EQ(royalAgain.Result().ErrorCode, kLocalFailure);  // the next level has another price
  EXPECT_EQ(luckyAgain.Result().ErrorCode, PlayerBadgesStorage::kMaximumLevel);
  EXPECT_THAT(shopper.calls, testing::ElementsAre("SpendHardCurrency 400", "SpendHardCurrency 150"));
}

TEST_F(BadgesTest, TheArenaHasBadgesOnlyInAGameThatBringsThem) {
  BadgeGame arena;
  // Arena badges come from the game's own configuration, with goals of 3 and 1 that the calls
  // below just reach.
  arena.own = engine::Read<CoreBadgesConfig>(Json::Parse(R"({"badgesConfig": [
      {"id": "arena_season_3", "badgeType": 1, "levelData": [{"upgradeValue": 3}]},
      {"id": "arena_top_league", "badgeType": 1, "levelData": [{"upgradeValue": 1, "largeIcon": "crystal"}]}]})"));
  Begin();
  ClanCore own(core->FullSettings(), The<GameServer::GameServerFeature>());
  // The same calls go to both storages. Without the badges they must be harmless and leave no
  // badge, no unlocked league and no icon.
  for (PlayerBadgesStorage* badges : {&Own(), &Connect(own, arena)}) {
    const bool hasArena = badges != &Own();
    EXPECT_FALSE(badges->TopLeagueBadgeUnlocked());
    badges->UpdatePVPArenaSeasonProgress(3);
    badges->UpdatePVPArenaTopLeagueProgress();
    const IBadge* season = badges->FindBadgeById("arena_season_3");
    EXPECT_EQ(season && season->Level == 1, hasArena);
    EXPECT_EQ(badges->TopLeagueBadgeUnlocked(), hasArena);
    EXPECT_EQ(badges->TopLeagueBadgeIcon().Exists(), hasArena);
  }
}

TEST_F(BadgesTest, TimeAndLeadingAClanBringBadgesByThemselves) {
  // Must be set before Begin: with the perks module off, its badge is not registered at all.
  config.configuration.modulesConfig.perksModuleEnable = false;
  Begin();
  EXPECT_FALSE(Own().FindGameBadgeById("player_perks_xp_gain"));
  clans.Found();
  // 31 days are enough for the second level of the badge for time played.
  PassTime(31 * 86400);
  driver.Wait(1.5f);
  EXPECT_EQ(Level("player_life_time"), 2);
  EXPECT_EQ(Level("player_clan_created") + Level("player_became_moderator"), 2);
}

TEST_F(BadgesTest, AllCodesThatCameBeforeTheGameAreApplied) {
  Begin();
  // This storage stands apart from the core's modules, so the codes reach it before
  // OnGameConnected is called.
  PlayerBadgesStorage late(*core);
  PlayerBadgesCodeAdapter codes(late);
  const PELX::BonusCode code{Json::Parse(R"({"core": {"replace": {"badge_list": [
      {"progress": 3}, {"id": "player_total_messages", "progress": 6, "is_delta_progress": true}]}}})")};
  EXPECT_TRUE(codes.ApplyCode(code).HasOtherStuff);
  EXPECT_FALSE(codes.ApplyCode({Json::Parse(R"({"core": 1})")}).HasOtherStuff);
  // The same code again adds its 6 once more, so 12 are there after the connection. The entry
  // without an id adds nothing.
  codes.ApplyCode(code);
  late.OnGameConnected();
  EXPECT_EQ(late.FindBadgeById(kMessages)->CurrentProgressValue, 12);
}

TEST_F(BadgesTest, EveryLevelHasItsPictureAndItsText) {
  Begin();
  const IBadgesStorage& ofClans = *State().Modules().Find<ClanBadgesStorage>();
  for (const IBadgesStorage* storage : {static_cast<const IBadgesStorage*>(&Own()), &ofClans}) {
    for (const auto& badge : storage->GameBadges()) {
      for (int32_t level = 1; level <= badge->MaxLevel(); ++level) {
        SCOPED_TRACE(badge->Id());
        EXPECT_TRUE(storage->BadgeDataContainer().GetSmallIcon(badge->Id(), level, CurrentIcon).Exists());
        // The pattern rejects an empty text, an underscore, as in a key without a translation, and
        // a brace, as in a placeholder left unfilled.
        EXPECT_THAT(storage->GetLocalizedDescription(badge->Id(), CurrentIcon, level),
                    testing::MatchesRegex("[^_{]+"));
      }
    }
  }
  // The levels that the seeded clans hold must have pictures too, which ties the server's seed to
  // the badge configuration.
  for (const auto& clan : services::ClanSeed::Load().clans) {
    for (const auto& [id, level] : clan.badges)
      EXPECT_TRUE(ofClans.BadgeDataContainer().GetLargeIcon(id, level, CurrentIcon).Exists()) << id;
  }
}

}  // namespace
}  // namespace Tovaru::Clans::Badges
