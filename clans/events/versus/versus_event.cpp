/*
 * Holds the versus event together: it connects the game module, the calendar, the save and the
 * current map. Initialize must come before OnGameConnected, which does nothing more than note the
 * connection while the event is not at work. New data arrive through GetMainInfo, whose single
 * request downloads the map, lets Publish replace the old one and then answers those who wait.
 * Battles, refills and the prize work through this object.
 */
#include "clans/events/versus/versus_event.h"

#include "clans/core/clan_core.h"
#include "clans/core/services.h"
#include "clans/events/versus/versus_download.h"
#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/panels/core_screens.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

using engine::Json;

// ---- Its life ----

VersusEvent::~VersusEvent() {
  // The calendar was given a plain pointer to this object, which must not outlive it.
  if (calendar) calendar->UnregisterRouteHandler(this);
}

void VersusEvent::Initialize(IVersusEventGameModule& module, VersusEventConfig given) {
  game = &module;
  config = std::move(given);
  core.Deals().Handle(DealKind::Prize, [this](Deal deal) { return prize.GoOn(std::move(deal)); });
  core.Deals().Handle(DealKind::Battle, [this](Deal deal) { return battles.ReportBattle(std::move(deal)); });
}

void VersusEvent::OnGameConnected() {
  isConnected = true;
  if (!IsAtWork()) return;
  clanChanges = core.State().OnClanChanged().Subscribe([this](const ClanPtr&) { GetMainInfo().Forget(); });
  calendar = FindThe<Calendar>();
  if (calendar) calendar->RegisterRouteHandler(this);
  prize.Connect(calendar);
  generatedEventState = &game->CreateStateInstance();
  // The save may be read before or after this point. FromJson keeps the raw JSON for the first
  // case, and fills the instance itself in the second.
  generatedEventState->FromJson(generatedEventStateSave);
}

void VersusEvent::ExecuteEvent() {
  if (game) game->OnEventExecuted();
}

Json VersusEvent::ToJson() const {
  Json section = Json::Object({{"state", engine::Write(state)}});
  // Until the game has an instance, the JSON that was loaded is written back unchanged. Otherwise
  // saving while the event is switched off would lose the generated map.
  const Json generated =
      game && generatedEventState ? generatedEventState->ToJson() : generatedEventStateSave;
  if (!generated.IsNothing()) section.Set("saveable", generated);
  return section;
}

void VersusEvent::FromJson(const Json& section) {
  if (!section.IsObject()) return;
  generatedEventStateSave = section["saveable"];
  if (generatedEventState) generatedEventState->FromJson(generatedEventStateSave);  // the server came late
  if (section["state"].IsNothing()) return;
  state = engine::Read<VersusEventState>(section["state"]);
  // A claim still open in the saved state becomes a Prize deal, the kind for which Initialize sets
  // a handler.
  if (const Json& claim = section["state"]["open_claim"]; claim.IsObject())
    core.Deals().Add({.kind = DealKind::Prize, .terms = claim});
  stateRead.Raise();
}

// ---- For its parts ----

AsyncResult VersusEvent::Disabled() {
  constexpr const char* kText = "Event disabled from config!";
  Logger::Log("VersusEvent", kText);
  return Refusal(kText);
}

std::string VersusEvent::PlayerId() const { return core.State().Game()->PlayerId(); }
std::string VersusEvent::ClanId() const { return core.State().Clan() ? core.State().Clan()->Id : ""; }

void VersusEvent::TakeEnergy(const Json& response) {
  if (response["energy"].IsObject()) *state.EnergyState = VersusEventEnergyData::Read(response["energy"]);
  // Raised even if the response holds no energy, as callers may have changed other state.
  InvokeEventStateChanged();
}

// ---- The map ----

void VersusEvent::OpenMap() {
  using namespace GameCore::Features::Screens;
  if (auto* screens = CoreScreens()) screens->OpenFragment(ClanFragmentKind::VersusEventMap);
}

// The calendar lists the wars to an applicant too, and the next one as soon as it has begun.
void VersusEvent::OpenEvent(const CalendarItem& war) {
  if (IsClanMember(core.State().Role())) {
    if (data && !data->Key().IsSameAs(war.Key())) GetMainInfo().Forget();
    return OpenMap();
  }
  GameCore::ShowToast(GameCore::NotificationType::Warning,
                      GameCore::Localize("TQGC_CLAN_VERSUS_MEMBERS_ONLY"));
}

int64_t VersusEvent::TimeLeft() const {
  return data ? data->EndTime - The<Chronometer::TimeModule>().ServerTime() : 0;
}
int64_t VersusEvent::RegenLeft() const {
  return std::max<int64_t>(Energy().EnergyRegenDate, 0) - ActualTime();
}
int32_t VersusEvent::GetCurrentPlaceByClan() const {
  return data ? data->Results.ClansPlaces.Of(ClanId()) : 0;
}

bool VersusEvent::IsOutOfDate() const {
  if (!data || data->BattleFinished) return false;
  // A negative energy date means that no unit is due, and must be ruled out first because
  // RegenLeft treats it as 0. With an end at 1000 the phase is over at 1000, but the data count as
  // outdated only from 1001.
  return (data->EndTime != -1 && TimeLeft() < 0) || (Energy().EnergyRegenDate >= 0 && RegenLeft() < 0);
}

Outcome VersusEvent::GetMainInfo() {
  if (!IsAtWork()) return Outcome::Done(Disabled());
  if (callers) return callers->Wait();
  // The wait is taken before the request starts, because AnswerCallers empties callers when it is
  // done.
  Outcome answer = callers.emplace().Wait();
  AnswerCallers().Forget();
  return answer;
}

engine::Task<> VersusEvent::AnswerCallers() {
  if (results.IsHeld()) co_await engine::Until([this] { return !results.IsHeld(); });
  AsyncResultOf<VersusDataPtr> loaded;
  // What was asked before a join or a leave is about another clan's map.
  for (std::optional<std::string> askedFor; askedFor != ClanId();) {
    askedFor = ClanId();
    loaded = co_await DownloadVersusData(*this);
  }
  AsyncResult result = loaded;
  if (loaded.Success()) result = co_await Publish(loaded.Result);
  std::exchange(callers, std::nullopt)->Complete(result);  // whoever asks again now gets a request of his own
  if (result.Success()) InvokeEventStateChanged();
}

Outcome VersusEvent::Publish(VersusDataPtr next) {
  if (!state.Info->Map.IsSameAs(next->Key())) {
    if (!game) co_return Refusal();
    // The step that can fail comes before any change, so a failure leaves the old map, its locks
    // and its data in place. After it nothing is awaited, and state and data change together.
    const auto generated = co_await game->GenerateEvent();
    if (!generated.Success()) co_return generated;
    generatedEventState = generated.Result;
    // Drops what belonged to the old map, such as locks and an unanswered battle. The points of
    // the view then get a lock that ended at 0, which means that they are open.
    state.Info = {};
    for (const int32_t id : views.mapPointIds) state.Info->BattleDelayTimerList[id] = 0;
  }
  state.Info->Map = next->Key();  // the same map's end may have moved
  if (next->Energy) *state.EnergyState = *next->Energy;
  data = std::move(next);
  co_return {};
}

}  // namespace Tovaru::Clans
