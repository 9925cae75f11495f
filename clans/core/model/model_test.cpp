/*
 * Feeds small JSON texts to the readers of clans, records and chats, and checks the texts that are
 * written about them. The inputs mix kinds and leave members out, so the expected values show what
 * is converted, what is kept and what falls back to a default. Some tests go in steps, where a
 * later expectation rests on the earlier reads.
 */
#include "clans/core/configuration.h"
#include "clans/core/model/feed.h"
#include "clans/core/model/validate_helper.h"
#include "clans/core/model/wire.h"
#include "engine/core/clock.h"

using engine::Json;

namespace Tovaru::Clans {
namespace {

// Joins the ids in list order. As test ids have one letter, "BA" shows order, absence and
// duplicates at once.
std::string Ids(const std::vector<UserPtr>& users) {
  std::string ids;
  for (const UserPtr& user : users) ids += user->Id;
  return ids;
}

TEST(ClanWire, ReadsFlagsInEveryFormThatServersSend) {
  // Text takes its own path: "1" is parsed as a number, "yes" counts because it is neither empty
  // nor "false".
  for (const char* yes : {"true", "1", "-3", R"("1")", R"("TRUE")", R"("yes")"})
    EXPECT_TRUE(Wire::Flag(Json::Parse(yes))) << yes;
  for (const char* no : {"false", "0", R"("0")", R"("FALSE")", R"("")", "null", "[1]"})
    EXPECT_FALSE(Wire::Flag(Json::Parse(no))) << no;
}

TEST(ClanModel, RereadingKeepsWhatIsNotSaid) {
  // The place is 2^53 + 1, which a double cannot hold, so it must be read as a whole number. The
  // id turns from number to text, the score from text to number, and 30.9 loses its fraction.
  const ClanPtr clan = Clan::Read(Json::Parse(R"({"id": 7, "title": "A", "score": "12.5", "max_users": 30.9,
    "place": 9007199254740993, "is_deleted": 1, "icon": {"t": 0, "id": 5}, "perks": [{"perk_id": 1, "level": 2}],
    "clan_members": [{"player_id": "A", "role": 1, "score": 10, "battle_id": 4}]})"));
  EXPECT_EQ(clan->Id, "7");
  EXPECT_EQ(clan->Capacity, 30);
  EXPECT_EQ(clan->WorldPlace, 9007199254740993);
  EXPECT_EQ(clan->Icon.id, 5);

  clan->FromJson(
      Json::Parse(R"({"title": "B", "score": null, "max_users": {}, "clan_members": 5, "perks": "x"})"),
      Json::Parse(R"([{"badge_id": "none", "level": 0}, {"badge_id": "won", "level": 2}])"));
  EXPECT_EQ(clan->Title, "B");
  EXPECT_EQ(clan->Score, 12.5);
  EXPECT_EQ(clan->Capacity, 30);
  EXPECT_EQ(clan->Users().size(), 1u);
  EXPECT_EQ(clan->Perks().size(), 1u);
  // Not everything is kept: the deletion mark and the icon go back to their defaults when an
  // answer leaves them out.
  EXPECT_FALSE(clan->IsDeleted);
  EXPECT_EQ(clan->Icon, GameCore::kDefaultIcon);
  ASSERT_EQ(clan->Badges().size(), 1u);
  EXPECT_EQ(clan->Badges()[0].Id, "won");

  // An empty object keeps the member's score but ends his battle: the id goes from 4 to -1.
  clan->Users()[0]->FromJson(Json::Object());
  EXPECT_EQ(clan->Users()[0]->Score, 10);
  EXPECT_EQ(clan->Users()[0]->BattleId, -1);
}

TEST(ClanModel, MembersStayTheSameObjects) {
  const ClanPtr clan = Clan::Read(Json::Parse(R"({"id": "7", "clan_members": [
    {"player_id": "A", "role": 1, "score": 10}, {"player_id": "B", "role": 3, "score": 20}]})"));
  EXPECT_EQ(Ids(clan->Users()), "BA");
  // Held to compare pointers later: a reread has to fill this object, not replace it.
  const UserPtr a = clan->GetUser("A");
  std::string heard;
  engine::Bag bag;
  bag += clan->OnJoinRequestsCountChanged().Subscribe([&] { heard += "requests "; });
  bag += clan->OnUpdated().Subscribe([&] { heard += "updated "; });

  // Members come as an object with keys this time. B is missing, so he leaves; C has role 0 and
  // counts as a request to join.
  const Json again = Json::Parse(
      R"({"clan_members": {"C": {"player_id": "C", "role": 0}, "A": {"player_id": "A", "score": 30}}})");
  clan->FromJson(again);
  // Reading the same answer twice tells the events apart: the requests go from 0 to 1 only once,
  // but both reads raise an update.
  clan->FromJson(again);
  EXPECT_EQ(Ids(clan->Users()), "AC");
  EXPECT_EQ(clan->GetUser("A"), a);
  EXPECT_EQ(clan->JoinRequests(), 1);
  EXPECT_EQ(heard, "requests updated updated ");
  EXPECT_EQ(clan->GetUserPlace("C"), 2);
  EXPECT_EQ(clan->GetUserPlace("B"), -1);

