/*
 * Decides what the player may do with the one whose profile is open, and keeps the ping button in
 * step with its countdown. SetData sets the buttons by role and passes the target on to PingView,
 * which asks the ping manager and hands the result to ShowPing, where each view draws it in its
 * own way.
 */
#include "clans/screens_ui/profile/clan_actions.h"

#include "clans/core/localization_keys.h"
#include "clans/core/modules/pings.h"
#include "clans/widgets/clan_screens.h"
#include "framework/localization/countdown_text.h"

namespace Tovaru::Clans {

void ProfileClanActionButtonController::SetUsable(bool on) {
  button->SetInteractable(on);
  normalBackgroundObject->SetActive(on);
  lockedBackgroundObject->SetActive(!on);
  icon->SetColor(on ? normalColor : lockedColor);
  text->SetColor(on ? normalColor : lockedColor);
  // Undoes SetLockedTimeView, which puts the timer in the place of the word.
  text->GetObject().SetActive(true);
  if (timerText) timerText->GetObject().SetActive(false);
}

void ProfileClanActionButtonController::SetLockedTimeView(std::string time) {
  SetUsable(false);
  // A button without a timer is still locked, and keeps its word.
  if (!timerText) return;
  text->GetObject().SetActive(false);
  timerText->GetObject().SetActive(true);
  timerText->SetText(std::move(time));
}

// ---- Pings ----

void PingView::SetTarget(GameServer::ProfilePtr player, ClanPtr hisClan) {
  profile = std::move(player);
  clan = std::move(hisClan);
  Update();
}

// The manager's own clock is asked, so that the button is never free before the ping is.
void PingView::OnFrame() {
  if (timeLeft && Core()->State().PingManager().CanPingPlayer(profile->Id(), clan.get()).TimeLeft != timeLeft)
    Update();
}

void PingView::Update() {
  const PingAvailability ping =
      profile ? Core()->State().PingManager().CanPingPlayer(profile->Id(), clan.get()) : PingAvailability();
  // A time counts only while the ping is not available. Without one, OnFrame has nothing to follow
  // and asks nothing.
  timeLeft = ping.Available ? std::nullopt : ping.TimeLeft;
  ShowPing(ping.Available,
           timeLeft ? std::optional(GameCore::CountdownText(double(*timeLeft))) : std::nullopt);
}

engine::Task<> PingView::Send(engine::Ref<PingView> self) {
  // The profile is tested first, so that a call without a target doesn't leave isPinging set. The
  // exchange lets only the first of several quick taps through.
  if (!self->profile || std::exchange(self->isPinging, true)) co_return;
  const AsyncResult sent =
      co_await Core()->State().PingManager().PingPlayer(*self->profile, self->clan.get());
  if (!sent.Success() && !co_await HasLostHisClan(sent))
    ReportFailure("Ping", sent, LocalizationKeys::notificationErrorPing);
  // Tested only after the report, so a failure is told even if the view has closed meanwhile.
  if (!self) co_return;
  self->isPinging = false;
  self->Update();
}

void ProfilePingController::OnCreated() {
  bag += pingButton->OnClick().Subscribe([this] { PingPlayer(); });
}

void ProfilePingController::ShowPing(bool available, const std::optional<std::string>& time) {
  // With neither a ping nor a time to wait for, the whole block goes.
  pingRoot->SetActive(available || time);
  for (const auto& object : pingAvailableObjects) object->SetActive(available);
  for (const auto& object : pingUnavailableObjects) object->SetActive(!available);
  timerText->SetText(time.value_or(""));
}

// ---- The block ----

void ProfileClanActionsController::OnCreated() {
  bag += pingButton->OnButtonClicked().Subscribe([this] { PingPlayer(); });
}

void ProfileClanActionsController::SetData(const ClanPtr& clan, const UserPtr& otherUser,
                                           GameServer::ProfilePtr profile) {
  const IState& state = Core()->State();
  // Worked out before SetTarget, which takes the profile away by move.
  const bool isMe = state.IsCurrentUser(otherUser.get()) || (profile && profile->IsLocal());
  const bool isComrade = !isMe && state.IsUserClan(clan.get());
  buttonsRoot->SetActive(isComrade);
  SetTarget(std::move(profile), clan);

  // For a stranger, or without the other's clan entry, the role is None, and the three buttons
  // below stay locked.
  const ClanRole own = isComrade && otherUser ? state.Role() : ClanRole::None;
  const bool leads = otherUser && IsModerator(otherUser->Role);
  promoteButton->SetUsable(IsAdministrator(own) && !leads);
  demoteButton->SetUsable(IsAdministrator(own) && leads);
  // A moderator can kick a plain member, but to kick one who is a moderator himself takes an
  // administrator.
  kickButton->SetUsable(leads ? IsAdministrator(own) : IsModerator(own));
}

void ProfileClanActionsController::ShowPing(bool available, const std::optional<std::string>& time) {
  // A time wins over available, as a countdown means that the button is locked.
  time ? pingButton->SetLockedTimeView(*time) : pingButton->SetUsable(available);
}

}  // namespace Tovaru::Clans
