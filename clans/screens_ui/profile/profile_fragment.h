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
  void OnFocus() override { LoadPlayer(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ClanFragment::Fields(self, field);
    field("facts", self.facts, {.required = true});
    field("weeklyScoreText", self.weeklyScoreText, {.required = true});
    field("onlineContainer", self.onlineContainer, {.required = true});
    field("onlineText", self.onlineText, {.required = true});
    field("clansObjects", self.clansObjects);
    field("clanText", self.clanText);
    field("badgePlaceholderContainer", self.badgePlaceholderContainer, {.required = true});
    field("badgeImage", self.badgeImage, {.required = true});
    field("badgesController", self.badgesController, {.required = true});
    field("submitControl", self.submitControl, {.required = true});
    field("actionsController", self.actionsController, {.required = true});
  }

 private:
  using Self = engine::Ref<ProfileFragment>;
  void LoadPlayer();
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
  std::vector<engine::Ref<engine::Object>> clansObjects;  // seen while his clan is known
  engine::Ref<GameCore::AddressableSpriteView> badgeImage;
  engine::Ref<Badges::ProfileBadgesController> badgesController;
  engine::Ref<GameServer::SubmitControl> submitControl;
  engine::Ref<ProfileClanActionsController> actionsController;

  std::string playerId;
  UserPtr user;  // or none
  ClanPtr clan;  // or none
  GameServer::ProfilePtr profile;
};

void DeclareClanProfile();

}  // namespace Tovaru::Clans
