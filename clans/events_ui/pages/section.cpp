/*
 * Shows the versus event as a section of the landing panel, as a battle view while the map runs
 * and as a result view afterwards, or hides it. SetData binds the panel and the event, and state
 * changes and finished requests then meet in UpdateView, which chooses the view. The requests are
 * coroutines that may outlast the section, so they test their reference before they touch it
 * again. OnFrame moves the countdown and starts a refresh when the gate opens.
 */
#include "clans/events_ui/pages/section.h"

#include "clans/events/events_core.h"
#include "engine/core/format.h"
#include "framework/localization/countdown_text.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

void VersusEventBattleRootController::SetData(const VersusEvent& event) {
  const VersusEventEnergyData& energy = event.Energy();
  // The two labels exclude each other: 3 of 5 units shows 3/5, while 0 shows the time until the
  // next one.
  energyText->GetObject().SetActive(energy.CurrentEnergy != 0);
  timerText->GetObject().SetActive(energy.CurrentEnergy == 0);
  energyText->SetText(engine::Format("{0}/{1}", energy.CurrentEnergy, energy.MaxEnergy));
  UpdateTimer(event);
  ShowPreviews(clanPreviews, event);
}

void VersusEventBattleRootController::UpdateTimer(const VersusEvent& event) {
  timerText->SetText(GameCore::CountdownText(double(event.RegenLeft())));
}

void VersusEventRewardRootController::SetData(const VersusEvent& event) {
  takeReward->SetActive(event.Data()->IsRewardWaiting());
  additionalInfo->SetActive(!event.Data()->IsRewardWaiting());
  clanPosInfoText->SetKey("TQGC_CLAN_VERSUS_CLAN_POS", event.GetCurrentPlaceByClan());
  ShowPodium(podium, event);
}

// ---- The section ----

void VersusEventSectionController::SetData(LandingPanelBase& host) {
  panel = &host;
  event = FindVersusEvent();
  for (const auto& button : buttons) bag += button->OnClick().Subscribe([this] { GoToMap(this).Forget(); });
  if (event) bag += event->OnEventStateChanged().Subscribe([this](ClanEvent&) { UpdateView(); });
  UpdateView();
}

bool VersusEventSectionController::IsEventAvailable() const {
  if (!event || !event->IsVersusEnabled() || !IsClanMember(panel->State().Role())) return false;
  const engine::Json& battle = panel->State().Events()["clan_battle"];
  const engine::Json& end = battle["battle_end_time"];
  // Without an end time the prize is not asked about. With one, the event id and the end time
  // together name the map, so a prize taken for an earlier map does not hide this one.
  return !battle.IsNothing() &&
         (end.IsNothing() || !event->Prize().IsRewardTaken({battle["event_id"].AsInt(), end.AsLong()}));
}

void VersusEventSectionController::UpdateView() {
  // Ended before the choice, so that no way out of this method leaves old results held.
  results.End();
  const bool isShown = IsEventAvailable() && event->Data();
  GetObject().SetActive(isShown);
  if (!isShown) return hidden.Raise();
  const bool isOver = event->Data()->BattleFinished;
  battleRoot->GetObject().SetActive(!isOver);
  rewardRoot->GetObject().SetActive(isOver);
  isOver ? rewardRoot->SetData(*event) : battleRoot->SetData(*event);
  // Held only when the map is over and no prize waits; GoToMap then skips its request.
  if (isOver && !event->Data()->IsRewardWaiting()) results = event->Results().Take();
  shown.Raise();
}

engine::Task<> VersusEventSectionController::Validate(SelfRef self) {
  // A call that comes while a validation runs leaves at once.
  if (!self->event || std::exchange(self->isValidationActive, true)) co_return;
  if (IsClanMember(self->panel->State().Role())) co_await self->panel->Core().ValidateUserInfo();
  if (!self) co_return;
  // The role may have changed during the wait, so availability is judged again below.
  self->isValidationActive = false;
  if (self->IsEventAvailable()) {
    co_await RequestUpdateInfo(self);
  } else {
    self->UpdateView();
  }
}

Outcome VersusEventSectionController::RequestUpdateInfo(SelfRef self) {
  self->results.End();
  self->panel->ShowLoader(self.Get());
  const AsyncResult result = co_await self->event->GetMainInfo();
  // The result is returned even if the section is gone, since the caller still judges it.
  if (!self) co_return result;
  self->panel->HideLoader(self.Get());
  self->UpdateView();
  co_return result;
}

engine::Task<> VersusEventSectionController::GoToMap(SelfRef self) {
  if (std::exchange(self->isLeaving, true)) co_return;
  AsyncResult updated;
  // While results are held nothing is requested, and the default result goes on to the checks
  // below.
  if (!self->results.IsActive()) updated = co_await RequestUpdateInfo(self);
  if (!updated.Success() && !co_await HasLostHisClan(updated))
    ReportFailure("GoToMap", updated, "CLANS_ERROR_COMMON_DESCRIPTION");
  if (!self) co_return;
  // After success the flag stays set, so further taps do nothing while the panel closes. After a
  // failure it is cleared and the player may try again.
  self->isLeaving = updated.Success() && self->IsEventAvailable();
  if (!self->isLeaving) co_return;
  VersusEvent::OpenMap();
  self->panel->Core().Close();
}

void VersusEventSectionController::OnFrame() {
  if (!event || !event->Data() || event->Data()->BattleFinished) return;
  battleRoot->UpdateTimer(*event);
  // Once the time has run out the membership is validated too; before that the event's main info
  // is enough.
  if (gate.Opens(*event)) event->TimeLeft() < 0 ? UpdateInfo() : RequestUpdateInfo(this).Forget();
}

}  // namespace Tovaru::Clans
