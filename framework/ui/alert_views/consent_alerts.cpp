/*
 * Two dialogs that need a clear answer, and the function that ties their payloads to views and
 * templates. The consent view runs the payload's sign-in callback from a button, hides on success
 * and gives the button back on failure. The purchase view hands either the success or the fail
 * handler to CloseWith, so at most one of them is run for an alert.
 */
#include "framework/ui/alert_views/consent_alerts.h"

#include "engine/platform/links.h"
#include "engine/ui/label.h"
#include "framework/alerts/notices.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "framework/ui/widgets/button_loaders.h"
#include "framework/ui/widgets/crystal_price.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Alerts {

namespace {

using CoreDefaults::CoreDefaultsFeature;

// Asks the player to accept the terms and the privacy policy before he plays.
class GDPRAlertController final : public FadingAlertControllerOf<GDPRAlert> {
 public:
  void OnCreated() override {
    FadingAlertController::OnCreated();
    bag += termsButton->OnClick().Subscribe([] { OpenLink(&CoreDefaults::CoreParams::TermsUrl); });
    bag += privacyButton->OnClick().Subscribe([] { OpenLink(&CoreDefaults::CoreParams::PrivacyUrl); });
    bag += signUpButton->OnClick().Subscribe([this] { OnSignUpButtonClick(); });
  }

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("termsButton", self.termsButton);
    field("privacyButton", self.privacyButton);
    field("signUpButton", self.signUpButton);
    field("signUpLoader", self.signUpLoader);
  }

 private:
  // Neither a close request nor the back key has an effect, so in this class Hide is reached only
  // through the success callback in SignUp.
  void ProcessClose() override {}
  void ProcessBackPress() override {}

  // Takes a pointer to a member, so the address is read from the current params at the click and
  // not when the button is bound. Without the feature the click does nothing.
  static void OpenLink(std::string CoreDefaults::CoreParams::*link) {
    if (const auto* core = FindThe<CoreDefaultsFeature>()) The<engine::Links>().Open(core->Params().*link);
  }
  void OnSignUpButtonClick() {
    if (!alert) return;
    // Off before the loader starts, so that a second tap cannot send another request.
    // OnSignInFailed turns it on again from the loader's own callback, when the animation has
    // stopped.
    signUpButton->SetInteractable(false);
    signUpLoader->StartLoadingAnimation([this] { SignUp(); });
  }
  void SignUp() {
    // Without an alert or a handler nobody would ever report back, so the attempt counts as failed
    // at once and the loader does not spin on.
    if (!alert || !Payload().SignInPostback) return OnSignInFailed();
    // The answer may come when the view has gone, so both callbacks hold this reference and test
    // it before they touch the view.
    const engine::Ref<GDPRAlertController> self = this;
    Payload().SignInPostback(
        [self] {
          if (self) self->Hide();
        },
        [self](int64_t, const ErrorMessage&) {
          if (self) self->OnSignInFailed();
        });
  }
  void OnSignInFailed() {
    signUpLoader->StopLoadingAnimation(0, false, false, [this] { signUpButton->SetInteractable(true); });
    ShowToast(NotificationType::Warning, Localize("TQGC_GDPR_SIGN_UP_ERROR"));
  }

  engine::Ref<engine::ui::Button> termsButton, privacyButton, signUpButton;
  engine::Ref<ButtonLoaderAnimator> signUpLoader;
};

// Asks once more before crystals are spent.
class PurchaseConfirmationAlertController final : public NoticeAlertControllerOf<PurchaseConfirmationAlert> {
 public:
  void OnCreated() override {
    NoticeAlertController::OnCreated();
    OnClick(*confirmButton, [this] { CloseWith(Payload().SuccessHandler); });
  }

  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("confirmButton", self.confirmButton);
    field("price", self.price);
    field("currencyIcon", self.currencyIcon);
  }

 private:
  void ProcessShow() override {
    price->Show(Payload().CurrencyAmount);
    if (const auto* core = FindThe<CoreDefaultsFeature>())
      currencyIcon->SetSpritePack(&core->Config().hardCurrencyIconPack);
    NoticeAlertController::ProcessShow();
  }
  // Closing counts as a refusal: the buyer's code gets PurchaseCanceled through the fail handler.
  void ProcessClose() override {
    if (!IsShown()) return;
    // The handler is copied into the block, so the block does not need the payload when it runs.
    CloseWith([fail = Payload().FailHandler] {
      DelegateUtils::SafeInvoke(fail, int64_t(CoreDefaults::GameErrorCodes::PurchaseCanceled),
                                ErrorMessage());
    });
  }

  engine::Ref<engine::ui::Button> confirmButton;
  engine::Ref<CrystalPrice> price;
  engine::Ref<SpritePackView> currencyIcon;
};

}  // namespace

void DeclareConsentAlerts() {
  DeclareAlertView<GDPRAlert, GDPRAlertController>("GDPRAlertController", "gdprAlertTemplate");
  DeclareAlertView<PurchaseConfirmationAlert, PurchaseConfirmationAlertController>(
      "PurchaseConfirmationAlertController", "purchaseConfirmationAlertTemplate");
}

}  // namespace Tovaru::GameCore::Features::Alerts
