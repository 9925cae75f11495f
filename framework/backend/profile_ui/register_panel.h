/*
 * Collects nickname, avatar and country for a new profile and reports to its opener whether the
 * player registered or cancelled. Its layout follows three things: the orientation, the height of
 * the screen keyboard and whether a registration is running. Several animations move the same
 * objects, so they go through Slide or a kept tween handle, which lets a new one replace the old.
 */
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
  // Gives false when the base panel refuses to close; the field then keeps its focus.
  bool CloseRequest() override;

  static void Fields(auto& self, auto& field) {
    CorePanel::Fields(self, field);
    field("settingsRoot", self.settingsRoot);
    field("profilePickContainer", self.profilePickContainer);
    field("nickSettingKeyboardOffset", self.nickSettingKeyboardOffset);
    field("fullSettingsKeyboardOffset", self.fullSettingsKeyboardOffset);
    field("fullSettingsOffset", self.fullSettingsOffset);
    field("nextContainer", self.nextContainer);
    field("nextContainerFadeStep", self.nextContainerFadeStep, {.min = 0});
    field("nextButton", self.nextButton);
    field("nextButtonContainer", self.nextButtonContainer);
    field("nextButtonEaseType", self.nextButtonEaseType);
    field("nameInput", self.nameInput);
    field("nameError", self.nameError);
    field("otherSettingsGroup", self.otherSettingsGroup);
    field("iconEdit", self.iconEdit);
    field("countrySelector", self.countrySelector);
    field("loader", self.loader);
    field("cancelButton", self.cancelButton);
    field("saveButton", self.saveButton);
    field("saveButtonInactive", self.saveButtonInactive);
    field("logo", self.logo);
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
  // Works on a Ref, because the panel may be destroyed before the server answers.
  static engine::Task<> Save(engine::Ref<PlayerRegisterPanel> self);
  void SetRegistering(bool on);
  // Returns the tween, so that the caller can add a delay or keep it to end it later.
  engine::Tween Slide(engine::Object& object, float y, engine::Ease ease = engine::Ease::InOutQuad) const;
  engine::Tween RaiseButtons();

  engine::Ref<engine::Object> settingsRoot;  // rises with the keyboard
  engine::Ref<engine::ui::Group> profilePickContainer, otherSettingsGroup, logo;
  // The two keyboard offsets are taken off the covered height, so a larger one makes the root rise
  // less. The first holds while only the nickname is shown, the second once the other settings are
  // active. The last is the height to which the avatar and country part slides after a valid
  // nickname.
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

  // Stays null when there is no game server feature.
  engine::Ref<PlayerCore> core;
  // Set when Save starts and cleared only when it fails.
  bool onRegister = false;
  // Kept so that CancelTransition, or a newer animation, can end the one still running.
  engine::Tween nextFade, buttonsSlide;
};

}  // namespace Tovaru::GameServer