  // X is of clan 8 and is turned away. C is listed already, and his new score of 40 puts him
  // before A with 30.
  clan->AddClanUser(ClanUser::Read(Json::Parse(R"({"player_id": "X", "clan_id": "8", "role": 1})")));
  clan->AddClanUser(
      ClanUser::Read(Json::Parse(R"({"player_id": "C", "clan_id": "7", "role": 1, "score": 40})")));
  EXPECT_EQ(Ids(clan->Users()), "CA") << "nobody is listed twice, nor one of another clan";
  EXPECT_EQ(clan->Amount, 2);
}

TEST(ClanModel, NearlyEqualBattleScoresGoById) {
  std::vector<UserPtr> users;
  // A, B and C lie within 0.0008 of one another, so their ids decide. By exact score the result
  // would be DBCAE.
  for (auto [id, score] : {std::pair{"C", 5.0004}, {"D", 9.0}, {"A", 5.0}, {"B", 5.0008}, {"E", 1.0}})
    users.push_back(ClanUser::Read(Json::Object({{"player_id", id}, {"battle_score", score}})));
  SortByBattleScore(users);
  EXPECT_EQ(Ids(users), "DABCE");
}

TEST(ClanModel, AFormKnowsWhetherItWasChanged) {
  const ClanPtr clan = Clan::Read(Json::Parse(R"({"title": "Wolves", "join_requirement": 100})"));
  const ClanEdit begun("1", clan.get());
  ClanEdit edit = begun;
  // A difference of 0.0005 is no change to the form, one of 0.002 is.
  edit.JoinRequirement = 100.0005;
  EXPECT_EQ(edit, begun);
  edit.JoinRequirement = 100.002;
  EXPECT_NE(edit, begun);
  // Two Cyrillic letters take four bytes in UTF-8, so counting bytes against a minimum of three
  // would let them pass.
  EXPECT_FALSE(ClanSearch{"аб"}.CanSearch());
  EXPECT_TRUE(ClanSearch{"абв"}.CanSearch());
}

TEST(ClanRecords, AStatusBringsOnlyItsOwnMembers) {
  // The answer is the same but for its state, so a field that stays empty was skipped because of
  // the state.
  auto read = [](int32_t state) {
    return ClanUserAnswer::Read(
        Json::Parse(R"({"clan_user": {"player_id": "1"}, "clan_title": "T", "kicked_by": "2"})")
            .Set("state", state));
  };
  EXPECT_TRUE(read(0).user && read(0).clanTitle.empty());
  EXPECT_TRUE(!read(1).user && read(1).kickerId == "2" && read(1).clanTitle == "T");
  EXPECT_TRUE(read(2).kickerId.empty() && read(2).clanTitle == "T");
  EXPECT_EQ(read(4).kickerId, "2");
  EXPECT_TRUE(read(9).status == UserStatus(9) && read(9).clanTitle.empty());
}

TEST(ClanRecords, ARelationThatLeadsNowhereIsNoClan) {
  // Relations are indexes into a list that has one clan here: 1 is past its end, "x" is no number,
  // and "e" has no relation.
  const auto clans = PlayersClanDataUnion::Read(
      Json::Parse(R"({"clans": [{"clan_id": 4}], "relations": {"a": "0", "b": 1, "c": -1, "d": "x"}})"));
  EXPECT_EQ(clans.GetClanDataByPlayerId("a")->id, "4");
  for (const char* id : {"b", "c", "d", "e"}) EXPECT_EQ(clans.GetClanDataByPlayerId(id), nullptr) << id;
}

TEST(ClanRecords, OnlyAListOfCountriesIsTheirTop) {
  // An empty list still sets the optional.
  EXPECT_TRUE(TopResponse::Read(Json::Parse(R"({"country_top": []})")).countries);
  EXPECT_FALSE(TopResponse::Read(Json::Parse(R"({"country_top": {}})")).countries);
}

TEST(ClanFeeds, ItemsOfTheClansChat) {
  // The closing 5 is no object and is passed over, which leaves four items. The highest id, 12,
  // stands second, so neither end of the list would give it.
  const ClanChatFeed feed = ClanChatFeed::Read(Json::Parse(R"({"sticked": null, "timeline": [
    {"id": 9, "type": 311, "info": {"message": "No", "mentioned_message_id": 0}},
    {"id": 12, "type": 311, "info": {"mentioned_player_id": "2", "mentioned_message": "Yes?"}},
    {"id": 7, "type": 318, "info": {"win": 1, "attacked_hp": 2.5, "player_top": {"a": {}}}},
    {"id": 6, "type": 305, "info": {"request_id": 3, "cur_value": 10}}, 5]})"));
  ASSERT_EQ(feed.FeedItems.size(), 4u);
  EXPECT_FALSE(feed.PinnedItem);
  EXPECT_EQ(feed.HighestId(), 12);
  const auto &deleted = *feed.FeedItems[0], &answer = *feed.FeedItems[1], &fight = *feed.FeedItems[2];
  EXPECT_TRUE(deleted.IsAnswerMessageDeleted() && !deleted.IsAnswerMessage());
  EXPECT_TRUE(answer.IsAnswerMessage() && !answer.IsAnswerMessageDeleted() && !answer.battle);
  EXPECT_TRUE(fight.battle->localPlayerWin && !fight.IsTextMessage() && fight.info.playerScores.empty());
  EXPECT_EQ(fight.battle->enemyPlayerTowerHealth, 2.5f);

