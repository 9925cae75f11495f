#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/features/alerts_feature.h"

namespace Tovaru::GameCore::Features::Alerts {

// A panel over the whole screen with a title, a text and one or two answers. The next alert may come as soon
// as the player has answered, while this one still fades.
class AlertView final : public AlertController {
 public:
  struct Answer {
    std::string text;
    Block<> handler;
  };
  struct Content {
    std::string title, text;
    Answer accept;
    std::optional<Answer> cancel;
    bool backCancels = false;  // else the back key does nothing
  };

  void SetContent(Content content);
  void Show() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("group", self.group, {.required = true});
    field("title", self.title, {.required = true});
    field("text", self.text, {.required = true});
    field("accept", self.accept, {.required = true});
    field("cancel", self.cancel, {.required = true});
  }

 private:
  void Offer(engine::ui::Button& button, const Answer& answer);
  void Close(Block<> handler);

  engine::Ref<engine::ui::Group> group;
  engine::Ref<engine::ui::Label> title, text;
  engine::Ref<engine::ui::Button> accept, cancel;
};

// Views for the alerts that the framework itself shows.
class CoreAlertViews final : public IAlertControllerFactory {
 public:
  AlertController* GetController(const std::shared_ptr<Alert>& alert, engine::Object& root) override;
};

}  // namespace Tovaru::GameCore::Features::Alerts
