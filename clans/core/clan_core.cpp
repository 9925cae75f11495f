// The life of the core, and how it keeps the state true.
#include "clans/core/clan_core.h"

#include "clans/core/clan_cache.h"
#include "clans/core/extensions.h"
#include "clans/core/modules/global_chat.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/modules/perks.h"
#include "clans/core/modules/pings.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/modules/warehouse.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "engine/core/wait.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/referrals/referrals.h"
#include "framework/ui/panels/core_panel.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::Clans {

using GameCore::Features::Screens::CoreScreens;

ClanCore::ClanCore(ClanFullSettings given, GameServer::GameServerFeature& gameServer)
    : settings(std::move(given)),
      gameServer(gameServer),
      connection(std::make_unique<ServerConnection>(settings)),
      state(gameServer.PlayerCore()) {
  // GoOn may take up a deal that came out of the save and has no caller waiting for it. These
  // callbacks let it end anyway: a purchase goes through EndPurchase with the answer kept in the
  // deal, a friend's reward through TakeFriendsReward.
  state.deals.CloseWith([this](std::string deal) { return CloseDeal(std::move(deal)); });
  state.deals.Handle(DealKind::Purchase, [this](Deal deal) { return EndPurchase(deal, deal.LastAnswer()); });
  state.deals.Handle(DealKind::Friend, [this](Deal deal) { return WithoutResult(TakeFriendsReward(deal)); });
}

// Defined here because the header only declares ServerConnection, and unique_ptr needs the
// complete type to delete it.
ClanCore::~ClanCore() = default;

void ClanCore::Start() {
  CreateModules();
  ConnectScreens();
}

void ClanCore::CreateModules() {
  const ClanModulesConfig& on = Configuration().modulesConfig;
  const ClanExtensions& extensions = The<ClanExtensions>();
  ClanModules& modules = state.modules;
  // Badges and events need their switch and also a factory from the extensions. Without either, no
  // module is added, which is why users of Find check for null.
  if (on.clanBadgesModuleEnable && extensions.clanBadges) modules.Add(extensions.clanBadges(*this));
  if (on.userBadgesModuleEnable && extensions.playerBadges) modules.Add(extensions.playerBadges(*this));
  if (on.stickersModuleEnable) modules.Add(std::make_unique<StickersStorage>(*this));
  if (on.warehouseModuleEnable) modules.Add(std::make_unique<Warehouse>(*this));
  if (on.globalChatModuleEnable) modules.Add(std::make_unique<GlobalChat>(*this));
  if (on.perksModuleEnable) modules.Add(std::make_unique<PerksStorage>(*this));
  // Pings have no switch.
  modules.Add(std::make_unique<PingManager>(*this));
  if (on.eventsModuleEnable && extensions.events) modules.Add(extensions.events(*this));
}

void ClanCore::ConnectWithGame(GameCore::Adapters::IGameAdapter* game,
                               GameCore::Adapters::IAnalyticsAdapter* analytics) {
  // A null game or a second call changes nothing, so the modules hear of one connection and Begin
  // is started at most once.
  if (!game || state.game) return;
  state.game = game;
  state.analytics = analytics;
  state.clanCache = std::make_unique<ClanCache>(*this);
  // Passes a way to ask for the key, not the value it has at this moment.
  connection->PlayerKeyAcquired([game] { return game->PlayerKey(); });
  state.modules.OnGameConnected();
  if (state.Registered()) Begin(lifetime.Token()).Forget();
}

// The server may come later than the player.
engine::Task<> ClanCore::Begin(engine::CancelToken token) {
  constexpr float kSecondsUntilRepeat = 30;
  // Goes round until one initialization succeeds, with a pause after each failure. The token ends
  // the pause, so the loop does not outlast the core's lifetime.
  while (true) {
    const AsyncResult known = co_await FullStateInitialize();
    if (known.Success()) co_return;
    co_await engine::DelayUnscaled(kSecondsUntilRepeat, token);
  }
}

const GameCore::PredefinedIconsContainer& ClanCore::ProfileIcons() const {
  return gameServer.ProfileConfiguration().profileIcons;
}

