#include "clans/events/versus/versus_event.h"

#include "clans/core/badges/player_badges.h"
#include "clans/core/clan_core.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "clans/events/versus/standings.h"
#include "clans/events/versus/versus_alerts.h"
#include "engine/core/wait.h"
#include "foundation/base/guid.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/panels/core_screens.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

using engine::Json;
using GameCore::TQGC;

namespace {

constexpr const char* kVersusTag = "VersusEvent";
constexpr float kSecondsUntilRepeat = 10;

AsyncResult Disabled() {
  constexpr const char* kText = "Event disabled from config!";
  Logger::Log(kVersusTag, kText);
  return Refusal(kText);
}

std::string Worded(const char* pattern, const AsyncResult& failure) {
  return engine::Format(pattern, failure.ErrorCodeOrDefault(), failure.ErrorMessage.value_or(""));
}

}  // namespace

// ---- Its life ----

VersusEvent::~VersusEvent() {
  if (!calendar) return;
  calendar->UnregisterRewardHandler(this);
  calendar->UnregisterRouteHandler(this);
}

void VersusEvent::Initialize(IVersusEventGameModule& module, VersusEventConfig given) {
  game = &module;
  config = std::move(given);
  core.Deals().Handle(DealKind::Prize, [this](Deal deal) { return GoOnWithPrize(std::move(deal)); });
  core.Deals().Handle(DealKind::Battle, [this](Deal deal) { return ReportBattle(std::move(deal)); });
}

void VersusEvent::OnGameConnected() {
  isConnected = true;
  if (!IsAtWork()) return;
  clanChanges = core.State().OnClanChanged().Subscribe([this](const ClanPtr&) { GetMainInfo().Forget(); });
  calendar = FindThe<Calendar>();
  if (calendar) {
    calendar->RegisterRewardHandler(this);
    calendar->RegisterRouteHandler(this);
  }
  generatedEventState = &game->CreateStateInstance();
  generatedEventState->FromJson(generatedEventStateSave);
}

void VersusEvent::ExecuteEvent() {
  if (game) game->OnEventExecuted();
}

Json VersusEvent::ToJson() const {
  Json section = Json::Object({{"state", state.ToJson()}});
  const Json generated =
      game && generatedEventState ? generatedEventState->ToJson() : generatedEventStateSave;
  if (!generated.IsNothing()) section.Set("saveable", generated);
  return section;
}

void VersusEvent::FromJson(const Json& section) {
  if (!section.IsObject()) return;
  generatedEventStateSave = section["saveable"];
  if (section["state"].IsNothing()) return;
  state = VersusEventState::Read(section["state"]);
  if (const Json& claim = section["state"]["open_claim"]; claim.IsObject())
    core.Deals().Add({.kind = DealKind::Prize, .terms = claim});
  stateRead.Raise();
}

std::string VersusEvent::PlayerId() const { return core.State().Game()->PlayerId(); }
std::string VersusEvent::ClanId() const { return core.State().Clan() ? core.State().Clan()->Id : ""; }

// ---- The map ----

void VersusEvent::OpenMap() {
  using namespace GameCore::Features::Screens;
  if (auto* screens = CoreScreens()) screens->OpenFragment(ClanFragmentKind::VersusEventMap);
}

// The calendar lists the wars to an applicant too.
void VersusEvent::OpenEvent(const CalendarItem&) {
  if (IsClanMember(core.State().Role())) return OpenMap();
  GameCore::ShowToast(GameCore::NotificationType::Warning,
                      GameCore::Localize("TQGC_CLAN_VERSUS_MEMBERS_ONLY"));
}

int64_t VersusEvent::TimeLeft() const { return data ? data->EndTime - ActualTime() : 0; }
int64_t VersusEvent::RegenLeft() const {
  return std::max<int64_t>(Energy().EnergyRegenDate, 0) - ActualTime();
}
int32_t VersusEvent::GetCurrentPlaceByClan() const {
  return data ? data->Results.ClansPlaces.Of(ClanId()) : 0;
}

