/*
 * Declares the form through which a clan is founded or changed, together with the stepper for the
 * score it asks of newcomers. The form is given its callbacks first and settles the player's role
 * when it starts; that stored role then answers both whether a clan is being founded and whether
 * every setting is open. The values being edited sit apart from the optional old ones. Sending and
 * disbanding are coroutines that hold the form by reference instead of through this.
 */
#pragma once
#include "clans/widgets/clan_screens.h"
#include "clans/widgets/parts/common_views.h"
#include "framework/backend/profile_ui/player_edit_fragment.h"

namespace Tovaru::Clans {

// The score that a clan asks of those who join, in steps.
class ScoreRequirementEditController final : public engine::Component {
 public:
  void Inject(double oneEnd, double otherEnd, double stepScore);
  // This is 0 until a range or a score has been given.
  double Score() const { return current; }
  void SetScore(double score);  // one outside the range is ignored
  const engine::Event<>& OnScoreChanged() const { return changes; }

  // Takes self as a parameter, so one list can visit a const object as well as a changeable one.
  static void Fields(auto& self, auto& field) {
    field("prevScoreButton", self.prevScoreButton);
    field("nextScoreButton", self.nextScoreButton);
    field("selectedScore", self.selectedScore);
    field("prevButtonImages", self.prevButtonImages);
    field("nextButtonImages", self.nextButtonImages);
    field("interactableColor", self.interactableColor);
    field("notInteractableColor", self.notInteractableColor);
  }

 private:
  using Images = std::vector<engine::Ref<engine::ui::Image>>;
  void SetupView();
  void SetUsable(engine::ui::Button& button, const Images& images, bool on) const;

  engine::Ref<engine::ui::Button> prevScoreButton, nextScoreButton;
  engine::Ref<engine::ui::Label> selectedScore;
  Images prevButtonImages, nextButtonImages;
  // The second colour is white with an alpha of 128 / 255, about 0.5, so it differs from the
  // default usable colour only in opacity.
  engine::Color interactableColor = engine::kWhite, notInteractableColor{1, 1, 1, 128 / 255.f};
  double min = 0, max = 0, current = 0;
  engine::EventSource<> changes;
};

// Founds a clan, or changes the player's as far as his role allows. Which of the two is settled at its start.
class ClanEditFragment final : public ClanFragment<ClanFragmentKind::ClanEdit> {
 public:
  // The request is copied, so the caller's own object may go away after this call. Anything its
  // callbacks capture by reference may not.
  void Inject(const ShowClanEdit& request) { callbacks = request; }
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    // The base's fields are visited first; without this call they would be left out of the list.
    ClanFragment::Fields(self, field);
    field("title", self.title);
    field("founderContainers", self.founderContainers, {.required = true});
    field("moderatorContainers", self.moderatorContainers, {.required = true});
    field("nameInput", self.nameInput);
    field("nameError", self.nameError);
    field("descInput", self.descInput);
    field("descError", self.descError);
    field("iconEdit", self.iconEdit);
    field("countrySelector", self.countrySelector);
    field("scoreEdit", self.scoreEdit);
    field("scoreImage", self.scoreImage);
    // The layout may lack this one, so test the reference before using it.
    field("scoreLayout", self.scoreLayout, {.optional = true});
    field("clanPublicToggle", self.clanPublicToggle);
    field("clanPrivateToggle", self.clanPrivateToggle);
    field("disbandContainer", self.disbandContainer);
    field("disbandButton", self.disbandButton);
    field("submitControl", self.submitControl);
    field("submitButtonTitles", self.submitButtonTitles);
    field("currencyImages", self.currencyImages);
    field("fullSettingsOffset", self.fullSettingsOffset);
    field("transitionStep", self.transitionStep, {.min = 0});
  }

 private:
  using Self = engine::Ref<ClanEditFragment>;
  // Asks the stored role, not the live state, so the answer holds still while the form is open
  // even if the player's membership changes meanwhile.
  bool Creates() const { return !IsClanMember(role); }
  // A founder passes by the first half, since he has no member's role yet. Among members only an
  // administrator passes, so a moderator gets false.
  bool MayChangeAll() const { return Creates() || IsAdministrator(role); }
  void PrepareContainers();
  void FillForm();
  void WireTexts();
  void WireChoices();
  bool CheckEditValidity();
  void FocusDescriptionInputField();

  // Static, with the reference as a parameter, because the form can be closed during a wait. Test
  // self after each co_await before touching a member.
  static engine::Task<> Submit(Self self);
  static engine::Task<> DisbandClan(Self self);
  void OnSubmitFailed(const AsyncResult& failure);
  // The block comes by reference and must live through the whole call. If it belongs to the
  // callbacks, it lasts no longer than the form does.
  static void Finish(Self self, const Block<>& tellOpener);

  engine::Ref<engine::ui::Label> title;
  std::vector<engine::Ref<engine::Object>> founderContainers;    // the administrator has them too
  std::vector<engine::Ref<engine::Object>> moderatorContainers;  // and both of them have these
  engine::Ref<GameCore::StateExtendedInputField> nameInput, descInput;
  engine::Ref<GameCore::ErrorInputView> nameError, descError;
  engine::Ref<GameCore::IconEditController> iconEdit;
  engine::Ref<GameCore::CountrySelector> countrySelector;
  engine::Ref<ScoreRequirementEditController> scoreEdit;
  engine::Ref<GameCore::SpritePackView> scoreImage;
  engine::Ref<engine::ui::LayoutElement> scoreLayout;
  engine::Ref<engine::ui::Toggle> clanPublicToggle, clanPrivateToggle;
  engine::Ref<engine::Object> disbandContainer;
  engine::Ref<engine::ui::Button> disbandButton;
  engine::Ref<GameServer::ProfileCompleteEditSubmitControl> submitControl;
  std::vector<engine::Ref<engine::ui::Label>> submitButtonTitles;
  std::vector<engine::Ref<GameCore::SpritePackView>> currencyImages;
  float fullSettingsOffset = 0, transitionStep = 0.2f;

  ShowClanEdit callbacks;
  ClanRole role = ClanRole::None;
  ClanEdit edit;
  // Empty while a clan is being founded, so check it before reading.
  std::optional<ClanEdit> oldEdit;  // of a clan that exists
  bool isSending = false;
};

void DeclareClanEditor();

}  // namespace Tovaru::Clans
