#pragma once
#include "clans/core/configuration.h"
#include "clans/core/results.h"
#include "clans/core/state.h"

namespace Tovaru::Referrals {
struct RewardTakeAnswer;
}
namespace Tovaru::GameServer {
class GameServerFeature;
struct UserTopResponse;
}  // namespace Tovaru::GameServer

namespace Tovaru::Clans {

class ServerConnection;

// All that a player can do with clans. Screens read State() and act through these operations, which never
// show anything themselves:
//
//   if (IsModerator(core.State().Role())) result = co_await core.KickFromClan(playerId);
//
// One who may not is refused with kLocalFailure, and nothing is sent; so is a "no" of the server, unless the
// result is a Confirmation. Other failures keep the server's code. All of it needs the game to be connected.
class ClanCore {
 public:
  ClanCore(ClanFullSettings settings, GameServer::GameServerFeature& gameServer);
  ~ClanCore();

  // ---- Its life, as the feature leads it ----
  void Start();  // makes the modules and connects the screens
  void InitState(const engine::Json& saved) { state.FromJson(saved); }
  void ConnectWithGame(GameCore::Adapters::IGameAdapter* game,
                       GameCore::Adapters::IAnalyticsAdapter* analytics);
  engine::Json ToJson() const { return state.ToJson(); }

  const IState& State() const { return state; }
  bool Initialized() const { return state.Initialized(); }
  const ClanFullSettings& FullSettings() const { return settings; }
  const ClansConfiguration& Configuration() const { return settings.configuration; }
  const ClanParams& Params() const { return settings.parameters; }
  const GameCore::PredefinedIconsContainer& ClanIcons() const { return Configuration().clanIcons; }
  const GameCore::PredefinedIconsContainer& ProfileIcons() const;
  bool PushToggleEnabled() const { return Params().enablePushToggle; }
  GameServer::PlayerCore& PlayerCore() const { return state.playerCore; }
  // Modules ask the server themselves.
  ServerConnection& Connection() const { return *connection; }
  std::string PlayerId() const;  // "" before the game has connected

  // ---- Its panels ----
  void Show();
  void Close();
  void ShowGlobalChat();
  bool IsClansShowed() const;
  const engine::Event<bool>& OnClansShowStateChanged() const;
  template <class Panel>
  void CloseAllBesides() {
    ClosePanels([](const engine::Referable& panel) { return !dynamic_cast<const Panel*>(&panel); });
  }

  // ---- Keeping the state true ----
  // Asks where the player stands, then for his clan, its members' profiles and what is new. A failure changes
  // nothing.
  Outcome Validate();
  Outcome FullStateInitialize(bool force = false);  // the same, unless it has been done in this run
  void CheckCounters() { Validate().Forget(); }
  Outcome ValidateUserInfo();  // only what is new

  // One that comes sooner after the last than its importance allows is refused.
  enum class UpdateImportance : int32_t { Default, Important, Force };
  Outcome UpdateScore(UpdateImportance importance = UpdateImportance::Force);

  // Succeeds when the player can pay, if need be after a question or a visit to the shop. It takes nothing:
  // that is for SpendHardCurrency, once he has what he pays for.
  Outcome PrepareHardCurrencySpending(double price, bool preferConfirmation);
  void SpendHardCurrency(double price, GameCore::Adapters::PlaceOfSpendResources place);

  // What the server sells is paid once, whatever becomes of its answer, also when the player tries again with
  // the same order. Its request goes between these two:
  //
  //   const AsyncResultOf<Deal> deal = co_await core.BeginPurchase(price, place, false);
  //   if (!deal.Success()) co_return deal;
  //   const AsyncResult bought = co_await core.EndPurchase(deal.Result, co_await Ask(deal.Result.id));
  Reply<Deal> BeginPurchase(double price, GameCore::Adapters::PlaceOfSpendResources place,
                            bool preferConfirmation, engine::Json order = {});
  Outcome EndPurchase(Deal deal, AsyncResult answer);  // a success: he has it, also when the answer was lost
  GameCore::Deals& Deals() { return state.deals; }     // all with the clan server

  // ---- The player's clan ----
  // For one without a clan; it has a price. Whoever asks while one is being founded waits for that one.
  Outcome CreateClanRequest(ClanEdit edit);
  Outcome UpdateClanRequest(ClanEdit edit);  // for moderators; it has a price
  Outcome JoinClan(ClanPtr clan);            // or applies, when it is not public; it becomes the state's
  Outcome LeaveClan();                       // or withdraws; with the administrator the clan ends
  Outcome DeleteClan();                      // for the administrator
  Outcome SwitchPushes(PushType pushStatus);
  void IntroduceClans() { state.saved.introduced = true; }
  const engine::Event<>& OnJoinClan() const { return joined; }  // after whoever waited for the join

  // For moderators. An applicant is accepted by promoting him, and declined by kicking him.
  Outcome PromotePlayer(std::string playerId);
  Outcome DemotePlayer(std::string playerId);
  Outcome KickFromClan(std::string playerId);
  Reply<std::vector<UserPtr>> GetIncomingPlayers();

