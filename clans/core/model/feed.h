#pragma once
#include "clans/core/model/records.h"

// The pages of both chats. A page is made anew from each answer and belongs to whoever asked for it.

namespace Tovaru::Clans::Model {

enum class ClanChatFeedItemType : int32_t {
  GlobalMessage = 301,
  UserKicked = 302,
  JoinRequest = 303,
  JoinConfirmed = 304,
  ResourceRequest = 305,
  ClanInTop = 308,
  UserPromoted = 309,
  UserDemoted = 310,
  Message = 311,
  UserLeft = 312,
  UserAccepted = 313,
  AdministrationMessage = 314,
  NewLeader = 315,
  RatingRise = 316,
  PhotoMessage = 317,
  PVPBattleMessage = 318,
  StickerMessage = 319,
  SpendPerk = 320,
  SpentPerk = 321,
  PlayerBadge = 322,
  ClanBadge = 323,
};
engine::NameTable<ClanChatFeedItemType> EnumNames(ClanChatFeedItemType);  // spelled as above

enum class GlobalChatFeedItemType : int32_t {
  GlobalMessage = 301,
  ClanMessage = 302,  // an advert for a clan
};

// What the items of both chats have in common.
struct FeedItem {
  virtual ~FeedItem() = default;

  int64_t id = 0;
  std::string playerId;  // its author
  int64_t date = 0;      // Unix seconds
  int32_t type = 0;      // one number means different things in the two chats; it may also be unknown

  virtual bool IsTextMessage() const = 0;
  virtual bool IsCanAnswerOnMessage() const { return false; }
  virtual bool IsAnswerMessage() const { return false; }
  virtual bool IsAnswerMessageDeleted() const { return false; }

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("player_id", self.playerId);
    field("date", self.date);
    field("type", self.type);
  }
};

template <class Item>
struct Feed {
  std::vector<std::shared_ptr<Item>> FeedItems;  // the newest first

  void RemoveItem(const FeedItem* item) {
    std::erase_if(FeedItems, [item](auto& each) { return each.get() == item; });
  }
  int64_t HighestId() const {  // 0 for an empty page
    int64_t highest = 0;
    for (const auto& item : FeedItems) highest = std::max(highest, item->id);
    return highest;
  }
};

// ---- The chat of a clan ----

struct PlayerScore {
  std::string id;
  double score = 0;

  static void Fields(auto& self, auto& field) {
    field("player_id", self.id);
    field("score", self.score);
  }
};

// Each type of item fills the members that it needs.
struct ClanChatFeedInfo {
  std::string message;
  std::string moderatorId;  // who accepted, kicked, promoted or demoted

  std::string mentionedPlayerId, mentionedMessage;  // what a text answers
  int64_t mentionedMessageId = -1;                  // 0: that message has been deleted

  std::string requestId;
  int32_t resourceType = 0;
  int64_t resourceId = 0;
  double value = 0, CurrentValue = 0;  // asked for, and collected so far

  int64_t place = 0, daysRemain = 0;
  std::vector<PlayerScore> playerScores;
  std::string stickerId;
  int64_t perkId = 0, availablePoints = 0;
  int32_t perkLevel = 0;
  std::string badgeId;
  int32_t badgeLevel = 0;

  void ApplyTransition(const ResourceTransition& transition) {
    if (transition.requestId == requestId) CurrentValue = transition.resourceCollected;
  }

  static void Fields(auto& self, auto& field) {
    field("message", self.message);
    field("admin_id", self.moderatorId);
    field("mentioned_player_id", self.mentionedPlayerId);
    field("mentioned_message_id", self.mentionedMessageId);
    field("mentioned_message", self.mentionedMessage);
    field("request_id", self.requestId);
    field("resource_type", self.resourceType);
    field("resource_id", self.resourceId);
    field("value", self.value);
    field("cur_value", self.CurrentValue);
    field("place", self.place);
    field("days_remain", self.daysRemain);
    field("sticker_id", self.stickerId);
    field("perk_id", self.perkId);
    field("points", self.availablePoints);
    field("level", self.perkLevel);
    field("badge_id", self.badgeId);
    field("level", self.badgeLevel);
  }
};

