#pragma once
#include "framework/ui/panels/core_panel.h"
#include "framework/ui/widgets/state_widgets.h"

namespace Tovaru::GameCore::Features::Settings {

// Takes a promo code or a bonus link. It closes when the code was good; what the code gives is told by
// others.
class CouponPanel final : public Screens::CorePanel {
 public:
  void OnStarted() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    CorePanel::Fields(self, field);
    field("errorInputView", self.errorInputView, {.required = true});
    field("inputField", self.inputField, {.required = true});
    field("applyButton", self.applyButton, {.required = true});
    field("bufferButton", self.bufferButton, {.required = true});
    field("bufferButtonText", self.bufferButtonText, {.required = true});
    field("bufferButtonTextUnderline", self.bufferButtonTextUnderline, {.required = true});
    field("textNormalColor", self.textNormalColor);
    field("textLoadingColor", self.textLoadingColor);
    field("bufferNormalColor", self.bufferNormalColor);
    field("bufferLoadingColor", self.bufferLoadingColor);
    field("textFade", self.textFade, {.required = true});
    field("loaderFade", self.loaderFade, {.required = true});
    field("successFade", self.successFade);
    field("fadeTime", self.fadeTime, {.min = 0});
    field("couponFieldRoot", self.couponFieldRoot, {.required = true});
    field("keyboardOffset", self.keyboardOffset);
    field("activateButtonContainer", self.activateButtonContainer);
    field("activateButtonFadeStep", self.activateButtonFadeStep, {.min = 0});
    field("couponContainerGroup", self.couponContainerGroup);
  }

 private:
  void InsertCode(bool onStart);
  void Apply();
  void Fail();
  void SetLoading(bool on);

  void MakeRoomForKeyboard(float ratio);
  void MoveApplyButton(float ratio);
  void PadContainer(bool atOnce);
  void Rise(engine::Object& object, float y);

  engine::Ref<ErrorInputView> errorInputView;
  engine::Ref<StateExtendedInputField> inputField;
  engine::Ref<engine::ui::Button> applyButton, bufferButton;  // the second one pastes
  engine::Ref<engine::ui::Graphic> bufferButtonText, bufferButtonTextUnderline;
  engine::Color textNormalColor, textLoadingColor, bufferNormalColor, bufferLoadingColor;
  engine::Ref<engine::ui::Group> textFade, loaderFade, successFade;  // on the apply button
  float fadeTime = 0.2f;

  engine::Ref<engine::Object> couponFieldRoot;  // rises with the keyboard
  float keyboardOffset = 0;
  engine::Ref<engine::ui::Group> activateButtonContainer;  // in portrait: comes and goes with the keyboard
  float activateButtonFadeStep = 0.1f;
  engine::Ref<engine::ui::LayoutGroup> couponContainerGroup;  // in landscape: its padding makes the room

  bool loaderActive = false;
  float currentHeightRatio = 0;
};

}  // namespace Tovaru::GameCore::Features::Settings