std::string ClanCore::PlayerId() const { return state.Game() ? state.Game()->PlayerId() : ""; }

// ---- Its panels ----

void ClanCore::ConnectScreens() {
  using namespace GameCore::Features::Screens;
  if (!CoreScreens()) return;
  ClansConnection clans;
  // A question, not a value: the player may register long after the screens were connected.
  clans.isRegistered = [this] { return state.Registered(); };
  clans.landingPanel = Configuration().panels.landing;
  if (Configuration().modulesConfig.globalChatModuleEnable)
    clans.globalChatPanel = Configuration().panels.globalChat;
  clans.injectPanel = [this](CorePanel& panel) {
    DelegateUtils::SafeInvoke(The<ClanExtensions>().injectPanel, panel, *this);
  };
  clans.addFragments = [this](FragmentCatalogue& catalogue) {
    for (const auto& addRows : The<ClanExtensions>().fragments) addRows(catalogue, *this);
  };
  clans.externalFragments = std::make_shared<ClanExternalFragments>(Configuration().externalFragments);
  CoreScreens()->ConnectClans(std::move(clans));
}

void ClanCore::Show() {
  if (auto* screens = CoreScreens()) screens->OpenClans();
}

void ClanCore::Close() {
  if (auto* screens = CoreScreens()) screens->CloseClans();
}

void ClanCore::ShowGlobalChat() {
  if (auto* screens = CoreScreens()) screens->OpenGlobalChat();
}

void ClanCore::ClosePanels(const std::function<bool(const engine::Referable&)>& which) {
  if (auto* screens = CoreScreens()) screens->CloseClanPanels(which);
}

bool ClanCore::IsClansShowed() const { return CoreScreens() && CoreScreens()->IsClansShowed(); }

const engine::Event<bool>& ClanCore::OnClansShowStateChanged() const {
  // The function returns a reference, so it needs an object even without screens; callers can
  // subscribe without a check.
  return CoreScreens() ? CoreScreens()->ClansShowStateChanged() : neverShown;
}

// ---- Validation ----

struct ClanCore::Standing {
  ClanUserAnswer answer;
  ClanPtr clan;
  std::optional<PlayerMainInfo> info;
};

Outcome ClanCore::FullStateInitialize(bool force) {
  // Once initialized, the unforced call is done at once and sends nothing.
  return force || !state.Initialized() ? Validate() : Outcome::Done();
}

Outcome ClanCore::Validate() {
  // The score goes up after the waiting caller has gone on, and its result is dropped. Being
  // Important and not Force, it is skipped when validations follow each other closely.
  return AfterItsCaller(ValidatePlayer(), [this] { UpdateScore(UpdateImportance::Important).Forget(); });
}

Outcome ClanCore::ValidatePlayer() {
  engine::LogInfo("ValidatePlayer");
  const AsyncResult met = co_await state.Game()->MeetServer();
  if (!met.Success()) co_return met;
  AsyncResultOf<Standing> found;
  // Answers from before a join or a leave would undo it. Whoever waits gets those of a new round instead.
  for (int32_t askedAt = -1; askedAt != membership;) {
    askedAt = membership;
    found = co_await AskStanding();
  }
  // Nothing has been written up to here, so a failure leaves the state as it was.
  if (!found.Success()) co_return found;

  state.initialized = state.validated = true;
  RevalidateModules(found.Result.info);
  UpdateFullUserInfo(found.Result.answer, found.Result.clan);
  UpdatePlayerMainInfo(found.Result.info);
  // Has to follow UpdatePlayerMainInfo, which has just stored the newest feed item that the
  // freshly loaded member list belongs to.
  state.membersAsOf = state.lastFeedItemId;
  // Takes up unfinished deals without making the validation wait for them.
  state.deals.GoOn().Forget();
  co_return {};
}

