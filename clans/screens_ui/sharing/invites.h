/*
 * Declares the invites, support and other-games screens, with two components for the rows of the
 * invites. Each class pairs its widgets with string names in Fields, and each screen does its
 * start-up in OnStarted. The invites screen runs its asynchronous work in static coroutines that
 * carry a Ref to the screen. It keeps its reward buttons by installation id, the same id that
 * TakeReward receives, so that an outcome can be led back to the button that was pressed.
 */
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

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("nicknameText", self.nicknameText);
    // A row may be laid out without this view, so test the reference before using it.
    field("currencyIconView", self.currencyIconView, {.optional = true});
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
  // One of these two has to follow each press, after a failure as well, or the button goes on
  // loading.
  void RewardTaken();
  void RewardNotTaken();

  static void Fields(auto& self, auto& field) {
    field("rewardText", self.rewardText);
    field("button", self.button);
    field("buttonAnimator", self.buttonAnimator);
    field("awardGroup", self.awardGroup);
    field("takenGroup", self.takenGroup);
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

  static void Fields(auto& self, auto& field) {
    // Fields of this class hides the one it inherits, so the base's has to be called by name.
    // Without this line the base's own fields would not be visited.
    ClanFragment::Fields(self, field);
    // The templates are strings, not references to objects in the layout, and unlike the widgets
    // below they are marked as required.
    field("availableTemplate", self.availableTemplate, {.required = true});
    field("collectedTemplate", self.collectedTemplate, {.required = true});
    field("uncollectedTemplate", self.uncollectedTemplate, {.required = true});
    field("title", self.title);
    field("clanCodeContainer", self.clanCodeContainer);
    field("clanCodeDescription", self.clanCodeDescription);
    field("clanCodeButton", self.clanCodeButton);
    field("linkText", self.linkText);
    field("linkCodeButton", self.linkCodeButton);
    field("rewardText", self.rewardText);
    field("currencyImage", self.currencyImage);
    field("noEventsCap", self.noEventsCap);
    field("availableRoot", self.availableRoot);
    field("collectedRoot", self.collectedRoot);
    field("uncollectedRoot", self.uncollectedRoot);
  }

 private:
  using Self = engine::Ref<InvitesFragment>;
  // Static, with a Ref in place of this: the screen can be gone when an awaited call returns, and
  // a Ref can then be tested where a bare pointer would dangle.
  static engine::Task<> LoadAll(Self self);
  // The id comes by value because the coroutine can outlive the caller's string; a reference could
  // dangle after the first co_await.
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
  // A map holds one button for an id, so two rows for the same installation cannot both be found
  // here.
  std::map<std::string, engine::Ref<RewardController>> rewardButtons;  // by installation, until it is paid
};

// What support has to know of the player's game, and the ways to reach it.
class SupportFragment final : public ClanFragment<ClanFragmentKind::Support> {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("playerIdText", self.playerIdText);
    field("gameVersionText", self.gameVersionText);
    field("osVersionText", self.osVersionText);
    field("deviceModelText", self.deviceModelText);
    field("socialPageLinkText", self.socialPageLinkText);
    field("mailLinkText", self.mailLinkText);
    field("supportButton", self.supportButton);
    field("socialPageButton", self.socialPageButton);
    field("mailButton", self.mailButton);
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

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("devButton", self.devButton);
  }

 private:
  engine::Ref<engine::ui::Button> devButton;
};

void DeclareClanSharing();

}  // namespace Tovaru::Clans
