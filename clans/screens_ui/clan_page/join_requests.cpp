/*
 * Shows the applications to the player's clan and sends his answers to them. Load starts Fill,
 * which fetches the applicants, then their profiles, and makes the rows; a row sends its answer
 * itself and stays to show it. When a failure shows that nothing is left to answer, the row calls
 * back into the same Load, which replaces the rows, itself among them. After a wait the code first
 * checks that its object still exists, and the list's serial drops results that a newer load has
 * overtaken.
 */
#include "clans/screens_ui/clan_page/join_requests.h"

#include <set>

#include "clans/core/localization_keys.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::Clans {

// ---- One application ----

void JoinRequestCell::Inject(ClanFragmentBase& host, UserPtr applicant, int32_t number, Block<> ifGone) {
  screen = &host;
  user = std::move(applicant);
  onGone = std::move(ifGone);
  const GameServer::ProfilePtr profile = host.State().ProfileCache()->GetCachedPlayer(user->Id);
  Show(*profile, number, user->Score, false);
  ShowActivity(*user, *profile, onlineDateText.Get(), *weeklyScoreText);
  bag += profileButton->OnClick().Subscribe([this, &host] {
    host.Fragments().ShowFragment(Screens::ShowClanPlayer{user->Id, nullptr, user});
  });
  bag += acceptButton->OnClick().Subscribe([this] { Answer(this, true).Forget(); });
  bag += declineButton->OnClick().Subscribe([this] { Answer(this, false).Forget(); });
}

// Success leaves the row locked with its answer shown. After a failure the screen closes, the list
// loads anew, or the row is unlocked for another try. The row may be destroyed during a wait, so
// self is tested again before it is used.
engine::Task<> JoinRequestCell::Answer(engine::Ref<JoinRequestCell> self, bool accepts) {
  constexpr float kSettleSeconds = 1;
  if (self->isLocked) co_return;
  // SetLocked makes both buttons interactable, so the one that was not chosen has to be switched
  // off after it, not before.
  self->SetLocked(true);
  (accepts ? self->declineButton : self->acceptButton)->SetInteractable(false);
  if (auto* loader = self->LoaderOf(accepts)) loader->StartLoadingAnimation();

  const AsyncResult result =
      co_await (accepts ? Core()->PromotePlayer(self->user->Id) : Core()->KickFromClan(self->user->Id));
  if (!self) co_return;
  JoinRequestCell* cell = self.Get();
  if (!result.Success()) {
    if (co_await ClanFragmentBase::ClosesWithoutClan(cell->screen, result)) co_return;
    ReportFailure("OnRequestFailed", result,
                  MemberFailureKey(result, accepts ? LocalizationKeys::notificationErrorAcceptPlayer
                                                   : "CLANS_NOTIF_ERROR_DECLINE_PLAYER"));
    if (!self) co_return;
    const Block<> leave = cell->onGone;  // this row ends with it
    // To tap again would throw out one who is a member by now.
    const ClanPtr clan = Core()->State().Clan();
    const bool isMember = clan && IsClanMember(clan->GetUserClanRole(cell->user->Id));
    if (isMember || result.ErrorCode == ClanErrorCodes::UserNotInClanErrorCode) co_return leave();
    co_return cell->StopLoader(accepts, false, [cell] { cell->SetLocked(false); });
  }
  // Set before the wait, so that HasAnswers counts the row during that second too. isLocked is not
  // reset on this path, and IsOutOfDate relies on that.
  cell->isAnswered = true;
  co_await engine::DelayUnscaled(kSettleSeconds);
  if (!self) co_return;
  cell->acceptedIcon->SetActive(accepts);
  cell->declinedIcon->SetActive(!accepts);
  cell->StopLoader(accepts, true, [cell] { cell->ShowAnswer(); });
}

GameCore::ButtonLoaderAnimator* JoinRequestCell::LoaderOf(bool accepts) const {
  return (accepts ? acceptButton : declineButton)->GetObject().Find<GameCore::ButtonLoaderAnimator>();
}

// Runs the given step at once if no loader is turning. Otherwise it waits in afterLoader for the
// loader's callback or for OnDeactivated, whichever comes first; the exchange empties it before
// the call, so the second finds nothing to run.
void JoinRequestCell::StopLoader(bool accepts, bool success, Block<> then) {
  GameCore::ButtonLoaderAnimator* loader = LoaderOf(accepts);
  if (!loader || !loader->LoadingStarted()) return then();
  afterLoader = std::move(then);
  loader->StopLoadingAnimation(0, success, true,
                               [this] { DelegateUtils::SafeInvoke(std::exchange(afterLoader, {})); });
}

