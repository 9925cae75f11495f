#pragma once
#include "framework/ui/panels/fragment.h"
#include "framework/ui/panels/fragments_system.h"
#include "framework/ui/widgets/toggled_item.h"

namespace Tovaru::GameCore::Features::Settings {

// Quick taps on a hidden area open the debug screen, where that is allowed.
class SettingsDevModeController final : public engine::Component {
 public:
  void Inject(Screens::FragmentsSystem& system) { fragments = &system; }
  void OnCreated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("devModeButton", self.devModeButton, {.required = true});
    field("tapsToActivateDevMode", self.tapsToActivateDevMode, {.min = 1});
    field("maxDelayBetweenTaps", self.maxDelayBetweenTaps, {.min = 0});
  }

 private:
  void CountTap();
  engine::Ref<engine::ui::Button> devModeButton;
  int32_t tapsToActivateDevMode = 3;
  int64_t maxDelayBetweenTaps = 1;  // seconds
  engine::Ref<Screens::FragmentsSystem> fragments;
  int32_t tapCount = 0;
  int64_t lastTapTime = 0;
};

// Says whether the game is saved in the cloud, and offers to connect it when not.
class SettingsSavePanelController final : public engine::Component {
 public:
  void OnStarted() override;
  void OnActivated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("savedPanel", self.savedPanel, {.required = true});
    field("errorPanel", self.errorPanel, {.required = true});
    field("connectButton", self.connectButton, {.required = true});
  }

 private:
  void Refresh();
  engine::Routine Connect();
  engine::Ref<engine::Object> savedPanel, errorPanel;
  engine::Ref<engine::ui::Button> connectButton;
};

// Makes the label on its object want a third more room than its text needs.
class ActionButtonTextFitter final : public engine::Component {
 public:
  void FitText();
};

// The settings: sound, language, promo codes, support and links.
class SettingsFragment final : public Screens::CoreFragment<Screens::CoreFragmentKind::Settings> {
 public:
  void Inject(Screens::FragmentsSystem& system, const Screens::FragmentOptions& given);
  void OnStarted() override;
  void OnFocus() override { RefreshTexts(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Fragment::Fields(self, field);
    field("playerNameText", self.playerNameText, {.required = true});
    field("playerIDText", self.playerIDText, {.required = true});
    field("profileEdit", self.profileEdit, {.required = true});
    field("sfxSwitch", self.sfxSwitch, {.required = true});
    field("musicSwitch", self.musicSwitch, {.required = true});
    field("vibrationSwitch", self.vibrationSwitch, {.required = true});
    field("languageButtonContainer", self.languageButtonContainer, {.required = true});
    field("openLanguagesPanel", self.openLanguagesPanel, {.required = true});
    field("languageText", self.languageText, {.required = true});
    field("promoCodeContainer", self.promoCodeContainer, {.required = true});
    field("couponButton", self.couponButton, {.required = true});
    field("mailSupportText", self.mailSupportText, {.required = true});
    field("mailButton", self.mailButton, {.required = true});
    field("storeButton", self.storeButton, {.required = true});
    field("socialPageButton", self.socialPageButton, {.required = true});
    field("communityChatButton", self.communityChatButton, {.required = true});
    field("gamesServiceContainer", self.gamesServiceContainer);
    field("actionButtonContainer", self.actionButtonContainer, {.required = true});
    field("actionButton", self.actionButton, {.required = true});
    field("actionButtonText", self.actionButtonText, {.required = true});
    field("actionButtonImage", self.actionButtonImage, {.required = true});
    field("versionText", self.versionText, {.required = true});
    field("devModeController", self.devModeController, {.required = true});
    field("rightContainerLayout", self.rightContainerLayout);
    field("heightWithSaves", self.heightWithSaves);
  }

 private:
  void OnClick(const engine::Ref<engine::ui::Button>& button, Block<> action);
  void SetUpOtherScreens();
  void SetUpLinks();
  void LoadSwitches();
  void SetUpActionButton();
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
  Screens::SettingsFragmentOptions options;
};

}  // namespace Tovaru::GameCore::Features::Settings