Reply<ClanCore::Standing> ClanCore::AskStanding() {
  const AsyncResultOf<ClanUserAnswer> user = co_await GetClanUser(PlayerId(), PlayerId());
  if (!user.Success()) co_return Failed<Standing>(user);
  const ClanUserAnswer& answer = user.Result;
  // Without a clan there is nothing more to ask. The clan stays null and the info empty, which the
  // updates read as being in no clan.
  if (!answer.user || answer.user->ClanId.empty()) co_return Standing{answer};

  const AsyncResultOf<ClanWithProfiles> loaded = co_await GetClanAndValidateProfiles(answer.user->ClanId);
  if (!loaded.Success()) co_return Failed<Standing>(loaded);
  const AsyncResultOf<PlayerMainInfo> info = co_await AskMainInfo();
  if (!info.Success()) co_return Failed<Standing>(info);
  co_return Standing{answer, loaded.Result.clan, info.Result};
}

Reply<PlayerMainInfo> ClanCore::AskMainInfo() {
  return connection->GetUserMainInfo(PlayerId(), true, state.GlobalChatLastFeedItemId());
}

Outcome ClanCore::ValidateUserInfo() {
  // News asked for before a join or leave is not written, though the caller still gets the outcome
  // of the request.
  const int32_t askedAt = membership;
  const AsyncResultOf<PlayerMainInfo> info = co_await AskMainInfo();
  if (info.Success() && askedAt == membership) {
    RevalidateModules(info.Result);
    UpdatePlayerMainInfo(info.Result);
  }
  co_return info;
}

// The player has just come into this clan.
Outcome ClanCore::LoadFullUserInfo(ClanPtr clan) {
  // Raising the count makes all earlier questions out of date, and the new number shows below
  // whether another join or leave has come in between.
  const int32_t askedAt = ++membership;
  const AsyncResultOf<ClanUserAnswer> user = co_await GetClanUser(PlayerId(), PlayerId());
  if (!user.Success()) co_return user;
  const AsyncResult info = co_await ValidateUserInfo();
  if (info.Success() && askedAt == membership) {
    // If the server knows no user for him, he is in no clan, whatever was joined.
    UpdateFullUserInfo(user.Result, user.Result.user ? clan : nullptr);
    state.membersAsOf = state.lastFeedItemId;
  }
  co_return info;
}

void ClanCore::RevalidateModules(const std::optional<PlayerMainInfo>& info) {
  if (Warehouse* warehouse = state.Warehouse()) {
    // Known gifts are fetched now; otherwise the warehouse asks only when its own interval is
    // over.
    const bool hasGifts = info && info->donationsAmount > 0;
    (hasGifts ? warehouse->ValidateWithServer() : warehouse->TryToValidateWithServer()).Forget();
  }
  if (PerksStorage* perks = state.PerksStorage()) perks->TryToValidateWithServer(false);
}

void ClanCore::UpdateFullUserInfo(ClanUserAnswer answer, ClanPtr clan) {
  // Compares before SetClan replaces the old clan. An unchanged id keeps the count, so a
  // validation running beside this one need not ask again; a changed one, such as after a kick,
  // makes it repeat its round.
  if (ClanId() != (clan ? clan->Id : "")) ++membership;
  state.standing = std::move(answer);
  // He is one record with his entry in the clan's list: whoever loads the clan again learns his new role too.
  if (clan) clan->AddClanUser(state.User());
  // Set last, so whoever reacts to the new clan finds the new standing and the player's entry in
  // the list.
  state.SetClan(std::move(clan));
}

void ClanCore::UpdatePlayerMainInfo(const std::optional<PlayerMainInfo>& given) {
  // Without info the counters are still written, from a default record, while the last feed item
  // and the events keep their values.
  const PlayerMainInfo info = given.value_or(PlayerMainInfo());
  if (auto* events = state.modules.Find<IClanEvents>())
    events->UpdateBattleData(state.User() ? state.User()->BattleId : -1, info.nextBattleTime,
                             info.haveBattle);
  if (given) state.lastFeedItemId = info.lastEntry;
  state.SetGlobalChatUnreadMessageCount(info.globalChatUnread);
  state.SetUnreadMessageCount(info.unread);
  if (given) state.SetEvents(info.events);
  if (PerksStorage* perks = state.PerksStorage()) perks->UpdateActivePerks(info.ActivePerks);
  if (auto* badges = state.modules.Find<IPlayerBadges>()) badges->UpdateBecameModeratorBadgeProgress();
}

