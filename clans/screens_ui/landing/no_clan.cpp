/*
 * Runs the part of the landing page that stands there when there is no chat, and the introduction
 * to the clan tops. Inject stores the panel and subscribes the buttons, so it has to come before
 * Show, which picks the view from the user's status. What is asked of the server ends in a refresh
 * or a revalidation of the panel. The coroutines are static and hold weak references, which they
 * test after a co_await, because the view may be gone when the answer comes.
 */
#include "clans/screens_ui/landing/no_clan.h"

#include "clans/core/localization_keys.h"
#include "engine/render/rich_text.h"
#include "framework/backend/game_server/profile_cache.h"

namespace Tovaru::Clans {

void NoClanController::Inject(LandingPanelBase& owner) {
  panel = &owner;
  bag += createClanButton->OnClick().Subscribe([this] {
    // An applicant has the status InClan as well, and he can't found a clan before he has
    // withdrawn.
    if (panel->State().UserStatus() != UserStatus::InClan) panel->Fragments()->ShowFragment(ShowClanEdit{});
  });
  bag += findClanButton->OnClick().Subscribe(
      [this] { panel->Fragments()->ShowFragment(ShowClanTop{.type = TopType::Recommendations}); });
  bag += cancelClanRequestButton->OnClick().Subscribe([this] { CancelClanRequest(this, panel).Forget(); });
  bag += pullToRefresh->OnRefreshStarted().Subscribe([this] { RefreshClanInfo(this).Forget(); });
}

void NoClanController::Show() {
  const IState& state = panel->State();
  const UserStatus status = state.UserStatus();
  // In this view InClan stands for an application that waits for its answer, not for a member.
  const bool hasApplied = status == UserStatus::InClan;
  RunShowTransition();
  newbiePanel->SetActive(status == UserStatus::Left || status == UserStatus::NoClan);
  ShowFormerClan(kicked, status == UserStatus::Kicked);
  ShowFormerClan(disbanded, status == UserStatus::ClanDisbanded);
  clanRequestPanel->SetActive(hasApplied);
  searchButtonsContainer->SetActive(!hasApplied);
  if (hasApplied && state.Clan()) requestClanName->SetText(engine::Literal(state.Clan()->Title));
}

void NoClanController::ShowFormerClan(const NoClanViewsContainer& views, bool on) const {
  views.panel->SetActive(on);
  if (!on) return;
  const IState& state = panel->State();
  if (views.playerName)
    views.playerName->SetText(engine::Literal(state.ProfileCache()->LocalPlayer()->ShownName()));
  if (views.clanName) views.clanName->SetText(engine::Literal(state.ClanTitle()));
  views.clanIcon->SetIcon(state.ClanIcon(), &panel->Core().ClanIcons());
  if (views.kickerName) ShowKicker(views.kickerName, &state).Forget();
}

// The nick made from the id fills the label until the profile is there, and stays if it can't be
// had. The state is read only before the co_await; after it, only the label is touched.
engine::Task<> NoClanController::ShowKicker(engine::Ref<engine::ui::Label> label, const IState* state) {
  label->SetText(engine::Literal(GameServer::PlayerValidationHelper::PlayerIdToTempNick(state->KickerId())));
  const auto kicker = co_await state->ProfileCache()->GetPlayerAsync(state->KickerId());
  if (!kicker.Success()) co_return LogFailure("SetDataToNoClanViews", kicker);
  if (label) label->SetText(engine::Literal(kicker.Result->ShownName()));
}

engine::Task<> NoClanController::RefreshClanInfo(engine::Ref<NoClanController> self) {
  co_await self->panel->RevalidateClan(false);
  if (self) self->pullToRefresh->FinishRefresh();
}

engine::Task<> NoClanController::CancelClanRequest(engine::Ref<NoClanController> self,
                                                   engine::Ref<LandingPanelBase> panel) {
  panel->ShowLoader(panel.Get());
  const AsyncResult left = co_await panel->Core().LeaveClan();
  if (!self || !panel) co_return;
  // If the failure has also left the state unvalidated, a message would not help: the clan is
  // fetched anew, and that decides what is shown.
  if (!left.Success() && !panel->State().Validated()) co_return panel->RevalidateClan(true).Forget();
  panel->HideLoader(panel.Get());
  if (left.Success()) co_return panel->Refresh();
  ReportFailure("CancelClanRequest", left, LocalizationKeys::notificationErrorClanExitFailed);
}

void ClansIntroductionController::CheckIntroduction(ClanPanel& panel) {
  const IState& state = panel.State();
  // Safe to call at every refresh: a countdown that is running is not started again, and whoever
  // has been introduced, or has any status but NoClan, is passed over.
  if (!state.Registered() || state.UserStatus() != UserStatus::NoClan || state.ClansIntroduced() ||
      waiting.IsActive())
    return;
  auto open = [this, &panel] {
    if (panel.HasFragments()) return;  // he was quicker; it comes when he is back
    // Noted before the fragment opens, so that a check made during the opening already finds it
    // done.
    panel.Core().IntroduceClans();
    panel.Fragments()->ShowFragment(ShowClanTop{.type = introductionTop});
  };
  if (openTopDelay <= 0) return open();
  // The lambda holds this and a reference to the panel, so both have to live until the delay is
  // over.
  waiting = engine::Tween::After(openTopDelay, open).SetRealTime().SetTarget(*this);
}

}  // namespace Tovaru::Clans
