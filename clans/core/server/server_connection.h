#pragma once
#include "clans/core/model/feed.h"
#include "clans/core/results.h"

namespace Tovaru::Clans {

struct ClanFullSettings;

// The clan server, one operation for each command. Every request stands alone: nothing is cached, queued or
// tried again. An id that is "" is missing, and a command that needs it fails with kLocalFailure, unsent.
// commands.cpp says what each one needs and how it is signed. What costs something takes the id of its deal.
class ServerConnection {
 public:
  using Id = std::string;
  explicit ServerConnection(const ClanFullSettings& settings) : settings(settings) {}
  void PlayerKeyAcquired(std::function<std::string()> source) { playerKey = std::move(source); }

  // ---- Clans. What the game adds to a form, `gameData`, stands at its start ----
  Reply<ClanPtr> CreateClan(const ClanEdit& edit, const engine::Json& gameData, Id deal = {});
  Reply<ClanPtr> UpdateClan(const ClanEdit& edit, ClanPtr clan, Id deal = {});  // which takes the answer
  Confirmation DeleteClan(Id clanId, Id playerId);
  Reply<ClanPtr> GetClan(ClanPtr clan);  // which takes the answer
  Reply<ClanPtr> GetClan(Id clanId) { return GetClan(std::make_shared<Clan>(std::move(clanId))); }
  Reply<std::vector<ClanPtr>> GetClans(const std::vector<Id>& clanIds);
  Reply<std::vector<ClanPtr>> SearchClan(const ClanSearch& search, double score, int32_t page);
  Reply<TopResponse> GetRecommendedClans(Id playerId, Id playerClanId, std::string country, double score);
  Reply<TopResponse> GetTimeTop(Id playerClanId, std::string timeType, std::string country, int32_t page);
  // The clan's own, where it has them.
  Reply<std::vector<UserPtr>> GetIncomingPlayers(Id playerId, ClanPtr clan);
  Reply<PlayersClanDataUnion> GetClanShortDataByPlayerIds(const std::vector<Id>& playerIds);

  // ---- Members ----
  Reply<ClanUserAnswer> GetClanUser(Id playerId, Id currentPlayerId);
  Reply<PlayerMainInfo> GetUserMainInfo(Id playerId, bool needTopReward, int64_t globalChatLastMessageId);
  Reply<UpdateScoreAnswer> UpdateScore(Id playerId, Id clanId, double score, int64_t spheres,
                                       int64_t weeklySpheres, const engine::Json& gameData);
  Confirmation JoinToClan(Id playerId, Id clanId, double score, const engine::Json& gameData);
  Confirmation LeaveClan(Id playerId, Id clanId);
  Confirmation KickFromClan(Id playerId, Id moderatorId, Id clanId);
  Confirmation PromoteUser(Id playerId, Id moderatorId, Id clanId);
  Confirmation DemoteUser(Id playerId, Id moderatorId, Id clanId);
  Confirmation SwitchPushes(Id playerId, PushType pushStatus);
  Confirmation SendBadge(Id playerId, Id badgeId, int32_t badgeLevel);
  Confirmation PingPlayer(const PingToSend& ping);

  // ---- Perks ----
  Reply<GetPerksAndSpheresAnswer> GetPerksAndSpheres(Id playerId);
  Reply<LevelUpPerkAnswer> LevelUpPerk(Id playerId, int64_t perkId);
  Confirmation ResetPerks(Id playerId, Id deal = {});
  Reply<std::vector<PlayerPerkInfo>> GetUserPerksInfo(const std::vector<Id>& playerIds);

  // ---- Chats ----
  Reply<ClanChatFeed> GetTimeline(Id playerId, Id clanId, const FeedFilterSet& filters, int32_t page);
  Confirmation PinMessage(Id playerId, Id clanId, int64_t timelineId);
  Confirmation UnpinMessage(Id playerId, Id clanId);
  Confirmation SendMessage(const ChatMessage& message, Id deal = {});
  Confirmation SendSticker(Id playerId, Id stickerId, Id deal = {});
  Reply<GlobalChatFeed> GetGlobalTimeline(Id playerId, int32_t page);
  Reply<GlobalChatFeed> GetRegionTimeline(Id playerId, std::string country, int32_t page);
  Confirmation SendGlobalMessage(const ChatMessage& message, std::string country, Id deal = {});
  Confirmation SendClan(Id playerId, std::string country, std::string message, Id deal = {});

  // ---- Gifts ----
  // With the latest one that he knows of: whoever has made another since only gets that one's answer.
  Reply<MadeRequest> RequestResource(Id playerId, int32_t resourceType, int64_t resourceId, double value,
                                     Id latest = {});
  Reply<ResourceTransition> SendResource(Id playerId, Id requestId, int32_t resourceType, int64_t resourceId,
                                         double value, Id deal = {});
  Reply<std::vector<ClanResourceRequest>> CheckResources(Id playerId);
  Confirmation GrabIncomingDonations(Id playerId, const std::vector<Id>& donationIds, Id deal);

  // Yes: it has been made. With a no it is off, also when its request still arrives.
  Confirmation CloseDeal(Id playerId, Id deal);

  // ---- Events. They know their own records, and get the whole response; Wire helps to read it ----
  Reply<engine::Json> GetBattleInfo(int64_t battleId);
  Reply<std::vector<UserPtr>> GetBattleTopUsers(int64_t battleId);
  Confirmation GrabBattleReward(Id playerId, int64_t battleId);

  Reply<engine::Json> GetVersusEventInfo(Id playerId);
  Reply<engine::Json> VersusEventBattleStart(Id playerId, Id battleId, bool canDecreaseEnergy);
  // Points count from 1 here. A score below 0 is not sent.
  Reply<engine::Json> VersusEventBattleFinish(Id playerId, Id battleId, bool win, int32_t pointId,
                                              int32_t score, Id deal = {});
  Reply<engine::Json> VersusEventBuyEnergy(Id playerId, Id deal = {});
  Confirmation VersusEventGrabReward(Id playerId, Id deal = {});

  Reply<engine::Json> GetEventsInfo(Id playerId);
  Confirmation CheckEventsReward(int32_t eventId, Id playerId);  // yes: it has not been taken yet
  Confirmation SubmitEventsReward(int32_t eventId, Id playerId, Id deal);

 private:
  using Fields = std::initializer_list<std::pair<std::string_view, engine::Json>>;
  Reply<engine::Json> SendForm(std::string_view path, const engine::Json& fields, const engine::Json& start);
  Reply<engine::Json> Send(std::string_view path, Fields fields, const engine::Json& start = {}) {
    return SendForm(path, engine::Json::Object(fields), start);
  }
  Confirmation Confirm(std::string_view path, Fields fields, const engine::Json& start = {});

  const ClanFullSettings& settings;
  std::function<std::string()> playerKey;  // a player may get his key only after the game has started
};

}  // namespace Tovaru::Clans
