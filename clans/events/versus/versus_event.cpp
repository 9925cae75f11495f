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
#include "framework/save/save_feature.h"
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

void SavePrize() {
  using namespace GameCore::Features::Save;
  if (auto* saves = TQGC::GetFeature<SaveFeature>()) saves->Provider()->Save(SavePriority::Important);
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
}

void VersusEvent::OnGameConnected() {
  isConnected = true;
  if (!IsAtWork()) return;
  clanChanges = core.State().OnClanChanged().Subscribe([this](const ClanPtr&) { GetMainInfo().Forget(); });
  calendar = TQGC::GetFeature<Calendar>();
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

  const auto& gameServer = TQGC::GetFeature<GameServer::GameServerFeature>()->Connection();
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
  return lock == locks.end() ? 0 : std::max(lock->second, ActualTime()) - ActualTime();
}

Outcome VersusEvent::StartBattle(int32_t pointId, Block<> onEnd, bool canDecreaseEnergy) {
  if (!IsAtWork()) co_return Disabled();
  if (loadBattle) co_return Refusal();  // it would cost energy, and find the field taken
  loadBattle = true;
  const std::string battleId = GuidUtils::Generate();
  const AsyncResult reply =
      co_await core.Connection().VersusEventBattleStart(PlayerId(), battleId, canDecreaseEnergy);
  loadBattle = false;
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
  if (win) state.Info.BattleDelayTimerList[pointId] = ActualTime() + config.BattleDelayTimer;
  const auto send = [&] {
    return core.Connection().VersusEventBattleFinish(PlayerId(), battleId, win, pointId, score);
  };
  AsyncResultOf<Json> reply = co_await send();
  // Without it the stars are lost, and the server counts a battle only once.
  int32_t repeats = 0;
  for (; !reply.Success() && repeats < config.RepeatCounter && EventInProcess(); ++repeats) {
    co_await engine::DelayUnscaled(kSecondsUntilRepeat);
    reply = co_await send();
  }
  if (repeats > 0) GetMainInfo().Forget();  // the map may have been loaded without these stars
  if (!reply.Success()) co_return engine::LogInfo(Worded("BattleWin FAIL {0} {1}", reply));
  state.Info.LastAttackedPointStatus = {pointId, win};
  state.Info.NeedToShowStars = win;
  TakeEnergy(reply.Result);
  core.CheckCounters();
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

Outcome VersusEvent::BuyFullEnergy() {
  if (!IsAtWork()) co_return Disabled();
  const AsyncResultOf<Json> reply = co_await core.Connection().VersusEventBuyEnergy(PlayerId());
  if (!reply.Success()) co_return Refusal();
  TakeEnergy(reply.Result);
  co_return {};
}

Outcome VersusEvent::PurchaseEnergy(int32_t index) {
  // Its alert can be closed and opened again meanwhile, and would offer the same refill.
  if (std::exchange(isPurchasing, true)) co_return Refusal();
  const double price = GetEnergyResetPriceById(index);
  AsyncResult result = co_await GetMainInfo();
  if (result.Success() && Energy().BuysLeft != 0) {
    result = co_await core.PrepareHardCurrencySpending(price, false);
    if (result.Success()) result = co_await BuyFullEnergy();
    if (result.Success())
      core.SpendHardCurrency(price, GameCore::Adapters::PlaceOfSpendResources::VersusEvent);
  }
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
  const VersusClaim claim{map->EndTime, GetCurrentPlaceByClan()};
  // The server gives a prize only once, and its answer may never arrive.
  const bool opensClaim = map->IsRewardWaiting() && state.OpenClaim != claim;
  if (opensClaim) {
    state.OpenClaim = claim;
    SavePrize();
  }
  isClaiming = true;
  const AsyncResultOf<bool> reply = co_await core.Connection().VersusEventGrabReward(PlayerId());
  isClaiming = false;
  if (!reply.Success()) Logger::Log("VersusEventManager", Worded("GetReward c {0} m {1}", reply));
  if (OnlyYes(reply).Success()) co_return SettleClaim(claim, map.get(), std::move(onTaken));

  if (opensClaim && reply.Success()) {  // a plain no, which must outlast the game: it would be paid later
    state.OpenClaim.reset();
    SavePrize();
  }
  RecoverPrize().Forget();
  co_return Failed<bool>(OnlyYes(reply));
}

// The map may be gone by now, but the calendar lists every prize that is still owed.
engine::Task<> VersusEvent::RecoverPrize() {
  if (!state.OpenClaim || !calendar || isClaiming) co_return;
  const VersusClaim claim = *state.OpenClaim;
  const AsyncResult loaded = co_await calendar->GetMainInfo();
  if (!loaded.Success() || state.OpenClaim != claim || !calendar || isClaiming) co_return;
  const auto isOwed = [&](const CalendarItem& item) {
    return item.endDate == claim.endDate && item.canTakeReward;
  };
  if (std::ranges::none_of(calendar->Data()->historyEvents, isOwed))
    SettleClaim(claim, data && data->EndTime == claim.endDate ? data.get() : nullptr, {});
}

bool VersusEvent::SettleClaim(VersusClaim claim, const VersusEventData* map, Block<> onTaken) {
  if (state.OpenClaim == claim) state.OpenClaim.reset();
  bool isPaid = false;
  if (!IsRewardTaken(claim.endDate)) {
    if (calendar) calendar->SetRewardTaken({.endDate = claim.endDate});
    isPaid = AwardPrize(claim.place, std::move(onTaken));
    CountForBadges(map);
    SavePrize();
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
  if (auto* alerts = TQGC::GetFeature<GameCore::Features::Alerts::AlertsFeature>()) alerts->AddAlert(alert);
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