// A loader that is switched off calls nobody, and the row would stay locked.
void JoinRequestCell::OnDeactivated() {
  // The waiting step is SetLocked or ShowAnswer, which between them use these four objects, so it
  // is not run once one of them has gone.
  if (buttonsGroup && completeGroup && acceptButton && declineButton)
    DelegateUtils::SafeInvoke(std::exchange(afterLoader, {}));
}

void JoinRequestCell::SetLocked(bool on) {
  isLocked = on;
  buttonsGroup->SetBlocksTouches(!on);
  acceptButton->SetInteractable(true);
  declineButton->SetInteractable(true);
}

void JoinRequestCell::ShowAnswer() {
  constexpr float kSeconds = 0.4f;
  completeGroup->SetBlocksTouches(true);
  GameCore::FadeTo(*buttonsGroup, 0, kSeconds);
  GameCore::FadeTo(*completeGroup, 1, kSeconds);
}

// ---- The list ----

void JoinRequestList::Load(ClanFragmentBase& screen, std::string loaderTitle) {
  screen.ShowPageLoader(false, loaderTitle);
  // The same block serves as the retry on the error page and as the ifGone of the rows.
  Fill(this, &screen, [this, &screen, loaderTitle] { Load(screen, loaderTitle); }).Forget();
}

// The list is a part of the screen, so that lives as long as it does.
engine::Task<> JoinRequestList::Fill(engine::Ref<JoinRequestList> self, ClanFragmentBase* screen,
                                     Block<> repeat) {
  // Load and Clear both move the serial on. If this load took 1 and the serial is 2 when its
  // answer arrives, it returns without touching the rows.
  const uint32_t asked = ++self->serial;
  const auto applicants = co_await screen->Core().GetIncomingPlayers();
  if (!self || self->serial != asked) co_return;
  if (!applicants.Success()) {
    LogFailure("OnClanUsersLoadingFailed", applicants);
    co_return screen->ShowPageError(applicants, repeat);
  }
  const AsyncResult profiles = co_await screen->Core().LoadPlayersAsync(applicants.Result);
  if (!self || self->serial != asked) co_return;
  screen->HidePageLoader();
  if (!profiles.Success()) LogFailure("OnProfilesLoadFailed", profiles);

  self->Clear();
  for (const UserPtr& user : applicants.Result) {
    if (!user) continue;
    engine::Object& cell =
        *self->cells.emplace_back(engine::Instantiate(self->cellTemplate, self->cellsRoot.Get())).Get();
    // The size already counts this cell, so the numbers begin at 1 and a null applicant leaves no
    // gap.
    cell.Get<JoinRequestCell>().Inject(*screen, user, int32_t(self->cells.size()), repeat);
  }
  self->nobody->SetActive(self->cells.empty());
}

void JoinRequestList::Clear() {
  ++serial;
  cells.clear();
  nobody->SetActive(true);
}

bool JoinRequestList::HasAnswers() const {
  return std::any_of(cells.begin(), cells.end(), [](const engine::Instance& cell) {
    return cell.Get()->Get<JoinRequestCell>().IsAnswered();
  });
}

// A locked row whose player no longer waits is left out of the comparison, so an answer given here
// does not force a reload. With A accepted and B open, a clan where B waits gives {B} on both
// sides; if C applies too, {B, C} differs from {B}. An unlocked row whose applicant has gone also
// makes a difference.
bool JoinRequestList::IsOutOfDate(const Model::Clan& clan) const {
  std::set<std::string> waiting, listed;
  for (const UserPtr& user : clan.Users()) {
    if (!IsClanMember(user->Role)) waiting.insert(user->Id);
  }
  for (const engine::Instance& cell : cells) {
    const auto& row = cell.Get()->Get<JoinRequestCell>();
    if (waiting.contains(row.PlayerId()) || !row.IsLocked()) listed.insert(row.PlayerId());
  }
  return waiting != listed;
}

void ClanJoinRequestsFragment::OnStarted() {
  ClanFragment::OnStarted();
  requests->Load(*this, title->Text());
}

}  // namespace Tovaru::Clans
