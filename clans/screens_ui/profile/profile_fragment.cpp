/*
 * Draws one player's profile and carries out the role changes and kicks that the viewer asks for.
 * Inject settles the player and the clan record, OnStarted wires the buttons and starts
 * LoadPlayer, and UpdateProfile draws from profile, user and clan. A role change or kick that went
 * through leads to ReloadClan, which replaces clan and user and draws again. The tasks are static
 * and hold a Self, so that they can tell after a wait whether the screen is still there.
 */
#include "clans/screens_ui/profile/profile_fragment.h"

#include "clans/core/localization_keys.h"
#include "clans/core/modules/module_roles.h"
#include "clans/screens_ui/profile/member_requests.h"
#include "clans/widgets/alerts_builder.h"
#include "clans/widgets/parts/player_info.h"
#include "clans/widgets/parts/player_rows.h"
#include "engine/render/rich_text.h"
#include "framework/backend/game_server/profile_cache.h"

namespace Tovaru::Clans {

// The core changes these records in place, and the screen follows it.
void ProfileFragment::Inject(const Screens::ShowClanPlayer& request) {
  // A profile in the request wins over the bare id, which serves when none came along.
  playerId = request.player ? request.player->Id : request.playerId;
  clan = std::const_pointer_cast<Model::Clan>(request.clan);
  user = std::const_pointer_cast<ClanUser>(request.user);
  // May stay null, when the clan's list doesn't have him; the drawing code allows for that.
  if (!user && clan) user = clan->GetUser(playerId);
  badgesController->Inject(Core(), &Fragments());
  // The profile isn't loaded yet, hence the null; UpdateProfile hands it over later.
  actionsController->SetData(clan, user, nullptr);
}

void ProfileFragment::OnStarted() {
  ClanFragment::OnStarted();
  bag += submitControl->SubmitButton().OnClick().Subscribe(
      [this] { Fragments().ShowFragment(Screens::PlayerFragmentKind::PlayerEdit); });
  bag += actionsController->OnPromote().Subscribe([this] { ChangeRole(this, true).Forget(); });
  bag += actionsController->OnDemote().Subscribe([this] { ChangeRole(this, false).Forget(); });
  bag += actionsController->OnKick().Subscribe([this] { AskToKick(); });
  auto* badges = State().Modules().Find<IPlayerBadges>();
  if (badges && State().ProfileCache()->IsLocalPlayer(playerId)) {
    bag += badges->OnBadgesUpdate().Subscribe([this] {
      // An update can come before LoadPlayer is done, and CheckBadge dereferences the profile.
      // Nothing is lost by skipping it, since UpdateProfile ends with the same check.
      if (profile) CheckBadge();
    });
  }
  LoadPlayer(this).Forget();
}

// ---- Showing him ----

engine::Task<> ProfileFragment::LoadPlayer(Self self) {
  self->ShowPageLoader();
  const auto loaded = co_await self->State().ProfileCache()->GetPlayerAsync(self->playerId);
  if (!self) co_return;
  if (!loaded.Success()) {
    ReportFailure("OnPlayerGetFailed", loaded, LocalizationKeys::NotificationErrorNetworkConnection);
    // The retry holds a Self, not a bare this, and starts the load from the top.
    co_return self->ShowPageError(loaded, [self] { LoadPlayer(self).Forget(); });
  }
  self->profile = loaded.Result;
  self->UpdateProfile();
  self->HidePageLoader();
}

void ProfileFragment::UpdateProfile() {
  const bool isMe = profile->IsLocal();  // whose new score the clan hears of later
  // Another member's score comes from the clan's record; without a record, or for the local
  // player, the profile's own is used.
  facts->Show(*profile, user && !isMe ? user->Score : profile->Score(), Core().ProfileIcons());
  ShowMembership();
  submitControl->Hide(true);
  if (profile->IsLocal() && State().Registered()) submitControl->Show();
  const bool isMember = clan && user && IsClanMember(user->Role);  // and no applicant
  for (const auto& object : clansObjects) object->SetActive(isMember);
  if (clanText && clan) clanText->SetText(engine::Literal(clan->Title));
  actionsController->SetData(clan, user, profile);
  CheckBadge();
}

void ProfileFragment::ShowMembership() {
  onlineContainer->SetActive(user != nullptr);
  user ? ShowActivity(*user, *profile, onlineText.Get(), *weeklyScoreText)
       : weeklyScoreText->GetObject().SetActive(false);
}

void ProfileFragment::CheckBadge() {
  const AddressableSprites::AddressableSprite icon = WornBadgeIcon(*profile);
  const bool isShown = profile->IsLocal() && icon.Exists();
  // The placeholder asks for an empty badge id and the image for an existing icon, so a worn badge
  // without an icon shows neither.
  badgePlaceholderContainer->SetActive(profile->IsLocal() && profile->ActiveBadge().Id.empty());
  badgeImage->GetObject().SetActive(isShown);
  if (isShown) badgeImage->SetSprite(icon).Forget();
  if (State().Modules().IsUserBadgesModuleActive()) badgesController->SetData(*profile);
}

// ---- Acting on him ----

engine::Task<> ProfileFragment::ChangeRole(Self self, bool promotes) {
  // Repeats the whole step, so that a retry that works is followed by the reload too.
  const auto repeat = [self, promotes] { ChangeRole(self, promotes).Forget(); };
  if (co_await ChangeMemberRole(self.Get(), self->playerId, promotes, repeat)) co_await ReloadClan(self);
}

void ProfileFragment::AskToKick() {
  // Without a profile there is no name to put into the question.
  if (!profile) return;
  Ask(AlertsBuilder::CreateKickUserAlert(
      profile->ShownName(), [self = Self(this), id = playerId] { KickUser(self, id).Forget(); }));
}

// The screen may have closed while the player was asked; his yes counts all the same.
engine::Task<> ProfileFragment::KickUser(Self self, std::string id) {
  // The Ref may be empty by now, which is why the id travels as a copy of its own; KickMember
  // accepts the null that Get then gives.
  if (co_await KickMember(self.Get(), id)) co_await ReloadClan(self);
}

engine::Task<> ProfileFragment::ReloadClan(Self self) {
  if (!self) co_return;
  // Repeats the loading alone: the role change or kick before it has already been settled.
  const auto repeat = [self] { ReloadClan(self).Forget(); };
  const auto loaded = co_await LoadShownClan(self.Get(), self->clan, repeat);
  if (!loaded) co_return;
  const UserPtr member = loaded->clan->GetUser(self->playerId);
  // Once he is off the list the clan is dropped, which makes isMember false in UpdateProfile and
  // hides the clan's objects. His last record stays in user.
  self->clan = member ? loaded->clan : nullptr;
  if (member) self->user = member;  // the record that it was opened with may be of another copy of the clan
  self->UpdateProfile();
  self->HidePageLoader();
}

void DeclareClanProfile() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<ProfileFragment>("ProfileFragment");
  types.Add<ProfileClanActionsController>("ProfileClanActionsController");
  types.Add<ProfileClanActionButtonController>("ProfileClanActionButtonController");
  types.Add<ProfilePingController>("ProfilePingController");
  // Ties the fragment to ShowClanPlayer, the request type that Inject takes.
  DeclareClanRequest<ProfileFragment, Screens::ShowClanPlayer>(&ClanFragments::profile);
}

}  // namespace Tovaru::Clans
