#pragma once
#include "framework/ui/lists/country_selector.h"
#include "framework/ui/panels/core_panel.h"
#include "framework/ui/widgets/icon_editor.h"
#include "framework/ui/widgets/state_widgets.h"

namespace Tovaru::GameServer {

class PlayerCore;

// Makes the player's profile. In portrait it asks for the nickname first, and then for avatar and country.
class PlayerRegisterPanel final : public GameCore::Features::Screens::CorePanelWithOptions<
                                      GameCore::Features::Screens::PlayerRegisterPanelOptions> {
 public:
  void OnStarted() override;
  bool CloseRequest() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    CorePanel::Fields(self, field);
    field("settingsRoot", self.settingsRoot, {.required = true});
    field("profilePickContainer", self.profilePickContainer, {.required = true});
    field("nickSettingKeyboardOffset", self.nickSettingKeyboardOffset);
    field("fullSettingsKeyboardOffset", self.fullSettingsKeyboardOffset);
    field("fullSettingsOffset", self.fullSettingsOffset);
    field("nextContainer", self.nextContainer, {.required = true});
    field("nextContainerFadeStep", self.nextContainerFadeStep, {.min = 0});
    field("nextButton", self.nextButton, {.required = true});
    field("nextButtonContainer", self.nextButtonContainer, {.required = true});
    field("nextButtonEaseType", self.nextButtonEaseType);
    field("nameInput", self.nameInput, {.required = true});
    field("nameError", self.nameError, {.required = true});
    field("otherSettingsGroup", self.otherSettingsGroup, {.required = true});
    field("iconEdit", self.iconEdit, {.required = true});
    field("countrySelector", self.countrySelector, {.required = true});
    field("loader", self.loader, {.required = true});
    field("cancelButton", self.cancelButton, {.required = true});
    field("saveButton", self.saveButton, {.required = true});
    field("saveButtonInactive", self.saveButtonInactive, {.required = true});
    field("logo", self.logo, {.required = true});
  }

 private:
  void InjectFinished() override;
  bool ProcessBackPress() override;
  void Show(bool notify) override;
  void CancelTransition() override;

  void Cancel();
  void CheckName();
  void SetSaveActive(bool on);
  void FollowKeyboard(float ratio);
  void Save();
  void SetRegistering(bool on);
  engine::Tween Slide(engine::Object& object, float y, engine::Ease ease = engine::Ease::InOutQuad) const;
  engine::Tween RaiseButtons();

  engine::Ref<engine::Object> settingsRoot;  // rises with the keyboard
  engine::Ref<engine::ui::Group> profilePickContainer, otherSettingsGroup, logo;
  float nickSettingKeyboardOffset = 0, fullSettingsKeyboardOffset = 0, fullSettingsOffset = 0;
  engine::Ref<engine::ui::Group> nextContainer;  // in portrait: above the keyboard, to end the typing
  float nextContainerFadeStep = 0.1f;
  engine::Ref<engine::ui::Group> nextButtonContainer;  // has the two looks of the save button
  engine::Ease nextButtonEaseType = engine::Ease::OutQuad;
  engine::Ref<GameCore::StateExtendedInputField> nameInput;
  engine::Ref<GameCore::ErrorInputView> nameError;
  engine::Ref<GameCore::IconEditController> iconEdit;
  engine::Ref<GameCore::CountrySelector> countrySelector;
  engine::Ref<engine::Object> loader, saveButtonInactive;
  engine::Ref<engine::ui::Button> nextButton, cancelButton, saveButton;

  engine::Ref<PlayerCore> core;
  bool onRegister = false;
  engine::Tween nextFade, buttonsSlide;
};

}  // namespace Tovaru::GameServer
