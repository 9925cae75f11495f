/*
 * Holds one clan and the tab to show, and lets the player join, leave or manage that clan. A
 * request arrives through Inject, and OnStarted and OnFocus come after it on the engine's side.
 * Work that waits for the server runs in static coroutines that take the page as a Ref, so nothing
 * hangs on a bare this while they are suspended. Others can listen to OnClanReload but get only a
 * const event.
 */
#pragma once
#include "clans/screens_ui/badges/clan_badge_views.h"
#include "clans/screens_ui/clan_page/clan_header.h"
#include "clans/screens_ui/clan_page/join_requests.h"
#include "clans/screens_ui/clan_page/members.h"
#include "clans/widgets/alerts_builder.h"
#include "clans/widgets/parts/choice_switch.h"

namespace Tovaru::Clans {

using ClanInfoSwitchController = ChoiceSwitch<InfoType>;  // switches between the parts of a clan's page

// Any clan: where it is joined and left, and where its leaders manage its members.
class ClanInfoFragment final : public ClanFragment<ClanFragmentKind::ClanInfo> {
 public:
  // Only stores the request and draws nothing. The clan may have been built from its id alone, so
  // its other fields cannot be relied on yet.
  void Inject(const ShowClanInfo& request) { clan = request.clan, currentTab = request.tab; }
  const engine::Event<const ClanPtr&>& OnClanReload() const { return reloaded; }

  void OnStarted() override;
  void OnFocus() override;
  void LostFocus() override { usersController->LostFocus(); }

  // Since self is deduced, one list serves const and mutable pages. The clan, the current tab,
  // hasStarted and the event source are left out, being run-time state and not wired references.
  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("header", self.header);
    field("tabs", self.tabs);
    field("infoRoot", self.infoRoot);
    field("usersController", self.usersController);
    field("requests", self.requests);
    field("requestsCountText", self.requestsCountText);
    field("inviteContainer", self.inviteContainer);
    field("inviteCodeText", self.inviteCodeText);
    field("inviteCodeButton", self.inviteCodeButton);
    field("badgesPage", self.badgesPage);
    field("infoBadgesController", self.infoBadgesController);
    field("badgesController", self.badgesController);
  }

 private:
  using Self = engine::Ref<ClanInfoFragment>;
  void WireButtons();
  void StartBadges();
  void ShowTab(InfoType tab);
  void FollowState();
  void UpdateViews();
  void ShowRequestsCount();
  void UpdateApplicants();
  // Both tests are needed: the page can show a foreign clan, and the state can tie the player to
  // this one under a role that is not yet a member's.
  bool IsOwnMembership() const { return State().IsUserClan(clan.get()) && IsClanMember(State().Role()); }
  bool HasRequestsToAnswer() const;
  static engine::Task<> ReloadClan(Self self);

  void OnUserSelected(const UserPtr& user);
  // The id is taken by value because the coroutine can outlive the string it was called with.
  static engine::Task<> ChangeRole(Self self, std::string playerId, bool promotes);
  static engine::Task<> KickUser(Self self, std::string playerId);

  Question ExitQuestion(Block<> onAccept, Block<> onCancel = {}) const;
  void BeginJoining();
  static engine::Task<> JoinClan(Self self);
  static engine::Task<bool> CanStillBeJoined(Self self);
  static engine::Task<> ExitFromClan(Self self, bool joinsThisOne);

  engine::Ref<ClanInfoController> header;
  engine::Ref<ClanInfoSwitchController> tabs;
  engine::Ref<engine::Object> infoRoot, inviteContainer, badgesPage;
  engine::Ref<UsersListController> usersController;
  engine::Ref<JoinRequestList> requests;
  engine::Ref<engine::ui::Label> requestsCountText, inviteCodeText;
  engine::Ref<engine::ui::Button> inviteCodeButton;
  engine::Ref<Badges::ClanInfoBadgesController> infoBadgesController;
  engine::Ref<Badges::ClanBadgesController> badgesController;

  ClanPtr clan;
  InfoType currentTab = InfoType::Info;
  bool hasStarted = false;
  engine::EventSource<const ClanPtr&> reloaded;
};

void DeclareClanPage();

}  // namespace Tovaru::Clans