bool VersusEvent::IsOutOfDate() const {
  if (!data || data->BattleFinished) return false;
  return (data->EndTime != -1 && TimeLeft() < 0) || (Energy().EnergyRegenDate >= 0 && RegenLeft() < 0);
}

Outcome VersusEvent::GetMainInfo() {
  if (!IsAtWork()) return Outcome::Done(Disabled());
  if (callers) return callers->Wait();
  Outcome answer = callers.emplace().Wait();
  AnswerCallers().Forget();
  return answer;
}

engine::Task<> VersusEvent::AnswerCallers() {
  AsyncResultOf<VersusDataPtr> loaded;
  // What was asked before a join or a leave is about another clan's map.
  for (std::optional<std::string> askedFor; askedFor != ClanId();) {
    askedFor = ClanId();
    loaded = co_await LoadData();
  }
  AsyncResult result = loaded;
  if (loaded.Success()) result = co_await Publish(loaded.Result);
  std::exchange(callers, std::nullopt)->Complete(result);  // whoever asks again now gets a request of his own
  if (result.Success()) InvokeEventStateChanged();
}

Reply<Json> VersusEvent::AskInfo() {
  for (int32_t repeats = 0;; ++repeats) {
    const AsyncResultOf<Json> reply = co_await core.Connection().GetVersusEventInfo(PlayerId());
    if (reply.Success()) co_return reply;
    if (repeats < config.RepeatCounter) continue;
    engine::LogInfo(Worded("GetMainInfo FAIL {0} {1}", reply));
    co_return reply;
  }
}

Reply<VersusDataPtr> VersusEvent::LoadData() {
  const AsyncResultOf<Json> reply = co_await AskInfo();
  if (!reply.Success()) co_return Failed<VersusDataPtr>(reply);
  // Taken for a new map, it would lift all locks.
  if (!reply.Result["info"].IsObject()) co_return Failed<VersusDataPtr>(Refusal("Parse server answer error"));
  VersusEventData next = VersusEventData::Read(reply.Result["info"]);

  const auto& gameServer = The<GameServer::GameServerFeature>().Connection();
  const auto askingPlayers = gameServer.GetPlayersByIds(next.UserTotalPoints.Ids());
  const auto askingClans =
      core.Connection().GetClans((next.BattleFinished ? next.Results : next.Points).ClansTotalPoints.Ids());
  const auto players = co_await askingPlayers;
  if (!players.Success()) co_return Failed<VersusDataPtr>(players);
  const auto clans = co_await askingClans;
  if (!clans.Success()) co_return Failed<VersusDataPtr>(clans);
  next.PlayerList = players.Result;
  next.SetClans(clans.Result, ClanId());
  co_return VersusDataPtr(std::make_shared<VersusEventData>(std::move(next)));
}

Outcome VersusEvent::Publish(VersusDataPtr next) {
  if (next->EndTime != state.Info.EndDate) {
    if (!game) co_return Refusal();
    const auto generated = co_await game->GenerateEvent();
    if (!generated.Success()) co_return generated;
    generatedEventState = generated.Result;
    state.Info = {.EndDate = next->EndTime};
    for (const int32_t id : views.mapPointIds) state.Info.BattleDelayTimerList[id] = 0;
  }
  if (next->Energy) state.EnergyState = *next->Energy;
  data = std::move(next);
  co_return {};
}

// ---- Battles ----

int64_t VersusEvent::LockLeft(int32_t pointId) const {
  const auto& locks = state.Info.BattleDelayTimerList;
  const auto lock = locks.find(pointId);
  return lock == locks.end() ? 0 : std::max<int64_t>(0, lock->second - TotalTime());
}