  // ---- Any clan, any player. Pages count from 1; a country may be "" ----
  Reply<ClanPtr> GetClan(ClanPtr clan);  // reads it again, into the same object
  struct ClanWithProfiles {
    ClanPtr clan;
    bool validated = false;  // the profiles of its users are in the cache; without them it is still a success
  };
  Reply<ClanWithProfiles> GetClanAndValidateProfiles(ClanPtr clan, bool onlyClanMembers = false);
  Reply<ClanWithProfiles> GetClanAndValidateProfiles(std::string clanId, bool onlyClanMembers = false);
  Outcome LoadPlayersForClanAsync(ClanPtr clan, bool onlyClanMembers);  // their profiles, into the cache
  Outcome LoadPlayersAsync(const std::vector<UserPtr>& users);
  Reply<ClanUserAnswer> GetClanUser(std::string playerId, std::string currentPlayerId);
  Reply<PlayersClanDataUnion> GetClanShortDataByPlayerIds(std::vector<std::string> playerIds);
  Reply<TopResponse> GetRecommendedClans();
  Reply<std::vector<ClanPtr>> SearchClan(ClanSearch search, int32_t page);
  // The period is "all_time", "weekly" or "daily". Every clan or profile of the page has been loaded; one
  // that could not be is left out.
  Reply<TopResponse> GetTimeTop(int32_t page, std::string timeType, std::string country);
  Reply<GameServer::UserTopResponse> GetUsersTop(int32_t page, std::string timeType, std::string country);

  // ---- The chats. StateOutOfDateErrorCode also ends Validated(); a first page counts as read ----
  Reply<ClanChatFeed> GetTimeline(int32_t page, FeedFilterSet filters = {});  // for members
  Confirmation SendMessage(ChatMessage message);                              // for members
  Confirmation SendSticker(std::string stickerId);
  Outcome PinMessage(int64_t timelineId);  // for moderators
  Outcome UnpinMessage();
  Reply<GlobalChatFeed> GetGlobalTimeline(int32_t page);
  Reply<GlobalChatFeed> GetRegionTimeline(int32_t page, std::string country);
  Confirmation SendGlobalChatMessage(std::string country, ChatMessage message);
  Confirmation SendClan(std::string country, std::string message);  // a member's advert for his clan

  // ---- The player himself ----
  Reply<Referrals::RewardTakeAnswer> TakeInviteReward(std::string installationId);  // and pays it
  // This has a price.
  Outcome UpdatePlayerRequest(std::string nickname, std::optional<GameCore::Icon> icon, std::string country);
  static std::string GenerateClanJoinToken(const Clan& clan);

 private:
  std::string ClanId() const { return state.Clan() ? state.Clan()->Id : ""; }
  void CreateModules();
  void ConnectScreens();
  void ClosePanels(const std::function<bool(const engine::Referable&)>& which);

  engine::Task<> Begin(engine::CancelToken token);
  struct Standing;
  Outcome ValidatePlayer();
  Reply<Standing> AskStanding();
  Reply<PlayerMainInfo> AskMainInfo();
  void RevalidateModules(const std::optional<PlayerMainInfo>& info);
  void UpdateFullUserInfo(ClanUserAnswer answer, ClanPtr clan);
  void UpdatePlayerMainInfo(const std::optional<PlayerMainInfo>& info);
  Outcome LoadFullUserInfo(ClanPtr clan);

  Confirmation CloseDeal(std::string deal);
  Outcome Found(ClanEdit edit);
  Outcome ChangeAfter(Outcome earlier, ClanEdit edit);
  Reply<Referrals::RewardTakeAnswer> TakeFriendsReward(Deal deal);
  Outcome Join(ClanPtr clan);
  void SettleIn();
  void ForgetClan(const Clan& clan, bool isDisbanded);
  Reply<bool> IsAcceptedMeanwhile(std::string playerId);
  Outcome AcceptOrPromote(std::string playerId);
  Outcome DeclineOrKick(std::string playerId);
  using MemberCommand = Confirmation (ServerConnection::*)(std::string, std::string, std::string);
  // Without a next role he goes.
  Outcome ManageMember(MemberCommand command, std::string playerId, ClanRole (*nextRole)(ClanRole));
  template <class T>
  Reply<T> AskChat(Reply<T> asking);
  Confirmation Post(std::string words, std::function<Confirmation(std::string deal)> send);

  ClanFullSettings settings;
  GameServer::GameServerFeature& gameServer;
  std::unique_ptr<ServerConnection> connection;
  engine::EventSource<> joined;
  engine::EventSource<bool> neverShown;   // without screens
  std::optional<int64_t> lastUpdateTime;  // of the score
  Outcome founding, changing;
  struct {
    std::string words, deal;
    int64_t time = 0;
  } lostMessage;  // the last one, if it was not answered
  engine::CancelSource lifetime;
  int32_t membership = 0;  // counts joins and leaves: what was asked before one is out of date
  Clans::State state;
};

ClanCore* Core();  // none before the clans' feature has started, or when it is switched off

}  // namespace Tovaru::Clans