  ClanChatFeedInfo& request = feed.FeedItems[3]->info;
  // This request has id 3, so a transition for 4 changes nothing. The next one fits and replaces
  // 10 by 50; it does not add to it.
  request.ApplyTransition({.requestId = "4", .resourceCollected = 50});
  EXPECT_EQ(request.CurrentValue, 10);
  request.ApplyTransition({.requestId = "3", .resourceCollected = 50});
  EXPECT_EQ(request.CurrentValue, 50);
}

TEST(ClanFeeds, ItemsOfTheGlobalChat) {
  // The first clan_id lies inside the message, where it is not read, so that sender has no clan.
  // The advert's icon is a text that itself holds JSON.
  const GlobalChatFeed feed = GlobalChatFeed::Read(Json::Parse(R"({"messages": [
    {"type": 301, "message": {"message": "Hi", "clan_id": 3}},
    {"type": 302, "clan_id": 3, "clan_deleted": 1, "message": {"text": "Join", "icon": "{\"t\":0,\"id\":4}"}}]})"));
  const auto &text = *feed.FeedItems[0], &advert = *feed.FeedItems[1];
  EXPECT_TRUE(text.feedInfo.message == "Hi" && text.feedInfo.clanId == -1 && !text.UserInClan());
  EXPECT_TRUE(advert.feedInfo.message == "Join" && advert.UserInClan() && advert.ClanDeleted);
  EXPECT_EQ(advert.feedInfo.clanIcon.id, 4);
  EXPECT_EQ(advert.feedInfo.clanAmountUsers, -1);
}

TEST(ClanTexts, NamesCountAsTheServerDoes) {
  auto errorOf = [](std::string_view letter, int count) {
    std::string name;
    while (count-- > 0) name += letter;
    return ValidateHelper::GetClanNameValidationError(name);
  };
  EXPECT_EQ(errorOf("я", 2), "CLANS_ERROR_SHORT_CLANNAME");
  // The sum is empty only if all three names are good. Twelve emoji make 24 units, as each takes
  // two in UTF-16; thirteen make 26, one too many.
  EXPECT_EQ(errorOf("я", 3) + errorOf("я", 25) + errorOf("😀", 12), "");
  EXPECT_EQ(errorOf("я", 26), "CLANS_ERROR_LONG_CLANNAME");
  EXPECT_EQ(errorOf("😀", 13), "CLANS_ERROR_LONG_CLANNAME");
}

TEST(ClanTexts, PlacesTagsAndDates) {
  using namespace ValidateHelper;
  EXPECT_EQ(PlaceToString(0) + PlaceToString(1) + PlaceToSlimString(-4), "#?#1?");
  EXPECT_EQ(FormatClanTag("AB") + FormatClanTag("#CD") + FormatClanTag(""), "#AB#CD");
  engine::Context context;
  // The clock is set in milliseconds, the message in seconds. Nine hours west the clock shows
  // 14:13 and the message 13:13 of the same day, so no date is written.
  engine::The<engine::WallClock>().Set(1'700'003'600'000, -9 * 3600);  // 23:13 in Greenwich
  EXPECT_EQ(ToMessageDate(1'700'000'000), "13:13");
}

TEST(ClanParameters, WhatIsOfTheWrongKindIsAbsent) {
  const auto params = engine::Read<ClanParams>(Json::Parse(
      R"({"create_clan_cost": 5, "warehouse": 3, "global_chat": [], "purchase_confirmation_enabled": null})"));
  EXPECT_EQ(params.createClanCost, 5);
  EXPECT_EQ(params.warehouse.resourceDonationMaxCount, 0);
  EXPECT_FALSE(params.purchaseConfirmationEnabled || params.ping.Enabled);
}

}  // namespace
}  // namespace Tovaru::Clans
