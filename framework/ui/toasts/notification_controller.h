#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "framework/ui/widgets/sprite_request.h"

namespace Tovaru::GameCore::Features::Notifications {

// The view of a toast. Its object has a group; it is seen at the position (0, 0) and waits above the screen.
class NotificationController final : public engine::Component {
 public:
  bool IsBusy() const { return animating; }
  void ShowNotification(const Notification& notification);  // ignored while it is busy
  void ForceFinishNotification();
  const engine::Event<>& OnFree() const { return freed; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("text", self.text);
    field("background", self.background);
    field("icon", self.icon);
    field("positiveIconName", self.iconNames[size_t(NotificationType::Positive)]);
    field("warningIconName", self.iconNames[size_t(NotificationType::Warning)]);
    field("infoIconName", self.iconNames[size_t(NotificationType::Information)]);
  }

 private:
  void ShowIcon(NotificationType type);
  void SlideOut(float freeAfter);
  engine::Tween Slide(float y);
  float HiddenY() const;
  void SetSeen(bool on);

  engine::Ref<engine::ui::Label> text;
  engine::Ref<engine::Object> background;
  engine::Ref<engine::ui::Image> icon;
  CoreSpriteName iconNames[3];
  SpriteRequest iconRequest;
  bool animating = false;
  engine::EventSource<> freed;
};

}  // namespace Tovaru::GameCore::Features::Notifications