// ---- The score ----

Outcome ClanCore::UpdateScore(UpdateImportance importance) {
  const float gap = importance == UpdateImportance::Important ? Params().updateRequestImportantDelay
                                                              : Params().updateRequestDelay;
  // With a gap of 30 seconds, a call 29 seconds after the last is refused and one after exactly 30
  // goes through. The first call has nothing to wait for.
  if (importance != UpdateImportance::Force && lastUpdateTime && gap > double(TotalTime() - *lastUpdateTime))
    co_return Refusal();
  // Noted before the answer, so a failed upload also starts the gap. A call refused above does not
  // prolong it.
  lastUpdateTime = TotalTime();
  if (!IsClanMember(state.Role())) co_return Refusal();

  if (PerksStorage* perks = state.PerksStorage()) perks->ValidateScore();
  GameCore::Adapters::IGameAdapter& game = *state.Game();
  game.UpdateWeeklyScores();
  // A copy, because the player may change clans during the wait. The check after the answer keeps
  // this clan's score out of another one.
  const std::string clanId = ClanId();
  const AsyncResultOf<UpdateScoreAnswer> reply =
      co_await connection->UpdateScore(PlayerId(), clanId, game.Score(), game.Spheres(), game.WeeklySpheres(),
                                       game.GenerateAdditionalScoreData());
  if (reply.Result.scoreUpdated && state.IsUserClan(clanId)) state.Clan()->Score = reply.Result.clanScore;
  co_return reply;
}

// ---- Paying ----

Outcome ClanCore::PrepareHardCurrencySpending(double price, bool preferConfirmation) {
  return GameServer::PrepareSpending(state.Game(), price,
                                     preferConfirmation && Params().purchaseConfirmationEnabled);
}

void ClanCore::SpendHardCurrency(double price, GameCore::Adapters::PlaceOfSpendResources place) {
  state.Game()->SpendHardCurrency(engine::Saturate<int64_t>(price), place);
}

// ---- Deals ----

Reply<Deal> ClanCore::BeginPurchase(double price, GameCore::Adapters::PlaceOfSpendResources place,
                                    bool preferConfirmation, engine::Json order) {
  // These terms are what makes a second try the same order, and EndPurchase reads price and place
  // back from them.
  const engine::Json terms = engine::Json::Object({{"price", price}, {"place", place}, {"order", order}});
  co_await state.deals.GoOn(terms);  // he may owe the price of an earlier one
  // Comes after the wait above, since settling an older deal can lower the balance.
  const AsyncResult canPay = co_await PrepareHardCurrencySpending(price, preferConfirmation);
  if (!canPay.Success()) co_return Failed<Deal>(canPay);
  // Opened only now, so a player who cannot pay or says no leaves no deal behind.
  co_return co_await state.deals.Open(DealKind::Purchase, terms);
}

Outcome ClanCore::EndPurchase(Deal deal, AsyncResult answer) {
  // The function is the payment, and Deals decides from the answer whether to run it. The balance
  // is read at that moment: with a price of 100 and 99 crystals left, the price is owed and taken
  // later. An amount that is no number counts as 0.
  return state.deals.End(deal, std::move(answer), [this, deal] {
    const double price = deal.terms["price"].AsDouble();
    if (price > engine::ParseNumber<double>(state.Game()->CurrencyAmount()).value_or(0))
      return state.deals.Owe(deal);
    SpendHardCurrency(price, GameCore::Adapters::PlaceOfSpendResources(deal.terms["place"].AsInt()));
  });
}

Confirmation ClanCore::CloseDeal(std::string deal) {
  const AsyncResultOf<bool> isMade = co_await connection->CloseDeal(PlayerId(), deal);
  if (MayHaveWorked(isMade)) state.validated = false;  // the next validation goes on with it
  co_return isMade;
}

}  // namespace Tovaru::Clans