Outcome VersusEvent::StartBattle(int32_t pointId, Block<> onEnd, bool canDecreaseEnergy) {
  if (!IsAtWork()) co_return Disabled();
  if (loadBattle) co_return Refusal();  // it would cost energy, and find the field taken
  loadBattle = true;
  // The server knows it again, and takes no second energy.
  const std::string unanswered = state.Info.UnansweredBattle;
  const std::string battleId = unanswered.empty() ? GuidUtils::Generate() : unanswered;
  const AsyncResult reply =
      co_await core.Connection().VersusEventBattleStart(PlayerId(), battleId, canDecreaseEnergy);
  loadBattle = false;
  state.Info.UnansweredBattle = MayHaveWorked(reply) ? battleId : "";
  if (!reply.Success()) {
    Logger::Log(kVersusTag, Worded("Event Fail with code {0}. {1}", reply));
    co_return reply;
  }
  battleStarted = true;
  endBattle = std::move(onEnd);
  if (game) game->TryStartBattle(pointId, battleId, generatedEventState);
  co_return {};
}

engine::Task<> VersusEvent::SendBattleFinished(int32_t pointId, std::string battleId, bool win,
                                               int32_t score) {
  if (!IsAtWork()) co_return void(Disabled());
  if (!EventInProcess()) co_return;
  if (win) state.Info.BattleDelayTimerList[pointId] = TotalTime() + config.BattleDelayTimer;
  const Deal deal = co_await core.Deals().Open(
      DealKind::Battle,
      Json::Object({{"battle", battleId}, {"point", pointId}, {"is_won", win}, {"score", score}}));
  AsyncResult told = co_await ReportBattle(deal);
  for (int32_t repeats = 0; MayHaveWorked(told) && repeats < config.RepeatCounter && EventInProcess();
       ++repeats) {
    co_await engine::DelayUnscaled(kSecondsUntilRepeat);
    told = co_await ReportBattle(deal);
  }
}

Outcome VersusEvent::ReportBattle(Deal deal) {
  const int32_t point = deal.terms["point"].AsInt();
  const bool isWon = deal.terms["is_won"].AsBool();
  const AsyncResultOf<Json> reply = co_await core.Connection().VersusEventBattleFinish(
      PlayerId(), deal.terms["battle"].Text(), isWon, point, deal.terms["score"].AsInt(), deal.id);
  if (!reply.Success()) engine::LogInfo(Worded("BattleWin FAIL {0} {1}", reply));
  if (MayHaveWorked(reply)) co_return core.Deals().Leave(deal, reply);
  co_return core.Deals().Settle(deal, reply, [&] {
    state.Info.LastAttackedPointStatus = {point, isWon};
    state.Info.NeedToShowStars = isWon;
    TakeEnergy(reply.Result);
    core.CheckCounters();
  });
}

Outcome VersusEvent::ConfirmBattleEnd() {
  battleStarted = false;
  DelegateUtils::SafeInvoke(std::exchange(endBattle, {}));
  const AsyncResult result = co_await GetMainInfo();
  if (result.Success() && game) game->BattleEndConfirmSuccess(*data);
  co_return result;
}

// ---- Energy ----

void VersusEvent::TakeEnergy(const Json& response) {
  if (response["energy"].IsObject()) state.EnergyState = VersusEventEnergyData::Read(response["energy"]);
  InvokeEventStateChanged();
}

double VersusEvent::GetEnergyResetPriceById(int32_t index) const {
  if (EnergyRestoreCount() == 0) return 0;
  return config.TimeEnergyRestorePrices[size_t(std::clamp(index, 0, EnergyRestoreCount() - 1))];
}

Outcome VersusEvent::BuyFullEnergy(double price) {
  if (!IsAtWork()) co_return Disabled();
  const AsyncResultOf<Deal> deal =
      co_await core.BeginPurchase(price, GameCore::Adapters::PlaceOfSpendResources::VersusEvent, false);
  if (!deal.Success()) co_return deal;
  const AsyncResultOf<Json> reply =
      co_await core.Connection().VersusEventBuyEnergy(PlayerId(), deal.Result.id);
  if (reply.Success()) TakeEnergy(reply.Result);
  const AsyncResult bought = co_await core.EndPurchase(deal.Result, reply);
  if (!bought.Success()) co_return Refusal();
  if (!reply.Success()) co_await GetMainInfo();
  co_return {};
}

