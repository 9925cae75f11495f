#pragma once
#include "engine/scene/templates.h"
#include "framework/alerts/alert_controller.h"
#include "framework/alerts/alerts_feature.h"

namespace Tovaru::GameCore::Features::Alerts {

// An alert that its close buttons and the back key simply close. The next one may come while it fades out.
class NoticeAlertController : public FadingAlertController {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("closeButtons", self.closeButtons);
  }

 protected:
  void ProcessClose() override { Hide(); }
  void ProcessBackPress() override { ProcessClose(); }
  void ProcessHide() override;
  void CloseWith(Block<> answer);  // only the first answer counts, and only while it is shown
  void OnClick(engine::ui::Button& button, Block<> action);

 private:
  std::vector<engine::Ref<engine::ui::Button>> closeButtons;
};
template <class T>
using NoticeAlertControllerOf = AlertControllerOf<T, NoticeAlertController>;

// A sheet that comes up from the lower edge.
class SlidingAlertController : public ClosableAlertController {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    ClosableAlertController::Fields(self, field);
    field("content", self.content);
    field("closeButtons", self.closeButtons);
    field("canvasGroup", self.canvasGroup, {.optional = true});
    field("seconds", self.seconds);
  }

 protected:
  void ProcessShow() override;
  void ProcessHide() override;  // the next alert comes when it has gone
  void ProcessClose() override { Hide(); }
  void ProcessBackPress() override { ProcessClose(); }

 private:
  float Below() const { return -content->Rect().Local().height; }
  engine::Ref<engine::Object> content;
  std::vector<engine::Ref<engine::ui::Button>> closeButtons;
  engine::Ref<engine::ui::Group> canvasGroup;
  float seconds = 0.4f;
};

// Declares a view as a component, and as the row of the table that serves this payload.
template <class Payload, class View>
void DeclareAlertView(std::string componentName, std::string templateName) {
  auto& types = engine::The<engine::ComponentTypes>();
  if (!types.Find(componentName)) types.Add<View>(std::move(componentName));
  engine::The<AlertViews>().Add<Payload, View>(std::move(templateName));
}

std::string UpperText(std::string_view key, const std::string& value = {});  // translated, in capitals

}  // namespace Tovaru::GameCore::Features::Alerts
