/*
 * Declares the settings page and three small components that work beside it. Each Fields method
 * ties names in a template to members; the two references marked optional may be absent, and the
 * page checks them before use. The page passes its fragments system on to the tap counter and asks
 * the text fitter to measure again after it has set the action button's text, while the save panel
 * looks after itself through the save feature.
 */
#pragma once
#include "framework/ui/panels/fragment.h"
#include "framework/ui/panels/fragments_system.h"
#include "framework/ui/widgets/toggled_item.h"

namespace Tovaru::GameCore::Features::Settings {

// Quick taps on a hidden area open the debug screen, where that is allowed.
class SettingsDevModeController final : public engine::Component {
 public:
  // Until this has been called, taps are counted but open nothing.
  void Inject(Screens::FragmentsSystem& system) { fragments = &system; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("devModeButton", self.devModeButton);
    field("tapsToActivateDevMode", self.tapsToActivateDevMode, {.min = 1});
    // With 0, only taps at the same clock value count together.
    field("maxDelayBetweenTaps", self.maxDelayBetweenTaps, {.min = 0});
  }

 private:
  void CountTap();
  engine::Ref<engine::ui::Button> devModeButton;
  int32_t tapsToActivateDevMode = 3;
  int64_t maxDelayBetweenTaps = 1;  // seconds
  engine::Ref<Screens::FragmentsSystem> fragments;
  // Length of the present run of taps; back to 0 when the number needed is reached.
  int32_t tapCount = 0;
  // Its starting value does no harm: the first tap counts as 1 whether or not the pause seems too
  // long, since tapCount is 0.
  int64_t lastTapTime = 0;
};

// Says whether the game is saved in the cloud, and offers to connect it when not.
class SettingsSavePanelController final : public engine::Component {
 public:
  void OnStarted() override;
  void OnActivated() override;

  static void Fields(auto& self, auto& field) {
    field("savedPanel", self.savedPanel);
    field("errorPanel", self.errorPanel);
    field("errorText", self.errorText);
    field("connectButton", self.connectButton);
  }

 private:
  // Runs at the start, when the save feature reports a change in failing, and after the connection
  // has been restored.
  void Refresh();
  // Waits for the answer with the button off, against a second tap.
  engine::Routine Connect();
  engine::Ref<engine::Object> savedPanel, errorPanel;
  engine::Ref<engine::ui::Label> errorText;
  engine::Ref<engine::ui::Button> connectButton;
};

// Makes the label on its object want a third more room than its text needs.
class ActionButtonTextFitter final : public engine::Component {
 public:
  // Reads the Label on the same object, so the text must be set first; call it again after each
  // change of the text.
  void FitText();
};

// The settings: sound, language, promo codes, support and links.
class SettingsFragment final : public Screens::CoreFragment<Screens::CoreFragmentKind::Settings> {
 public:
  // Passes the system on to devModeController, which must therefore be filled from the template by
  // then.
  void Inject(Screens::FragmentsSystem& system, const Screens::FragmentOptions& given);
  void OnStarted() override;
  // Reads name, id and language anew, as the screens opened from here may have changed them.
  void OnFocus() override { RefreshTexts(); }

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("playerNameText", self.playerNameText);
    field("playerIDText", self.playerIDText);
    field("profileEdit", self.profileEdit);
    field("sfxSwitch", self.sfxSwitch);
    field("musicSwitch", self.musicSwitch);
    field("vibrationSwitch", self.vibrationSwitch);
    field("languageButtonContainer", self.languageButtonContainer);
    field("openLanguagesPanel", self.openLanguagesPanel);
    field("languageText", self.languageText);
    field("promoCodeContainer", self.promoCodeContainer);
    field("couponButton", self.couponButton);
    field("mailSupportText", self.mailSupportText);
    field("mailButton", self.mailButton);
    field("storeButton", self.storeButton);
    field("socialPageButton", self.socialPageButton);
    field("communityChatButton", self.communityChatButton);
    field("gamesServiceContainer", self.gamesServiceContainer, {.optional = true});
    field("actionButtonContainer", self.actionButtonContainer);
    field("actionButton", self.actionButton);
    field("actionButtonText", self.actionButtonText);
    field("actionButtonImage", self.actionButtonImage);
    field("versionText", self.versionText);
    field("devModeController", self.devModeController);
    field("rightContainerLayout", self.rightContainerLayout, {.optional = true});
    field("heightWithSaves", self.heightWithSaves);
  }

 private:
  void OnClick(const engine::Ref<engine::ui::Button>& button, Block<> action);
  void SetUpOtherScreens();
  void SetUpLinks();
  void LoadSwitches();
  void SetUpActionButton();
  // Adds no subscription, unlike the four set-up methods above, so it can run again and again;
  // running those twice would make each tap act twice.
  void RefreshTexts();

  engine::Ref<engine::ui::Label> playerNameText, playerIDText, languageText, mailSupportText,
      actionButtonText, versionText;
  engine::Ref<engine::ui::Button> profileEdit, openLanguagesPanel, couponButton, actionButton;
  engine::Ref<engine::ui::Button> mailButton, storeButton, socialPageButton, communityChatButton;
  engine::Ref<ToggledItem> sfxSwitch, musicSwitch, vibrationSwitch;
  engine::Ref<engine::Object> languageButtonContainer, promoCodeContainer, actionButtonContainer;
  engine::Ref<engine::Object> gamesServiceContainer;  // of another platform: never shown here
  engine::Ref<engine::ui::Image> actionButtonImage;
  engine::Ref<SettingsDevModeController> devModeController;
  // In landscape, as high as the next field says.
  engine::Ref<engine::ui::LayoutElement> rightContainerLayout;
  int32_t heightWithSaves = 0;

  engine::Ref<Screens::FragmentsSystem> fragments;
  // Kept by the page because the action button calls the handler in it at each tap, long after
  // Inject has returned.
  Screens::SettingsFragmentOptions options;
};

}  // namespace Tovaru::GameCore::Features::Settings
