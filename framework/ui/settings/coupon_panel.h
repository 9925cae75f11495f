#pragma once
#include "framework/ui/panels/core_panel.h"
#include "framework/ui/widgets/state_widgets.h"

namespace Tovaru::GameCore::Features::Settings {

// Takes a promo code or a bonus link. It closes when the code was good; what the code gives is told by
// others.
class CouponPanel final : public Screens::CorePanel {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    CorePanel::Fields(self, field);
    field("errorInputView", self.errorInputView);
    field("inputField", self.inputField);
    field("applyButton", self.applyButton);
    field("bufferButton", self.bufferButton);
    field("bufferButtonText", self.bufferButtonText);
    field("bufferButtonTextUnderline", self.bufferButtonTextUnderline);
    field("textNormalColor", self.textNormalColor);
    field("textLoadingColor", self.textLoadingColor);
    field("bufferNormalColor", self.bufferNormalColor);
    field("bufferLoadingColor", self.bufferLoadingColor);
    field("textFade", self.textFade);
    field("loaderFade", self.loaderFade);
    field("successFade", self.successFade, {.optional = true});
    field("fadeTime", self.fadeTime, {.min = 0});
    field("couponFieldRoot", self.couponFieldRoot);
    field("keyboardOffset", self.keyboardOffset);
    field("activateButtonContainer", self.activateButtonContainer, {.optional = true});
    field("activateButtonFadeStep", self.activateButtonFadeStep, {.min = 0});
    field("couponContainerGroup", self.couponContainerGroup, {.optional = true});
  }

 private:
  void InsertCode(bool onStart);
  static engine::Task<> Apply(engine::Ref<CouponPanel> self);
  void Fail(const char* reasonKey = "TQGC_COUPON_ERROR");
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
