/*
 * Declares the screen that shows one player and the actions open to the viewer. Inject has to come
 * first, since loading goes by the playerId it sets; starting and focus then both call LoadPlayer.
 * Work that waits for an answer sits in static tasks that take a Ref in place of this.
 */
#pragma once
#include "clans/screens_ui/badges/profile_badges.h"
#include "clans/screens_ui/profile/clan_actions.h"
#include "clans/widgets/clan_screens.h"
#include "framework/backend/profile_ui/profile_facts.h"
#include "framework/backend/profile_ui/submit_control.h"

namespace Tovaru::Clans {

// One player, and what the viewer can do with him in his clan.
class ProfileFragment final : public ClanFragment<ClanFragmentKind::Player> {
 public:
  void Inject(const Screens::ShowClanPlayer& request);
  void OnStarted() override;
  // Asks for the profile again, so that a change made on another screen, such as PlayerEdit, can
  // show.
  void OnFocus() override { LoadPlayer(this).Forget(); }

  static void Fields(auto& self, auto& field) {
    // Adds the fields of the base, which would otherwise be left out.
    ClanFragment::Fields(self, field);
    field("facts", self.facts);
    field("weeklyScoreText", self.weeklyScoreText);
    field("onlineContainer", self.onlineContainer);
    field("onlineText", self.onlineText);
    field("clansObjects", self.clansObjects);
    // The one widget here that may be missing; UpdateProfile tests it before use.
    field("clanText", self.clanText, {.optional = true});
    field("badgePlaceholderContainer", self.badgePlaceholderContainer);
    field("badgeImage", self.badgeImage);
    field("badgesController", self.badgesController);
    field("submitControl", self.submitControl);
    field("actionsController", self.actionsController);
  }

 private:
  using Self = engine::Ref<ProfileFragment>;
  static engine::Task<> LoadPlayer(Self self);
  void UpdateProfile();
  void ShowMembership();
  void CheckBadge();
  void AskToKick();
  static engine::Task<> ChangeRole(Self self, bool promotes);
  static engine::Task<> KickUser(Self self, std::string id);
  static engine::Task<> ReloadClan(Self self);

  engine::Ref<GameServer::ProfileFacts> facts;
  engine::Ref<engine::ui::Label> weeklyScoreText, onlineText, clanText;
  engine::Ref<engine::Object> onlineContainer, badgePlaceholderContainer;
  std::vector<engine::Ref<engine::Object>> clansObjects;  // seen while he is known to be in a clan
  engine::Ref<GameCore::AddressableSpriteView> badgeImage;
  engine::Ref<Badges::ProfileBadgesController> badgesController;
  engine::Ref<GameServer::SubmitControl> submitControl;
  engine::Ref<ProfileClanActionsController> actionsController;

  std::string playerId;
  // Keeps his last record after he has left the clan, so it doesn't prove membership without clan.
  UserPtr user;  // or none
  // Set to null by ReloadClan when he is no longer on the list.
  ClanPtr clan;  // or none
  // Null until LoadPlayer has succeeded once; UpdateProfile and the methods it calls need it.
  GameServer::ProfilePtr profile;
};

void DeclareClanProfile();

}  // namespace Tovaru::Clans
