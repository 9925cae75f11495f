#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/ui/scaling/atlas.h"

namespace Tovaru::GameCore::Features::Alerts {

// A question that slides in from below. The next alert may come while it still slides out; then it waits for
// another question.
class YesNoAlertController final : public ClosableAlertControllerOf<YesNoAlert> {
 public:
  void UpdateView();  // its texts and its look, out of the alert
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    ClosableAlertController::Fields(self, field);
    field("content", self.content);
    field("header", self.header);
    field("message", self.message);
    field("okButtonText", self.okButtonText);
    field("cancelButtonText", self.cancelButtonText);
    field("background", self.background);
    field("okButtonImage", self.okButtonImage);
    field("okButton", self.okButton);
    field("cancelButton", self.cancelButton);
    field("backgroundCloseButton", self.backgroundCloseButton, {.optional = true});
  }

 private:
  void ProcessShow() override;
  void ProcessHide() override;
  void ProcessClose() override { Finish(&YesNoAlert::CancelHandler); }
  void ProcessBackPress() override { ProcessClose(); }
  void Finish(Block<> YesNoAlert::*handler);
  void Slide(float from, float to, engine::Ease ease, std::function<void()> done = {});
  static engine::Task<> ShowButton(engine::Ref<YesNoAlertController> self, std::string sprite);

  engine::Ref<engine::Object> content;
  engine::Ref<engine::ui::Label> header, message, okButtonText, cancelButtonText;
  engine::Ref<engine::ui::Image> background, okButtonImage;
  engine::Ref<engine::ui::Button> okButton, cancelButton, backgroundCloseButton;
  std::shared_ptr<Resolutor::Atlas> atlas;
  std::string wantedSprite;
};

// A failure. Its button is the only way out; without a handler there is none.
class ErrorAlertController final : public FadingAlertControllerOf<ErrorAlert> {
 public:
  void UpdateView();
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("headerText", self.headerText);
    field("descriptionText", self.descriptionText);
    field("acceptButtonText", self.acceptButtonText);
    field("acceptButton", self.acceptButton);
  }

 private:
  void ProcessClose() override {}
  void ProcessBackPress() override {}

  engine::Ref<engine::ui::Label> headerText, descriptionText, acceptButtonText;
  engine::Ref<engine::ui::Button> acceptButton;
};

// Asks whether the device may be tracked. Whoever closes it decides later.
class AppTrackingAlertController final : public FadingAlertControllerOf<AppTrackingAlert> {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("iconImage", self.iconImage);
    field("allowButton", self.allowButton);
    field("notNowButton", self.notNowButton);
    field("gameParagraphText", self.gameParagraphText);
    field("gameParagraphKey", self.gameParagraphKey, {.required = true});
  }

 private:
  void ProcessShow() override;
  void ProcessClose() override { Finish(&AppTrackingAlert::DecisionDelayHandler); }
  void ProcessBackPress() override { ProcessClose(); }
  void Finish(Block<AppTrackingAlert::Query> AppTrackingAlert::*handler);
  static engine::Task<> ShowIcon(engine::Ref<engine::ui::Image> image,
                                 AddressableSprites::AddressableSprite sprite);

  engine::Ref<engine::ui::Image> iconImage;
  engine::Ref<engine::ui::Button> allowButton, notNowButton;
  engine::Ref<engine::ui::Label> gameParagraphText;
  std::string gameParagraphKey;  // {0} stands for the application's name
};

// Sends the player to the store, as often as he likes. It never goes by itself.
class AppUpdateAlertController final : public FadingAlertControllerOf<AppUpdateAlert> {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("storeButton", self.storeButton);
  }

 private:
  void ProcessClose() override {}
  void ProcessBackPress() override {}
  engine::Ref<engine::ui::Button> storeButton;
};

void DeclareAlertViews();

}  // namespace Tovaru::GameCore::Features::Alerts
