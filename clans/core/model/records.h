#pragma once
#include "clans/core/model/clan.h"
#include "framework/time/moment.h"

// What the clan server answers, apart from clans and chats. Those with a list of fields are read by Wire.

namespace Tovaru::Clans::Model {

// Where a player stands.
struct ClanUserAnswer {
  UserStatus status = UserStatus::NoClan;
  UserPtr user;           // InClan only
  std::string clanTitle;  // of the clan that he was in
  std::string kickerId;   // who kicked him, or disbanded it
  GameCore::Icon clanIcon = GameCore::kDefaultIcon;

  static ClanUserAnswer Read(const engine::Json& response);
};

struct ClanTop {
  int64_t rewardDate = 0;
  int32_t rewardPlace = 0;

  static void Fields(auto& self, auto& field) {
    field("date_reward", self.rewardDate);
    field("place_reward", self.rewardPlace);
  }
};

// What is new for a player in his clan.
struct PlayerMainInfo {
  int64_t lastEntry = 0;  // the newest item of the clan's chat that he was sent
  int64_t unread = 0, globalChatUnread = 0;
  int64_t donationsAmount = 0;  // gifts that wait on the server
  int64_t nextBattleTime = -1;
  bool haveBattle = false;
  std::vector<int64_t> GivenResources;
  std::vector<GamePerk> ActivePerks;
  ClanTop clanTop;
  engine::Json events;  // or null

  static void Fields(auto& self, auto& field) {
    field("last_entry", self.lastEntry);
    field("unread", self.unread);
    field("amount_donations", self.donationsAmount);
    field("next_battle_time", self.nextBattleTime);
    field("have_battle", self.haveBattle);
    field("unread_chat_count", self.globalChatUnread);
    field("given_resources", self.GivenResources);
    field("perks", self.ActivePerks);
    field("top", self.clanTop);
    field("events", self.events);
  }
};

struct UpdateScoreAnswer {
  bool scoreUpdated = false;
  double clanScore = 0;

  static void Fields(auto& self, auto& field) {
    field("score_updated", self.scoreUpdated);
    field("clan_score", self.clanScore);
  }
};

// ---- Perks ----

struct PlayerPerkInfo {
  std::string playerId;
  std::vector<GamePerk> ActivePerks;

  static void Fields(auto& self, auto& field) {
    field("player_id", self.playerId);
    field("perks", self.ActivePerks);
  }
};

struct GetPerksAndSpheresAnswer {
  int32_t availablePerksCount = 0;  // points to spend
  int32_t maxPerkLevel = 0;
  int64_t spheresCount = 0, maxSpheresCount = 0;

  static void Fields(auto& self, auto& field) {
    field("available_perks", self.availablePerksCount);
    field("spheres_count", self.spheresCount);
    field("spheres_for_perk", self.maxSpheresCount);
    field("max_level", self.maxPerkLevel);
  }
};

struct LevelUpPerkAnswer {
  std::vector<GamePerk> ActivePerks;

  static void Fields(auto& self, auto& field) { field("perks", self.ActivePerks); }
};

// ---- Gifts ----

// How far a request has come with a gift.
struct ResourceTransition {
  std::string requestId;  // the one that was given to; the server does not repeat it
  double resourceCollected = 0;
  int32_t transitionPart = 0;

  static void Fields(auto& self, auto& field) {
    field("resource_collected", self.resourceCollected);
    field("part", self.transitionPart);
  }
};

// A gift to the player. The save has it in the same form.
struct IncomingDonation {
  std::string id;
  std::string playerId;  // who gave
  double value = 0;
  int32_t resourceType = 0;
  int64_t resourceId = 0;
  Chronometer::Moment grabTime;  // when it was fetched from the server

  static void Fields(auto& self, auto& field) {
    field("donation_id", self.id);
    field("player_id", self.playerId);
    field("value", self.value);
    field("resource_type", self.resourceType);
    field("resource_id", self.resourceId);
    field("grab_time", self.grabTime);
  }
};

// What the player's asking for gifts has led to.
struct MadeRequest {
  std::string id;
  int64_t age = 0;  // seconds: he may have lost the answer to an earlier one, and gets that again

  static void Fields(auto& self, auto& field) {
    field("request_id", self.id);
    field("age", self.age);
  }
};

// A request of the player, with the gifts that wait on the server.
struct ClanResourceRequest {
  std::string id;  // its key in the answer
  std::string requestId, requesterId, clanId;
  int64_t resourceId = 0;
  double currentValue = 0, value = 0;
  int64_t expireDate = 0;
  std::vector<IncomingDonation> donations;

  static void Fields(auto& self, auto& field) {
    field("request_id", self.requestId);
    field("requester_id", self.requesterId);
    field("clan_id", self.clanId);
    field("resource_id", self.resourceId);
    field("cur_value", self.currentValue);
    field("value", self.value);
    field("expires_in", self.expireDate);
    field("donations", self.donations);
  }
};

// ---- The clans of some players ----

struct ClanData {
  std::string id, title;
  GameCore::Icon icon = GameCore::kDefaultIcon;

  static void Fields(auto& self, auto& field) {
    field("clan_id", self.id);
    field("title", self.title);
    field("icon", self.icon);
  }
};

class PlayersClanDataUnion {
 public:
  static PlayersClanDataUnion Read(const engine::Json& response);
  const ClanData* GetClanDataByPlayerId(const std::string& playerId) const;  // none for one without a clan

 private:
  std::vector<ClanData> clansData;
  std::map<std::string, size_t> indexByPlayerId;
};

// ---- Tops ----

struct CountryTopEntry {
  std::string name;  // its code
  double total = 0;

  friend bool operator<(const CountryTopEntry& a, const CountryTopEntry& b) { return a.total > b.total; }

  static void Fields(auto& self, auto& field) {
    field("country", self.name);
    field("total", self.total);
  }
};

// A page of clans.
struct TopResponse {
  std::vector<ClanPtr> Clans;
  ClanPtr UserClan;                                       // the player's own, or none
  std::optional<std::vector<CountryTopEntry>> countries;  // recommendations bring the top of the countries

  static TopResponse Read(const engine::Json& response);
  // The top of a period. Of its clans only id, TimeTopScore and TimeTopPlace are known.
  static TopResponse ReadTimeTop(const engine::Json& response, const std::string& playerClanId);
};

// ---- Pings ----

struct PingToSend {
  std::string PlayerId;  // who gets it
  std::string SenderId, ClanId;
  std::string PlayerNick, SenderNick, ClanTitle;
};

}  // namespace Tovaru::Clans::Model
