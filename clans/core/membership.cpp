// The core's operations on the player's own clan.
#include "clans/core/analytics.h"
#include "clans/core/clan_core.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/modules/perks.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"

namespace Tovaru::Clans {

using GameCore::Adapters::PlaceOfSpendResources;

namespace {

// The callback holds only a reference to the event, so the event must outlive the work. The
// callers here pass `joined` and `state.importantAction`, not locals.
Outcome ThenRaise(Outcome work, const engine::EventSource<>& event) {
  return AfterItsCaller(std::move(work), [&event] { event.Raise(); });
}

}  // namespace

// ---- Founding and changing ----

Outcome ClanCore::CreateClanRequest(ClanEdit edit) {
  // A call that comes while a founding is still running gets that same outcome and its own form is
  // dropped, so two quick taps start one purchase. Once it is done, the next call starts a new
  // try.
  if (founding.IsDone()) founding = Found(std::move(edit));
  return founding;
}

Outcome ClanCore::Found(ClanEdit edit) {
  if (!state.Validated()) {  // his last try may have worked
    const AsyncResult seen = co_await Validate();
    if (IsAdministrator(state.Role())) SettleIn();
    // If he turns out to lead a clan, this returns the validation's success and nothing is paid
    // again.
    if (!seen.Success() || IsAdministrator(state.Role())) co_return seen;
  }
  // Checked after the validation, which may have changed the status and the clan.
  if (state.UserStatus() == UserStatus::InClan || state.Clan()) co_return Refusal();
  const AsyncResultOf<Deal> deal = co_await BeginPurchase(
      Params().createClanCost, PlaceOfSpendResources::CreateClan, true, engine::Write(edit));
  if (!deal.Success()) co_return deal;
  const AsyncResultOf<ClanPtr> created = co_await connection->CreateClan(
      edit, state.Game()->GenerateAdditionalDataForCreateClan(), deal.Result.id);
  // Closes the deal with whatever the server answered, so it must run after a failed creation too.
  // It may succeed although `created` did not, which is why `created` is asked again below.
  const AsyncResult founded = co_await EndPurchase(deal.Result, created);
  if (!founded.Success()) co_return founded;

  // Begins as a failure, so that without a created clan to load the validation below still runs.
  AsyncResult loaded = NoAnswer();
  if (created.Success()) loaded = co_await LoadFullUserInfo(created.Result);
  if (!loaded.Success()) loaded = co_await Validate();  // the clan is there and paid for: worth a second try
  // If neither way of loading worked, this becomes false, and the next try begins with Validate
  // instead of a second purchase.
  state.validated = loaded.Success();
  if (!loaded.Success() || !state.Clan()) co_return loaded;
  SettleIn();
  UpdateScore().Forget();
  AnalyticsExtension::OnClanCreated(state.Analytics(), *state.Clan());
  if (auto* badges = state.modules.Find<IPlayerBadges>()) badges->UpdateClanCreatedBadgeProgress();
  co_return {};
}

Outcome ClanCore::UpdateClanRequest(ClanEdit edit) {
  // Each change is chained to the one before it, so forms reach the server in the order of the
  // calls, one at a time.
  return changing = ChangeAfter(changing, std::move(edit));
}

Outcome ClanCore::ChangeAfter(Outcome earlier, ClanEdit edit) {
  // Only the end of the earlier change matters: its failure does not stop this one.
  if (!earlier.IsDone()) co_await earlier;
  if (state.Role() == ClanRole::Moderator) {  // the rest is the leader's, who may have changed it meanwhile
    const AsyncResult seen = co_await GetClan(state.Clan());
    if (!seen.Success()) co_return seen;
    // The new form is built from the clan just read before the exchange moves the old one out. If
    // a moderator sends a new title and a new icon, the title falls back to the clan's and only
    // the icon goes on.
    const ClanEdit own = std::exchange(edit, ClanEdit(edit.adminId, state.Clan().get()));
    edit.Icon = own.Icon;
    edit.JoinRequirement = own.JoinRequirement;
  }
  // The role is read again, because it may have changed during either wait above.
  if (!IsModerator(state.Role())) co_return Refusal();
  if (edit == ClanEdit(edit.adminId, state.Clan().get())) co_return {};  // that has made this change too
  const AsyncResultOf<Deal> deal = co_await BeginPurchase(
      Params().updateClanCost, PlaceOfSpendResources::UpdateClan, true, engine::Write(edit));
  if (!deal.Success()) co_return deal;
  // Held here so that the request, the reload and the analytics speak of the same clan, even if
  // the state gets another one while this waits.
  const ClanPtr clan = state.Clan();
  const AsyncResultOf<ClanPtr> answer = co_await connection->UpdateClan(edit, clan, deal.Result.id);
  const AsyncResult updated = co_await EndPurchase(deal.Result, answer);
  if (!updated.Success()) co_return updated;

  // The purchase went through without a usable answer, so the clan is read again to show what was
  // changed. The result of that reading does not alter the outcome.
  if (!answer.Success()) co_await GetClan(clan);
  UpdateScore().Forget();
  AnalyticsExtension::OnClanUpdated(state.Analytics(), *clan);
  co_return {};
}

// ---- Coming and going ----

Outcome ClanCore::JoinClan(ClanPtr clan) { return ThenRaise(Join(std::move(clan)), joined); }

Outcome ClanCore::Join(ClanPtr clan) {
  GameCore::Adapters::IGameAdapter* game = state.Game();
  if (!clan || !game || state.UserStatus() == UserStatus::InClan) co_return Refusal();
  if (PerksStorage* perks = state.PerksStorage()) perks->InvalidateScore();
  const AsyncResultOf<bool> accepted = co_await connection->JoinToClan(PlayerId(), clan->Id, game->Score(),
                                                                       game->GenerateAdditionalScoreData());
  // Leaves only when no proper answer came. A plain no goes on, to be looked into below.
  if (!accepted.Success()) co_return accepted;

  // Begins as a refusal, so a no from the server leads to Validate just as a failed load does.
  AsyncResult loaded = Refusal();
  if (accepted.Result) {
    AnalyticsExtension::OnJoinToClan(state.Analytics(), *clan);
    loaded = co_await LoadFullUserInfo(clan);
  }
  // A no means that he has a clan already: mostly this one, when the answer to his first try was lost.
  if (!loaded.Success()) loaded = co_await Validate();
  // If he asked for clan A and the validation finds him in B, he is refused; if it finds him in A,
  // the join counts as done.
  if (loaded.Success() && !state.IsUserClan(clan->Id)) co_return Refusal();
  if (loaded.Success()) SettleIn();
  co_return loaded;
}

// The server forgets a player's choice of pushes when he leaves a clan; this device does not.
void ClanCore::SettleIn() {
  // Asks the server only when the two choices differ. The outcome is dropped, so a failure here
  // does not spoil the founding or joining.
  if (state.IsUserInClan() && state.User()->PushesStatus != state.PushesStatus())
    SwitchPushes(state.PushesStatus()).Forget();
}

Outcome ClanCore::LeaveClan() {
  if (!state.IsUserInClan()) co_return Refusal();
  // The clan and the role are taken before the request, since the state may change while it waits
  // and ForgetClan needs both as they were.
  const ClanPtr clan = state.Clan();
  const bool endsClan = IsAdministrator(state.Role());
  const AsyncResultOf<bool> left = co_await connection->LeaveClan(PlayerId(), clan->Id);
  if (left.Success() && !left.Result) state.validated = false;  // the server does not have him there
  // Relies on Result being false for a failed request too, so that only a plain yes lets him
  // forget the clan.
  if (!left.Result) co_return OnlyYes(left);

  ForgetClan(*clan, endsClan);
  if (PerksStorage* perks = state.PerksStorage()) perks->TryToValidateWithServer(true);
  co_return {};
}

Outcome ClanCore::DeleteClan() {
  if (!IsAdministrator(state.Role())) co_return Refusal();
  const ClanPtr clan = state.Clan();
  const AsyncResult deleted = OnlyYes(co_await connection->DeleteClan(clan->Id, PlayerId()));
  if (!deleted.Success()) {
    const AsyncResult found = co_await Validate();
    // What is returned is the failure of the deletion, not that of the validation.
    if (!found.Success() || state.IsUserInClan()) co_return deleted;  // or else only the answer was lost
  }
  ForgetClan(*clan, true);
  co_return {};
}

// Builds the standing that the player has without his clan and puts it into the state with no clan
// beside it. The callers hold their own ClanPtr, so the reference stays good when the state lets
// go of the clan. The event comes last, when listeners already find the new state.
void ClanCore::ForgetClan(const Clan& clan, bool isDisbanded) {
  ClanUserAnswer standing{.status = UserStatus::Left, .clanTitle = clan.Title};
  if (isDisbanded) {
    standing.status = UserStatus::ClanDisbanded;
    standing.kickerId = PlayerId();
    standing.clanIcon = clan.Icon;
    AnalyticsExtension::OnDisbandClan(state.Analytics(), clan);
  } else {
    AnalyticsExtension::OnLeaveClan(state.Analytics(), clan);
  }
  UpdateFullUserInfo(std::move(standing), nullptr);
  if (auto* events = state.modules.Find<IClanEvents>()) events->OnClanLeaved();
}

Outcome ClanCore::SwitchPushes(PushType pushStatus) {
  if (!state.IsUserInClan()) co_return Refusal();
  const AsyncResultOf<bool> switched = co_await connection->SwitchPushes(PlayerId(), pushStatus);
  if (!switched.Success()) co_return switched;
  if (!switched.Result) co_return {ClanErrorCodes::UserNotInClanErrorCode, {}};
  // The choice is saved only after the server's yes, so a failed switch leaves both copies as they
  // were.
  state.saved.pushesStatus = pushStatus;
  // Asked again, because the user may have gone from the state during the request.
  if (state.User()) state.User()->PushesStatus = pushStatus;
  co_return {};
}

// ---- Its members ----

Outcome ClanCore::PromotePlayer(std::string playerId) {
  return ThenRaise(AcceptOrPromote(std::move(playerId)), state.importantAction);
}

// To the server, an applicant is accepted by a promotion and declined by a kick. So one whom somebody else
// has accepted meanwhile, or whose acceptance was answered in vain, would become a moderator or be thrown
// out.
Reply<bool> ClanCore::IsAcceptedMeanwhile(std::string playerId) {
  const ClanPtr clan = state.Clan();
  // One who is a member in our list needs no reload: a promotion or a kick means just that. A
  // caller without the rights also gets false here and is refused later by ManageMember.
  if (!IsModerator(state.Role()) || IsClanMember(clan->GetUserClanRole(playerId))) co_return false;
  const AsyncResult seen = co_await GetClan(clan);
  if (!seen.Success()) co_return Failed<bool>(seen);
  // The role is looked up again in the same clan object. None before and Member now gives true;
  // still None gives false, and the command goes out.
  co_return IsClanMember(clan->GetUserClanRole(playerId));
}

Outcome ClanCore::AcceptOrPromote(std::string playerId) {
  const AsyncResultOf<bool> accepted = co_await IsAcceptedMeanwhile(playerId);
  // If he was accepted meanwhile, this ends as a success without a command, since a promotion
  // would now make him a moderator.
  if (!accepted.Success() || accepted.Result) co_return accepted;
  co_return co_await ManageMember(&ServerConnection::PromoteUser, playerId, &Promote);
}

Outcome ClanCore::DeclineOrKick(std::string playerId) {
  const AsyncResultOf<bool> accepted = co_await IsAcceptedMeanwhile(playerId);
  if (!accepted.Success()) co_return accepted;
  // The tap was meant to decline an applicant, so one who has become a member is not thrown out.
  if (accepted.Result) co_return Refusal();
  co_return co_await ManageMember(&ServerConnection::KickFromClan, playerId, nullptr);
}

Outcome ClanCore::DemotePlayer(std::string playerId) {
  // Needs no look at a meanwhile acceptance, as an applicant is answered by a promotion or a kick.
  return ThenRaise(ManageMember(&ServerConnection::DemoteUser, std::move(playerId), &Demote),
                   state.importantAction);
}

Outcome ClanCore::KickFromClan(std::string playerId) {
  return ThenRaise(DeclineOrKick(std::move(playerId)), state.importantAction);
}

// Sends one command and then repeats its effect on the local clan. `nextRole` gives the role that
// follows from the old one; null means that the player is removed.
Outcome ClanCore::ManageMember(MemberCommand command, std::string playerId, ClanRole (*nextRole)(ClanRole)) {
  if (!IsModerator(state.Role())) co_return Refusal();
  // A copy, compared after the wait to notice that the player is no longer in this clan.
  const std::string clanId = ClanId();
  // Taken now: a validation that ends meanwhile may bring the new role already.
  const ClanRole role = state.Clan()->GetUserClanRole(playerId);
  const AsyncResultOf<bool> answer = co_await (Connection().*command)(playerId, PlayerId(), clanId);
  if (answer.Success() && !answer.Result) {  // he has gone, or has another role by now
    co_await GetClan(state.Clan());
    if (!state.IsUserClan(clanId)) co_return Refusal();
    // Say a Member was promoted, the answer got lost and he is promoted again: the server says no,
    // the reload shows Moderator, which is Promote(Member), so this is a success. After a kick,
    // one who is still there means a refusal.
    const UserPtr user = state.Clan()->GetUser(playerId);
    if (!user) co_return {ClanErrorCodes::UserNotInClanErrorCode, {}};
    // Only the answer to an earlier try was lost.
    co_return nextRole && user->Role == nextRole(role) ? AsyncResult() : Refusal();
  }
  // After a yes in a clan that is no longer his, there is no local list to change, and the yes is
  // passed on.
  if (!answer.Success() || !state.IsUserClan(clanId)) co_return answer;

  const ClanPtr clan = state.Clan();
  if (!nextRole) {
    clan->RemoveUser(playerId);
  } else if (const UserPtr user = clan->GetUser(playerId)) {
    // Counts from the role before the request. Had a reload already made an applicant a Member,
    // Promote(user->Role) would give Moderator instead.
    user->Role = nextRole(role);
    clan->RecalculateJoinRequests();
  }
  co_return {};
}

Reply<std::vector<UserPtr>> ClanCore::GetIncomingPlayers() {
  // The role is checked before the clan is used, so a plain member gets a failure and no request
  // is sent.
  if (!IsModerator(state.Role())) co_return Failed<std::vector<UserPtr>>();
  co_return co_await connection->GetIncomingPlayers(PlayerId(), state.Clan());
}

}  // namespace Tovaru::Clans
