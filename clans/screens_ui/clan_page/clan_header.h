/*
 * Declares the head of a clan page: what it tells of the clan, and the buttons to join, leave,
 * edit and invite. ClanInfoController fills and switches these from one record but handles no
 * clicks; its buttons are public so that the page can subscribe to them. The join button and the
 * engaged button share one place, and Show turns on at most one of them. Each Fields function ties
 * the members to their string names.
 */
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
  // Changes only the texts and the icon. Whether the button is visible is up to
  // ClanInfoController.
  void SetDataFromClan(const Model::Clan& clan);
  // Runs onShowed once Delay has passed. A request that leaves the page open has to end in
  // HideLoader, or the button stays off until its object is activated again.
  void ShowLoader(Block<> onShowed);
  // Returns at once; the button can be pressed again only when the loader's ending has run. The
  // flag goes to that ending.
  void HideLoader(bool success);
  void OnActivated() override { Button().SetInteractable(true); }  // its loader ended when it was hidden

  static void Fields(auto& self, auto& field) {
    field("buttonIcon", self.buttonIcon);
    field("title", self.title);
    field("subtitle", self.subtitle);
    // Both icons are required because either may be picked, by whether the clan is public.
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
  // Takes the score that the clan asks for, not what the player lacks: with 500 asked and 450
  // reached it shows 500.
  void SetBlockedByScore(double score);

  static void Fields(auto& self, auto& field) {
    field("scoreContainer", self.scoreContainer);
    field("userAmountContainer", self.userAmountContainer);
    field("neededScoreText", self.neededScoreText);
  }

 private:
  // Exactly one of these is on after either SetBlocked call.
  engine::Ref<engine::Object> scoreContainer, userAmountContainer;
  engine::Ref<engine::ui::Label> neededScoreText;
};

// What there is to know of a clan, and the buttons for what the viewer can do with it.
class ClanInfoController final : public engine::Component {
 public:
  // For the player's own clan the state's record is read in place of the one passed, so an older
  // copy may be given. The core is used during the call and not kept.
  void Show(const ClanCore& core, const Model::Clan& shown);

  // Show switches each of these by role except exitButton, which it leaves alone.
  engine::Ref<engine::ui::Button> editButton, inviteButton, exitButton, joinCancelButton;
  engine::Ref<JoinButtonController> joinButton;

  static void Fields(auto& self, auto& field) {
    field("clanNameText", self.clanNameText);
    field("clanDescText", self.clanDescText);
    field("crest", self.crest);
    field("countryFlag", self.countryFlag);
    field("privacyMarker", self.privacyMarker);
    field("worldPlaceTexts", self.worldPlaceTexts);
    field("localPlaceText", self.localPlaceText);
    field("localPlaceCountryText", self.localPlaceCountryText);
    field("createDateText", self.createDateText);
    field("clanScoreText", self.clanScoreText);
    field("userAmountText", self.userAmountText);
    field("joinRequirementText", self.joinRequirementText);
    field("scoreImages", self.scoreImages);
    field("inClanButtons", self.inClanButtons);
    field("editButton", self.editButton);
    field("inviteButton", self.inviteButton);
    field("exitButton", self.exitButton);
    field("joinCancelButton", self.joinCancelButton);
    field("joinButton", self.joinButton);
    field("engagedButton", self.engagedButton);
  }

 private:
  void UpdateTexts(const Model::Clan& clan);
  // The state supplies the viewer's role and score, the clan its limits; both are needed to tell
  // whether joining is possible.
  void UpdateControlButtons(const IState& state, const Model::Clan& clan);

  engine::Ref<engine::ui::Label> clanNameText, clanDescText, localPlaceText, localPlaceCountryText,
      createDateText;
  engine::Ref<engine::ui::Label> clanScoreText, userAmountText, joinRequirementText;
  // Lists, because the same world place and the same score icon may appear at several spots in one
  // layout.
  std::vector<engine::Ref<engine::ui::Label>> worldPlaceTexts;
  std::vector<engine::Ref<GameCore::SpritePackView>> scoreImages;
  engine::Ref<GameServer::PredefinedIconView> crest;
  engine::Ref<GameCore::AddressableSpriteView> countryFlag;
  // privacyMarker is on for clans that are not public, and inClanButtons for members; an applicant
  // does not get the latter.
  engine::Ref<engine::Object> privacyMarker, inClanButtons;
  engine::Ref<EngagedButtonController> engagedButton;
};

}  // namespace Tovaru::Clans
