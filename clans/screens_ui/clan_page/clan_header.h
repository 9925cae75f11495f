#pragma once
#include "clans/core/clan_core.h"
#include "engine/ui/label.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"
#include "framework/ui/widgets/button_loaders.h"

namespace Tovaru::Clans {

bool CanInviteFriends();  // the game has referrals

// Joins an open clan and applies to a closed one. It has a button and its loader on its object.
class JoinButtonController final : public engine::Component {
 public:
  static constexpr float Delay = 0.6f;  // real seconds, before the request and after it

  engine::ui::Button& Button() const { return GetObject().Get<engine::ui::Button>(); }
  void SetDataFromClan(const Model::Clan& clan);
  void ShowLoader(Block<> onShowed);
  void HideLoader(bool success);
  void OnActivated() override { Button().SetInteractable(true); }  // its loader ended when it was hidden

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("buttonIcon", self.buttonIcon, {.required = true});
    field("title", self.title, {.required = true});
    field("subtitle", self.subtitle, {.required = true});
    field("publicClanIcon", self.publicClanIcon, {.required = true});
    field("privateClanIcon", self.privateClanIcon, {.required = true});
  }

 private:
  GameCore::ButtonLoaderAnimator& Loader() const { return GetObject().Get<GameCore::ButtonLoaderAnimator>(); }

  engine::Ref<GameCore::AddressableSpriteView> buttonIcon;
  engine::Ref<engine::ui::Label> title, subtitle;
  AddressableSprites::AddressableSprite publicClanIcon, privateClanIcon;
};

// Stands in the place of the join button, and says why.
class EngagedButtonController final : public engine::Component {
 public:
  void SetBlockedByUserAmount();
  void SetBlockedByScore(double score);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("scoreContainer", self.scoreContainer, {.required = true});
    field("userAmountContainer", self.userAmountContainer, {.required = true});
    field("neededScoreText", self.neededScoreText, {.required = true});
  }

 private:
  engine::Ref<engine::Object> scoreContainer, userAmountContainer;
  engine::Ref<engine::ui::Label> neededScoreText;
};

// What there is to know of a clan, and the buttons for what the viewer can do with it.
class ClanInfoController final : public engine::Component {
 public:
  void Show(const ClanCore& core, const Model::Clan& shown);

  engine::Ref<engine::ui::Button> editButton, inviteButton, exitButton, joinCancelButton;
  engine::Ref<JoinButtonController> joinButton;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("clanNameText", self.clanNameText, {.required = true});
    field("clanDescText", self.clanDescText, {.required = true});
    field("crest", self.crest, {.required = true});
    field("countryFlag", self.countryFlag, {.required = true});
    field("privacyMarker", self.privacyMarker, {.required = true});
    field("worldPlaceTexts", self.worldPlaceTexts);
    field("localPlaceText", self.localPlaceText, {.required = true});
    field("localPlaceCountryText", self.localPlaceCountryText, {.required = true});
    field("createDateText", self.createDateText, {.required = true});
    field("clanScoreText", self.clanScoreText, {.required = true});
    field("userAmountText", self.userAmountText, {.required = true});
    field("joinRequirementText", self.joinRequirementText, {.required = true});
    field("scoreImages", self.scoreImages);
    field("inClanButtons", self.inClanButtons, {.required = true});
    field("editButton", self.editButton, {.required = true});
    field("inviteButton", self.inviteButton, {.required = true});
    field("exitButton", self.exitButton, {.required = true});
    field("joinCancelButton", self.joinCancelButton, {.required = true});
    field("joinButton", self.joinButton, {.required = true});
    field("engagedButton", self.engagedButton, {.required = true});
  }

 private:
  void UpdateTexts(const Model::Clan& clan);
  void UpdateControlButtons(const IState& state, const Model::Clan& clan);

  engine::Ref<engine::ui::Label> clanNameText, clanDescText, localPlaceText, localPlaceCountryText,
      createDateText;
  engine::Ref<engine::ui::Label> clanScoreText, userAmountText, joinRequirementText;
  std::vector<engine::Ref<engine::ui::Label>> worldPlaceTexts;
  std::vector<engine::Ref<GameCore::SpritePackView>> scoreImages;
  engine::Ref<GameServer::PredefinedIconView> crest;
  engine::Ref<GameCore::AddressableSpriteView> countryFlag;
  engine::Ref<engine::Object> privacyMarker, inClanButtons;
  engine::Ref<EngagedButtonController> engagedButton;
};

}  // namespace Tovaru::Clans
