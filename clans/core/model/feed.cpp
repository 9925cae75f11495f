/*
 * Turns the server's answers into the pages of both chats. A page's Read passes its list to
 * ReadItems, which calls the Read of the item's own type. An item first takes the fields common to
 * both chats; its type then decides which special parts are read, so the type has to come first.
 */
#include "clans/core/model/feed.h"

#include "clans/core/model/wire.h"

using engine::Json;

namespace Tovaru::Clans::Model {

namespace {

template <class Item>
void ReadItems(const Json& list, Feed<Item>& feed) {
  for (const Json& item : list.AsList()) {
    // Entries that are no objects are skipped, so a page may hold fewer items than the answer.
    if (item.IsObject()) feed.FeedItems.push_back(Item::Read(item));
  }
}

// Reads the advertised clan, which need not be the author's.
void ReadAdvert(const Json& data, GlobalChatFeedInfo& info) {
  Wire::Take(data["text"], info.message);
  Wire::Take(data["clan_id"], info.clanId);
  Wire::Take(data["title"], info.clanTitle);
  Wire::Take(data["icon"], info.clanIcon);
  Wire::Take(data["country"], info.clanCountry);
  Wire::Take(data["amount_users"], info.clanAmountUsers);
  Wire::Take(data["local_place"], info.clanLocalPlace);
  Wire::Take(data["join_requirement"], info.clanJoinRequirement);
}

}  // namespace

// The argument only picks the overload by its type; its value is not used.
engine::NameTable<ClanChatFeedItemType> EnumNames(ClanChatFeedItemType) {
  using enum ClanChatFeedItemType;
  return {{"GlobalMessage", GlobalMessage},
          {"UserKicked", UserKicked},
          {"JoinRequest", JoinRequest},
          {"JoinConfirmed", JoinConfirmed},
          {"ResourceRequest", ResourceRequest},
          {"ClanInTop", ClanInTop},
          {"UserPromoted", UserPromoted},
          {"UserDemoted", UserDemoted},
          {"Message", Message},
          {"UserLeft", UserLeft},
          {"UserAccepted", UserAccepted},
          {"AdministrationMessage", AdministrationMessage},
          {"NewLeader", NewLeader},
          {"RatingRise", RatingRise},
          {"PhotoMessage", PhotoMessage},
          {"PVPBattleMessage", PVPBattleMessage},
          {"StickerMessage", StickerMessage},
          {"SpendPerk", SpendPerk},
          {"SpentPerk", SpentPerk},
          {"PlayerBadge", PlayerBadge},
          {"ClanBadge", ClanBadge}};
}

std::shared_ptr<ClanChatFeedItem> ClanChatFeedItem::Read(const Json& data) {
  auto item = std::make_shared<ClanChatFeedItem>();
  const Json& info = data["info"];
  Wire::Take(data, *item);
  // One "level" in the answer lands in both perkLevel and badgeLevel; the type of the item tells
  // which one matters.
  Wire::Take(info, item->info);
  if (info["player_top"].IsList()) Wire::Take(info["player_top"], item->info.playerScores);
  if (item->FeedType() == ClanChatFeedItemType::PVPBattleMessage) {
    // The report lies in the same object as the other details. For other types `battle` stays
    // empty.
    item->battle = Wire::Read<PVPBattleFeedInfo>(info);
    // Set by hand, since Fields does not name it; only the number 1 is a win.
    item->battle->localPlayerWin = info["win"].AsInt() == 1;
  }
  return item;
}

bool ClanChatFeedItem::TellsOfMembers() const {
  using enum ClanChatFeedItemType;
  constexpr std::array kNews{UserKicked,  JoinRequest, JoinConfirmed, UserPromoted,
                             UserDemoted, UserLeft,    UserAccepted,  NewLeader};
  return std::ranges::find(kNews, FeedType()) != kNews.end();
}

ClanChatFeed ClanChatFeed::Read(const Json& response) {
  ClanChatFeed feed;
  ReadItems(response["timeline"], feed);
  // Without a pinned message PinnedItem stays null. It is kept apart from FeedItems.
  if (response["sticked"].IsObject()) feed.PinnedItem = ClanChatFeedItem::Read(response["sticked"]);
  Wire::Take(response["filtered_count"], feed.NewMessages);
  return feed;
}

std::shared_ptr<GlobalChatFeedItem> GlobalChatFeedItem::Read(const Json& data) {
  auto item = std::make_shared<GlobalChatFeedItem>();
  Wire::Take(data, *item);
  Wire::Take(data["clan_id"], item->clanId);
  Wire::Take(data["clan_title"], item->clanTitle);
  Wire::Take(data["clan_icon"], item->clanIcon);
  item->ClanDeleted = data["clan_deleted"].AsInt() == 1;
  // The text lies one level deeper, in an object that for an advert holds the clan's fields
  // instead.
  if (item->IsTextMessage()) Wire::Take(data["message"]["message"], item->feedInfo.message);
  if (item->FeedType() == GlobalChatFeedItemType::ClanMessage) ReadAdvert(data["message"], item->feedInfo);
  return item;
}

GlobalChatFeed GlobalChatFeed::Read(const Json& response) {
  GlobalChatFeed feed;
  ReadItems(response["messages"], feed);
  return feed;
}

}  // namespace Tovaru::Clans::Model