Outcome VersusEvent::PurchaseEnergy(int32_t index) {
  // Its alert can be closed and opened again meanwhile, and would offer the same refill.
  if (std::exchange(isPurchasing, true)) co_return Refusal();
  AsyncResult result = co_await GetMainInfo();
  if (result.Success() && Energy().BuysLeft != 0)
    result = co_await BuyFullEnergy(GetEnergyResetPriceById(index));
  if (!result.Success()) engine::LogInfo(Worded("Fail Buy Energy {0} {1}", result));
  isPurchasing = false;
  co_return result;
}

// ---- The prize ----

Reply<bool> VersusEvent::GetReward(Block<> onTaken) {
  if (!IsAtWork()) co_return Failed<bool>(Disabled());
  if (!data) co_return Failed<bool>();
  // The last claim ends the map: by the time of the answer, the data may be those of the next one.
  const VersusDataPtr map = data;
  const Deal deal = co_await core.Deals().Open(
      DealKind::Prize, Json::Object({{"end_date", map->EndTime}, {"place", GetCurrentPlaceByClan()}}));
  const AsyncResultOf<bool> reply = co_await core.Connection().VersusEventGrabReward(PlayerId(), deal.id);
  if (!reply.Success()) Logger::Log("VersusEventManager", Worded("GetReward c {0} m {1}", reply));
  bool isPaid = false;
  const AsyncResult taken = co_await core.EndDeal(
      deal, OnlyYes(reply), [&] { isPaid = PayPrize(deal.terms, map.get(), std::move(onTaken)); });
  if (!taken.Success()) co_return Failed<bool>(taken);
  co_return isPaid;
}

Outcome VersusEvent::GoOnWithPrize(Deal deal) {
  const VersusDataPtr map = data && Json(data->EndTime) == deal.terms["end_date"] ? data : nullptr;
  // One without an id comes from an earlier version. It was there to be taken; nobody can be asked more.
  const AsyncResult answer = deal.id.empty() ? AsyncResult() : NoAnswer();
  return core.EndDeal(deal, answer, [this, deal, map] { PayPrize(deal.terms, map.get(), {}); });
}

// The calendar may have paid it.
bool VersusEvent::PayPrize(const Json& terms, const VersusEventData* map, Block<> onTaken) {
  const int64_t endDate = terms["end_date"].AsLong();
  bool isPaid = false;
  if (!IsRewardTaken(endDate)) {
    if (calendar) calendar->SetRewardTaken({.endDate = endDate});
    isPaid = AwardPrize(terms["place"].AsInt(), std::move(onTaken));
    CountForBadges(map);
  }
  GetMainInfo().Forget();
  return isPaid;
}

void VersusEvent::TakeEventReward(const CalendarItem& item, Block<> onGranted) {
  AwardPrize(item.place, {});
  CountForBadges(data && data->EndTime == item.endDate ? data.get() : nullptr);
  DelegateUtils::SafeInvoke(onGranted);  // which saves
  GetMainInfo().Forget();
}

// The alerts of badges queue behind the chest.
bool VersusEvent::AwardPrize(int32_t place, Block<> onTaken) {
  const VersusChest* chest = game ? game->GetChestByPlace(place) : nullptr;
  if (!chest) return false;
  const auto alert = std::make_shared<VersusEventChestAlert>(
      *chest, [onTaken = std::move(onTaken)] { DelegateUtils::SafeInvoke(onTaken); });
  alert->ShowPaid = game->ApplyReward(alert->ChestEntity);
  if (auto* alerts = FindThe<GameCore::Features::Alerts::AlertsFeature>()) alerts->AddAlert(alert);
  return true;
}

// Who was best on an earlier map is not known any more.
void VersusEvent::CountForBadges(const VersusEventData* map) const {
  auto* badges = core.State().Modules().Find<Badges::PlayerBadgesStorage>();
  if (!badges) return;
  badges->IncrementEventsEnterProgress();
  const std::vector<Leader> leaders = map ? LeadersOf(*map) : std::vector<Leader>();
  const auto isPlayerAndBest = [&](const Leader& each) {
    return each.player->Id == PlayerId() && each.stars == leaders.front().stars;
  };
  if (std::ranges::any_of(leaders, isPlayerAndBest)) badges->IncrementEventTopProgress();
}

}  // namespace Tovaru::Clans
