/*
 * Runs the page of one clan: its tabs, members, applicants and badges, and joining or leaving it.
 * The page first shows the record it was given; ReloadClan then replaces it, refreshes the views
 * and raises reloaded, which feeds the badges. Requests are static coroutines that take a Self
 * reference, because the page can close while they wait, so Self has to be tested again
 * afterwards. Role changes and kicks end in another ReloadClan, while a successful join closes the
 * page. The last function registers the components and the ways in.
 */
#include "clans/screens_ui/clan_page/clan_page.h"

#include "clans/core/badges/clan_badges.h"
#include "clans/core/localization_keys.h"
#include "clans/core/model/validate_helper.h"
#include "clans/screens_ui/profile/member_requests.h"
#include "engine/render/rich_text.h"
#include "framework/backend/game_server/profile_cache.h"

namespace Tovaru::Clans {

void ClanInfoFragment::OnStarted() {
  ClanFragment::OnStarted();
  // OnFocus returns early until this is set, as the views it refreshes are not wired before the
  // start.
  hasStarted = true;
  usersController->Inject(State(), [this](const UserPtr& user) { OnUserSelected(user); });
  WireButtons();
  // Has to come before ReloadClan below, whose event gives the badge views their clan.
  StartBadges();

  // The player's own clan opens at its members instead of its description. Any other tab that was
  // asked for stays.
  if (currentTab == InfoType::Info && State().IsUserClan(clan.get())) currentTab = InfoType::Users;
  UpdateViews();
  // Silent, because ShowTab is called directly on the next line.
  tabs->ChooseSilently(currentTab);
  ShowTab(currentTab);
  bag += tabs->OnChosen().Subscribe([this](InfoType tab) { ShowTab(tab); });
  bag += State().OnJoinRequestsCountChanged().Subscribe([this] {
    // Comes first, since the header, the count and the applicants all read the clan member.
    FollowState();
    header->Show(Core(), *clan);
    ShowRequestsCount();
    UpdateApplicants();
  });
  ShowPageLoader(true);
  ReloadClan(this).Forget();
}

void ClanInfoFragment::OnFocus() {
  if (!hasStarted) return;
  FollowState();
  UpdateViews();
  UpdateApplicants();
}

// A validation may have replaced the record.
void ClanInfoFragment::FollowState() {
  // The state keeps a record of the player's own clan only, so the page of another clan stays with
  // the one it loaded.
  if (State().IsUserClan(clan.get())) clan = State().Clan();
}

void ClanInfoFragment::WireButtons() {
  // Questions and the editor may outlive the page, so their callbacks hold this reference and not
  // a bare pointer.
  const Self self = this;
  for (const auto& button : {header->inviteButton, inviteCodeButton})
    bag += button->OnClick().Subscribe([this] { Fragments().ShowFragment(ClanFragmentKind::Invites); });
  // Leaving and withdrawing take the same path; ExitQuestion finds the fitting words by role.
  for (const auto& button : {header->exitButton, header->joinCancelButton})
    bag += button->OnClick().Subscribe(
        [self] { Ask(self->ExitQuestion([self] { ExitFromClan(self, false).Forget(); })); });
  bag += header->joinButton->Button().OnClick().Subscribe([this] { BeginJoining(); });

  const ShowClanEdit editing{.onCreateOrUpdate =
                                 [self] {
                                   if (!self) return;
                                   // No ReloadClan runs after an edit, so the record is taken from
                                   // the state and reloaded is raised by hand to bring the badges
                                   // up to date.
                                   self->FollowState();
                                   self->UpdateViews();
                                   self->reloaded.Raise(self->clan);
                                 },
                             .onClanDelete =
                                 [self] {
                                   if (self) self->CloseRequest();
                                 }};
  bag += header->editButton->OnClick().Subscribe([this, editing] { Fragments().ShowFragment(editing); });
}

void ClanInfoFragment::StartBadges() {
  // Null when the module is absent. Both controllers are injected even so, but the tab is not
  // offered and nothing is subscribed.
  auto* storage = State().Modules().Find<Badges::ClanBadgesStorage>();
  infoBadgesController->Inject(Core(), storage);
  badgesController->Inject(Core(), storage);
  tabs->Offer(InfoType::Badges, storage != nullptr);
  if (!storage) return;
  engine::ui::Button& toTab = infoBadgesController->BadgesFragmentButton();
  bag += toTab.OnClick().Subscribe([this] { tabs->Choose(InfoType::Badges); });
  bag += reloaded.Subscribe([this, &toTab](const ClanPtr& loaded) {
    infoBadgesController->SetData(loaded);
    badgesController->SetData(loaded);
    // Decided again at each load, as the membership may have changed since the last one.
    toTab.GetObject().SetActive(IsOwnMembership());
  });
}

// ---- Showing it ----

void ClanInfoFragment::ShowTab(InfoType tab) {
  // The exchange gives the tab being left and stores the new one, which UpdateApplicants below
  // already reads. Going from Requests to Users after an answer makes this true.
  const bool leavesAnswers = std::exchange(currentTab, tab) == InfoType::Requests && requests->HasAnswers();
  infoRoot->SetActive(tab == InfoType::Info);
  usersController->GetObject().SetActive(tab == InfoType::Users);
  requests->GetObject().SetActive(tab == InfoType::Requests);
  badgesPage->SetActive(tab == InfoType::Badges);
  if (tab != InfoType::Users) SetCanScrollToTop(false);
  if (leavesAnswers) ReloadClan(this).Forget();  // the other tabs do not know the new members yet
  UpdateApplicants();
}

bool ClanInfoFragment::HasRequestsToAnswer() const {
  // The role belongs to the player's own clan, so membership of this one has to be tested with it.
  return IsOwnMembership() && IsModerator(State().Role()) && clan->JoinRequests() > 0;
}

void ClanInfoFragment::UpdateViews() {
  header->Show(Core(), *clan);
  usersController->SetUsers(clan->Users());
  inviteContainer->SetActive(IsOwnMembership() && CanInviteFriends());
  inviteCodeText->SetText(engine::Literal(ValidateHelper::FormatClanTag(clan->Tag)));
  ShowRequestsCount();
}

void ClanInfoFragment::ShowRequestsCount() {
  // An open tab stays on offer even when its last application has been answered, or it would
  // vanish under the player. Once he has left it, the next update withdraws it.
  tabs->Offer(InfoType::Requests, HasRequestsToAnswer() || currentTab == InfoType::Requests);
  requestsCountText->SetText(std::to_string(clan->JoinRequests()));
  // The parent is switched, so whatever surrounds the number goes with it.
  requestsCountText->GetObject().Parent()->SetActive(HasRequestsToAnswer());
}

// Somebody may have applied or withdrawn since the list was loaded.
void ClanInfoFragment::UpdateApplicants() {
  // Compares with the current record, so callers that may have a replaced one run FollowState
  // first.
  if (currentTab == InfoType::Requests && requests->IsOutOfDate(*clan)) ReloadClan(this).Forget();
}

engine::Task<> ClanInfoFragment::ReloadClan(Self self) {
  if (!self) co_return;
  // Handed on for another try, which may come after the page has closed; that is why the method
  // begins by testing self.
  const auto repeat = [self] { ReloadClan(self).Forget(); };
  const auto loaded = co_await LoadShownClan(self.Get(), self->clan, repeat);
  if (!loaded) co_return;
  self->clan = loaded->clan;
  self->UpdateViews();
  // Only the branch without applicants hides the page loader here. The other passes the page on to
  // Load.
  if (self->HasRequestsToAnswer()) {
    self->requests->Load(*self);
  } else {
    self->requests->Clear();
    self->HidePageLoader();
  }
  self->reloaded.Raise(self->clan);
  // A validated result needs no more. Otherwise the list already shows the members, and is set a
  // second time once their profiles have been loaded.
  if (loaded->validated) co_return;

  const AsyncResult profiles = co_await self->Core().LoadPlayersForClanAsync(self->clan, true);
  if (!profiles.Success()) co_return LogFailure("OnClanReloaded", profiles);
  // Reads the clan anew, because it may have been replaced during the wait.
  if (self) self->usersController->SetUsers(self->clan->Users());
}

// ---- Its members ----

void ClanInfoFragment::OnUserSelected(const UserPtr& user) {
  const Self self = this;
  const auto openProfile = [self, user] {
    if (self) self->Fragments().ShowFragment(Screens::ShowClanPlayer{user->Id, nullptr, user, self->clan});
  };
  // A role counts only in its own clan: the leader of another clan has None here, and goes
  // straight to the profile.
  const ClanRole own = State().IsUserClan(clan.get()) ? State().Role() : ClanRole::None;
  if (!IsModerator(own) || State().IsCurrentUser(user.get()) || !Context() ||
      Core().Configuration().clanInfoFragmentSkipContextMenu)
    return openProfile();

  // Copied out, so the menu's callbacks do not depend on a record that a reload may replace.
  const std::string id = user->Id, name = State().ProfileCache()->GetCachedPlayer(id)->ShownName();
  const bool leads = IsModerator(user->Role);
  Menu::Builder menu(Context()->Preferences());
  menu.AddPlayerMenuItem(id, openProfile, true);
  if (IsAdministrator(own)) {
    // The flag is whether to promote: a plain member has leads false and is promoted, a moderator
    // is demoted.
    const auto changeRole = [self, id, leads] { ChangeRole(self, id, !leads).Forget(); };
    leads ? menu.AddDemoteItem(changeRole) : menu.AddPromoteItem(changeRole);
  }
  // A moderator may kick plain members only; an administrator may kick moderators too.
  if (IsAdministrator(own) || !leads)
    menu.AddKickItem([self, id, name] {
      Ask(AlertsBuilder::CreateKickUserAlert(name, [self, id] { KickUser(self, id).Forget(); }));
    });
  Context()->ShowContextMenu(menu.Build());
}

engine::Task<> ClanInfoFragment::ChangeRole(Self self, std::string playerId, bool promotes) {
  const auto repeat = [=] { ChangeRole(self, playerId, promotes).Forget(); };
  // The new role is not written into the list here; it arrives with the reloaded clan.
  if (co_await ChangeMemberRole(self.Get(), playerId, promotes, repeat)) co_await ReloadClan(self);
}

engine::Task<> ClanInfoFragment::KickUser(Self self, std::string playerId) {
  if (co_await KickMember(self.Get(), playerId)) co_await ReloadClan(self);
}

// ---- Joining and leaving ----

Question ClanInfoFragment::ExitQuestion(Block<> onAccept, Block<> onCancel) const {
  const ClanRole role = State().Role();
  // The administrator is tested first, because the roles overlap and his leaving destroys the
  // clan. Whoever is no member has only an application to withdraw.
  const auto create = IsAdministrator(role) ? AlertsBuilder::CreateDestroyClanAlert
                      : IsClanMember(role)  ? AlertsBuilder::CreateLeaveClanAlert
                                            : AlertsBuilder::CreateWithdrawAlert;
  return create(std::move(onAccept), std::move(onCancel));
}

void ClanInfoFragment::BeginJoining() {
  // The request starts after the loader's delay, in which the page may close; JoinClan tests for
  // that.
  header->joinButton->ShowLoader([self = Self(this)] { JoinClan(self).Forget(); });
}

engine::Task<> ClanInfoFragment::JoinClan(Self self) {
  if (!self) co_return;
  // The present clan or application has to go first. A yes leads through ExitFromClan back to this
  // method, while a no only frees the button.
  if (self->State().IsUserInClan()) {
    co_return Ask(self->ExitQuestion(
        [self] {
          if (self) ExitFromClan(self, true).Forget();
        },
        [self] {
          if (self) self->header->joinButton->HideLoader(false);
        }));
  }
  const AsyncResult joined = co_await self->Core().JoinClan(self->clan);
  if (!self) co_return;
  // The loader is left running on this path, since the page closes with it.
  if (joined.Success()) {
    self->CloseAllRequest();
    co_return Clans::Core()->CloseAllBesides<LandingPanelBase>();
  }
  self->header->joinButton->HideLoader(false);
  // A clan without free slots is only logged; other failures are also reported with a text.
  joined.ErrorCode == ClanErrorCodes::JoinClanNoSlotsErrorCode
      ? LogFailure("OnJoinFailed", joined)
      : ReportFailure("OnJoinFailed", joined, LocalizationKeys::notificationErrorJoinClan);
  if (!MayHaveWorked(joined)) co_return co_await ReloadClan(self);  // which shows why
  // The join may have gone through although no answer came. The new try passes the IsUserInClan
  // test again, so it does not join blindly.
  self->ShowPageError(joined, [self] { self->BeginJoining(); });
}

// It may have filled up or gone since it was loaded. Then he keeps the clan that he has.
engine::Task<bool> ClanInfoFragment::CanStillBeJoined(Self self) {
  co_await self->Core().GetClan(self->clan);
  // True lets the exit go on without the page, as the player has already agreed to it.
  if (!self) co_return true;
  self->header->Show(self->Core(), *self->clan);
  // The button itself is the answer: Show has just switched it by room, score and deletion, so
  // those rules stay in one place.
  if (self->header->joinButton->GetObject().IsSwitchedOn()) co_return true;
  self->header->joinButton->HideLoader(false);
  self->HidePageLoader();
  co_return false;
}

// The screen may have closed while the player was asked; his yes counts all the same.
engine::Task<> ClanInfoFragment::ExitFromClan(Self self, bool joinsThisOne) {
  if (self) self->ShowPageLoader();
  // Holds the clan by itself, so that joining can follow even if the page closes meanwhile. Null
  // means that he only leaves.
  const ClanPtr next = self && joinsThisOne ? self->clan : nullptr;
  if (next && !co_await CanStillBeJoined(self)) co_return;
  // Taken from the global core, because self may be gone by now.
  AsyncResult left = co_await Clans::Core()->LeaveClan();
  // The server does not have him where the game thought he was.
  if (!left.Success() && !Clans::Core()->State().Validated()) left = co_await Clans::Core()->Validate();
  // Nobody is left to show a result to, so the join goes directly to the core.
  if (!self && next && left.Success()) Clans::Core()->JoinClan(next).Forget();
  if (!self) co_return;
  // A validation can succeed and still find him in a clan, so success alone does not prove that he
  // has left.
  if (left.Success() && !self->State().IsUserInClan())
    co_return joinsThisOne ? JoinClan(self).Forget() : self->CloseRequest();

  if (joinsThisOne) self->header->joinButton->HideLoader(false);
  // Here the call succeeded but the state still has him in a clan; the page is loaded again to
  // show how things stand.
  if (left.Success()) co_return co_await ReloadClan(self);
  ReportFailure("OnExitFailed", left, LocalizationKeys::notificationErrorClanExitFailed);
  self->ShowPageError(left, [self, joinsThisOne] { ExitFromClan(self, joinsThisOne).Forget(); });
}

void DeclareClanPage() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<ClanInfoFragment>("ClanInfoFragment");
  types.Add<ClanInfoController>("ClanInfoController");
  types.Add<ClanInfoSwitchController>("ClanInfoSwitchController");
  types.Add<JoinButtonController>("JoinButtonController");
  types.Add<EngagedButtonController>("EngagedButtonController");
  types.Add<UsersListController>("UsersListController");
  types.Add<UserCellController>("UserCellController");
  types.Add<JoinRequestList>("JoinRequestList");
  types.Add<JoinRequestCell>("JoinRequestCell");
  DeclareClanScreen<ClanJoinRequestsFragment>("ClanJoinRequestsFragment", &ClanFragments::clanJoinRequests);
  // This way in carries its own clan with the request, unlike the two below.
  DeclareClanRequest<ClanInfoFragment, ShowClanInfo>(&ClanFragments::clanInfo);

  // These two mean the player's own clan, and show nothing without one.
  engine::The<ClanExtensions>().fragments.push_back(
      [](Screens::FragmentCatalogue& catalogue, ClanCore& core) {
        const std::string& address = core.Configuration().fragments.clanInfo;
        // Asked through the core each time and not fixed at registration, since the player may
        // join or leave a clan in between.
        const auto hasClan = [&core](const auto&) { return core.State().Clan() != nullptr; };
        const auto inject = [&core](ClanInfoFragment& view, FragmentsSystem& system, const auto&) {
          view.Connect(core, system);
          // Takes the clan that the state has at the moment of opening.
          view.Inject({core.State().Clan()});
        };
        catalogue.Add<ClanInfoFragment>(ClanInfoFragment::Kind, address, inject, hasClan);
        catalogue.Add<ClanInfoFragment, Screens::ShowClanUpgrades>(address, inject, hasClan);
      });
}

}  // namespace Tovaru::Clans
