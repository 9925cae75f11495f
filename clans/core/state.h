#pragma once
#include "clans/core/model/records.h"
#include "clans/core/modules/clan_module.h"
#include "foundation/adapters/analytics_service.h"
#include "foundation/adapters/game_adapter.h"
#include "framework/save/deals.h"

namespace Tovaru::GameServer {
class PlayerCore;
class PlayerProfileCache;
}  // namespace Tovaru::GameServer

namespace Tovaru::Clans {

class ClanCache;
class GlobalChat;
class PerksStorage;
class PingManager;
class StickersStorage;
class Warehouse;

namespace DealKind {  // they stand in players' saves
constexpr const char *Purchase = "purchase", *Friend = "friend", *Gift = "gift", *Fetching = "fetching",
                     *Prize = "prize", *Battle = "battle";
}

// What is known of the player and his clan, as everybody may read it. Only the core changes it.
class IState {
 public:
  bool Registered() const;                                   // he has a profile that others see
  bool Initialized() const { return initialized; }           // the server has been heard in this run
  bool Validated() const { return validated; }               // and nothing has shown this to be out of date
  bool ClansIntroduced() const { return saved.introduced; }  // he has been shown what clans there are

  Model::UserStatus UserStatus() const { return standing.status; }
  const UserPtr& User() const { return standing.user; }  // or none
  const ClanPtr& Clan() const { return clan; }           // or none; every validation brings a new object
  // Of the clan that he is in no longer.
  const std::string& KickerId() const { return standing.kickerId; }  // his own when he disbanded it
  const std::string& ClanTitle() const { return standing.clanTitle; }
  GameCore::Icon ClanIcon() const { return standing.clanIcon; }

  // Also true of an applicant. Whether he is a member, IsClanMember(Role()) says.
  bool IsUserInClan() const { return standing.status == Model::UserStatus::InClan && standing.user && clan; }
  ClanRole Role() const { return IsUserInClan() ? standing.user->Role : ClanRole::None; }
  bool IsUserClan(const std::string& clanId) const { return clan && clan->Id == clanId; }
  bool IsUserClan(const Model::Clan* other) const { return other && IsUserClan(other->Id); }
  bool IsCurrentUser(const ClanUser* other) const { return other && User() && User()->Id == other->Id; }

  int32_t JoinRequestsCount() const { return IsModerator(Role()) ? clan->JoinRequests() : 0; }
  PushType PushesStatus() const { return saved.pushesStatus; }  // his choice, which outlasts a clan
  int64_t LastFeedItemId() const { return lastFeedItemId; }     // the newest known item of the clan's chat
  int64_t UnreadMessageCount() const { return unreadMessageCount; }
  int64_t GlobalChatLastFeedItemId() const { return saved.globalChatLastFeedItemId; }
  int64_t GlobalChatUnreadMessageCount() const { return saved.globalChatUnreadMessageCount; }
  const engine::Json& Events() const { return events; }  // what the server last said of them, or null

  // ---- None before the game has connected; analytics may be none later too ----
  GameCore::Adapters::IGameAdapter* Game() const { return game; }
  GameCore::Adapters::IAnalyticsAdapter* Analytics() const { return analytics; }
  GameServer::PlayerProfileCache* ProfileCache() const;
  Clans::ClanCache* ClanCache() const { return clanCache.get(); }

  // ---- Modules. One that is switched off is none; Modules().Find<T>() finds any ----
  const ClanModules& Modules() const { return modules; }
  Clans::StickersStorage* StickersStorage() const;
  Clans::Warehouse* Warehouse() const;
  Clans::GlobalChat* GlobalChat() const;
  Clans::PerksStorage* PerksStorage() const;
  Clans::PingManager& PingManager() const;

  // At the end of a validation they come in this order, and whoever waited for it goes on after them.
  // The first is for moderators, and for one who no longer is one.
  const engine::Event<>& OnJoinRequestsCountChanged() const { return joinRequestsChanged; }
  const engine::Event<const ClanPtr&>& OnClanChanged() const { return clanChanged; }  // also to the same one
  const engine::Event<>& OnGlobalChatNewMessagesCountChanged() const { return globalUnreadChanged; }
  const engine::Event<>& OnNewMessagesCountChanged() const { return unreadChanged; }
  const engine::Event<const engine::Json&>& OnEventsUpdated() const { return eventsUpdated; }

  // He has promoted, demoted or kicked somebody.
  const engine::Event<>& OnUserPerformImportantAction() const { return importantAction; }
  const engine::Event<>& OnUserRegistered() const;

 protected:
  explicit IState(GameServer::PlayerCore& playerCore);
  ~IState();

  // Everything else is asked of the server at each start.
  struct Saved {
    bool registered = false;
    bool introduced = false;
    PushType pushesStatus = PushType::Disabled;
    int32_t clanChatMessagesCount = 0;  // that he has sent
    int64_t globalChatLastFeedItemId = 0;
    int64_t globalChatUnreadMessageCount = 0;

    static void Fields(auto& self, auto& field) {
      field("rgstrd", self.registered);
      field("clnsIntrdcd", self.introduced);
      field("pshs_enbld", self.pushesStatus);
      field("cln_cht_mssgs_cnt", self.clanChatMessagesCount);
      field("lst_msg_id", self.globalChatLastFeedItemId);
      field("lst_msg_count", self.globalChatUnreadMessageCount);
    }
  } saved;

  GameServer::PlayerCore& playerCore;
  bool initialized = false, validated = false;
  ClanUserAnswer standing;
  ClanPtr clan;
  int64_t lastFeedItemId = 0, unreadMessageCount = 0;
  int64_t membersAsOf = 0;  // the newest item of the clan's chat when the clan was read
  engine::Json events;

  GameCore::Adapters::IGameAdapter* game = nullptr;
  GameCore::Adapters::IAnalyticsAdapter* analytics = nullptr;
  std::unique_ptr<Clans::ClanCache> clanCache;

  engine::EventSource<> joinRequestsChanged, globalUnreadChanged, unreadChanged, importantAction;
  engine::EventSource<const ClanPtr&> clanChanged;
  engine::EventSource<const engine::Json&> eventsUpdated;
  ClanModules modules;
};

// The same for the core, which writes it.
class State final : public IState {
  friend class ClanCore;
  explicit State(GameServer::PlayerCore& playerCore) : IState(playerCore) {}

  void SetClan(ClanPtr next);
  void SetUnreadMessageCount(int64_t count);
  void SetGlobalChatUnreadMessageCount(int64_t count);
  void SetEvents(engine::Json next);

  engine::Json ToJson() const;
  void FromJson(const engine::Json& section);  // what is missing stays as it is

  GameCore::Deals deals;
  engine::Bag clanUpdates;
  int32_t joinRequestsTold = 0;
};

}  // namespace Tovaru::Clans