// The report of a fight between two players; the local one is the item's author.
struct PVPBattleFeedInfo {
  bool localPlayerWin = false;
  int32_t localPlayerTowerLevel = 0, enemyPlayerTowerLevel = 0;
  float localPlayerTowerHealth = 0, localPlayerMaxTowerHealth = 0;
  std::string enemyPlayerId;
  float enemyPlayerTowerHealth = 0, enemyPlayerMaxTowerHealth = 0;

  static void Fields(auto& self, auto& field) {
    field("player_tower", self.localPlayerTowerLevel);
    field("player_hp", self.localPlayerTowerHealth);
    field("player_max_hp", self.localPlayerMaxTowerHealth);
    field("attacked_id", self.enemyPlayerId);
    field("attacked_tower", self.enemyPlayerTowerLevel);
    field("attacked_hp", self.enemyPlayerTowerHealth);
    field("attacked_max_hp", self.enemyPlayerMaxTowerHealth);
  }
};

struct ClanChatFeedItem final : FeedItem {
  ClanChatFeedInfo info;
  std::optional<PVPBattleFeedInfo> battle;  // of a PVPBattleMessage

  static std::shared_ptr<ClanChatFeedItem> Read(const engine::Json& data);
  ClanChatFeedItemType FeedType() const { return ClanChatFeedItemType(type); }
  bool TellsOfMembers() const;  // somebody has come, gone or got another role
  bool IsTextMessage() const override { return FeedType() == ClanChatFeedItemType::Message; }
  bool IsCanAnswerOnMessage() const override { return IsTextMessage(); }
  bool IsAnswerMessage() const override {
    return !info.mentionedMessage.empty() && !info.mentionedPlayerId.empty();
  }
  bool IsAnswerMessageDeleted() const override { return info.mentionedMessageId == 0; }
};

struct ClanChatFeed : Feed<ClanChatFeedItem> {
  std::shared_ptr<ClanChatFeedItem> PinnedItem;  // or none
  int32_t NewMessages = 0;

  static ClanChatFeed Read(const engine::Json& response);
};

// Which items of a type the server sends: 0 none, 1 the player's own.
struct FeedFilter {
  ClanChatFeedItemType ItemType{};
  int32_t Status = 0;
};
using FeedFilterSet = std::vector<FeedFilter>;

// ---- The global chat ----

struct GlobalChatFeedInfo {
  std::string message;

  // The clan of an advert.
  int64_t clanId = -1;
  std::string clanTitle, clanCountry;
  GameCore::Icon clanIcon = GameCore::kDefaultIcon;
  int32_t clanAmountUsers = -1, clanLocalPlace = -1;
  int64_t clanJoinRequirement = -1;
};

struct GlobalChatFeedItem final : FeedItem {
  // The clan of its author.
  int64_t clanId = -1;
  std::string clanTitle;
  GameCore::Icon clanIcon = GameCore::kDefaultIcon;
  bool ClanDeleted = false;

  GlobalChatFeedInfo feedInfo;

  static std::shared_ptr<GlobalChatFeedItem> Read(const engine::Json& data);
  GlobalChatFeedItemType FeedType() const { return GlobalChatFeedItemType(type); }
  bool IsTextMessage() const override { return FeedType() == GlobalChatFeedItemType::GlobalMessage; }
  bool UserInClan() const { return clanId != -1; }
};

struct GlobalChatFeed : Feed<GlobalChatFeedItem> {
  static GlobalChatFeed Read(const engine::Json& response);
};

// ---- What the player writes ----

// The message that he is answering.
struct MentionedPlayer {
  std::string Id;
  int64_t MessageId = 0;
  std::string Nickname;
};

struct ChatMessage {
  std::string Message;
  std::string MentionedPlayerId;  // "" when it answers nobody
  int64_t MentionedMessageId = 0;
  std::string SenderId, SenderNickname;  // the core fills these in

  bool HasMessage() const { return !Message.empty(); }
  bool HasMention() const { return !MentionedPlayerId.empty(); }
};

}  // namespace Tovaru::Clans::Model
