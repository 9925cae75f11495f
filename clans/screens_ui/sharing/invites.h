#pragma once
#include "clans/widgets/clan_screens.h"
#include "framework/backend/game_server/player_profile.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"
#include "framework/backend/referrals/referrals.h"
#include "framework/ui/widgets/button_loaders.h"

namespace Tovaru::Clans {

// A friend who has come through the player's link.
class InviteCellController final : public engine::Component {
 public:
  void SetData(const GameServer::IPlayerProfile& profile);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("icon", self.icon, {.required = true});
    field("nicknameText", self.nicknameText, {.required = true});
    field("currencyIconView", self.currencyIconView);
  }

 private:
  engine::Ref<GameServer::PredefinedIconView> icon;
  engine::Ref<engine::ui::Label> nicknameText;
  engine::Ref<GameCore::SpritePackView> currencyIconView;
};

// The button of a reward that waits. After its press it loads until it is told the outcome.
class RewardController final : public engine::Component {
 public:
  void Inject(double reward, Block<> onClick);
  void RewardTaken();
  void RewardNotTaken();

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("rewardText", self.rewardText, {.required = true});
    field("button", self.button, {.required = true});
    field("buttonAnimator", self.buttonAnimator, {.required = true});
    field("awardGroup", self.awardGroup, {.required = true});
    field("takenGroup", self.takenGroup, {.required = true});
  }

 private:
  void StartLoading();

  engine::Ref<engine::ui::Label> rewardText;
  engine::Ref<engine::ui::Button> button;
  engine::Ref<GameCore::ButtonLoaderAnimator> buttonAnimator;
  engine::Ref<engine::ui::Group> awardGroup, takenGroup;
};

// The player's link and his clan's code to pass on, and who has followed the link.
class InvitesFragment final : public ClanFragment<ClanFragmentKind::Invites> {
 public:
  void OnStarted() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ClanFragment::Fields(self, field);
    field("availableTemplate", self.availableTemplate, {.required = true});
    field("collectedTemplate", self.collectedTemplate, {.required = true});
    field("uncollectedTemplate", self.uncollectedTemplate, {.required = true});
    field("title", self.title, {.required = true});
    field("clanCodeContainer", self.clanCodeContainer, {.required = true});
    field("clanCodeDescription", self.clanCodeDescription, {.required = true});
    field("clanCodeButton", self.clanCodeButton, {.required = true});
    field("linkText", self.linkText, {.required = true});
    field("linkCodeButton", self.linkCodeButton, {.required = true});
    field("rewardText", self.rewardText, {.required = true});
    field("currencyImage", self.currencyImage, {.required = true});
    field("noEventsCap", self.noEventsCap, {.required = true});
    field("availableRoot", self.availableRoot, {.required = true});
    field("collectedRoot", self.collectedRoot, {.required = true});
    field("uncollectedRoot", self.uncollectedRoot, {.required = true});
  }

 private:
  using Self = engine::Ref<InvitesFragment>;
  static engine::Task<> LoadAll(Self self);
  static engine::Task<> TakeReward(Self self, std::string installationId);
  void ShowFailure(std::string_view step, const AsyncResult& failure);
  void UpdateView(const Referrals::RewardInformation& information);
  void AddInstall(const Referrals::RewardedItem& install);
  void Share(std::string_view link, const std::string& text) const;
  std::string ClanTag() const;

  std::string availableTemplate, collectedTemplate, uncollectedTemplate;
  engine::Ref<engine::ui::Label> title, clanCodeDescription, linkText, rewardText;
  engine::Ref<engine::ui::Button> clanCodeButton, linkCodeButton;
  engine::Ref<GameCore::SpritePackView> currencyImage;
  engine::Ref<engine::Object> clanCodeContainer, noEventsCap;
  engine::Ref<engine::Object> availableRoot, collectedRoot, uncollectedRoot;  // off until they have a row

  engine::Ref<Referrals::IReferralsModule> referrals;
  std::map<std::string, engine::Ref<RewardController>> rewardButtons;  // by installation, until it is paid
};

// What support has to know of the player's game, and the ways to reach it.
class SupportFragment final : public ClanFragment<ClanFragmentKind::Support> {
 public:
  void OnStarted() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ClanFragment::Fields(self, field);
    field("playerIdText", self.playerIdText, {.required = true});
    field("gameVersionText", self.gameVersionText, {.required = true});
    field("osVersionText", self.osVersionText, {.required = true});
    field("deviceModelText", self.deviceModelText, {.required = true});
    field("socialPageLinkText", self.socialPageLinkText, {.required = true});
    field("mailLinkText", self.mailLinkText, {.required = true});
    field("supportButton", self.supportButton, {.required = true});
    field("socialPageButton", self.socialPageButton, {.required = true});
    field("mailButton", self.mailButton, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> playerIdText, gameVersionText, osVersionText, deviceModelText,
      socialPageLinkText, mailLinkText;
  engine::Ref<engine::ui::Button> supportButton, socialPageButton, mailButton;
};

// The maker's other games, and the way to their page in the store.
class GamesFragment final : public ClanFragment<ClanFragmentKind::Games> {
 public:
  void OnStarted() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ClanFragment::Fields(self, field);
    field("devButton", self.devButton, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Button> devButton;
};

void DeclareClanSharing();

}  // namespace Tovaru::Clans
