#pragma once
#include <deque>

#include "engine/scene/object.h"
#include "framework/core/feature.h"

namespace Tovaru::GameCore::Features::Notifications {

enum class NotificationType : int32_t { Positive, Warning, Information };

struct Notification {
  NotificationType type = NotificationType::Information;
  std::string message;  // in the player's language; shown as it is
  float duration = 2;   // seconds

  friend bool operator==(const Notification& a, const Notification& b) {
    return a.type == b.type && a.message == b.message;
  }
};

class NotificationController;

// Toasts: short messages at the top of the screen, one at a time. One that repeats the last is not queued
// twice.
class NotificationsFeature final : public Feature {
 public:
  NotificationsFeature() : Feature(FeatureDependencyType::Notifications, "Notifications Feature") {}

  void ShowNotification(Notification notification);
  const std::deque<Notification>& Queue() const { return notifications; }  // the first one is on the screen

  void Inject(NotificationController* view);                          // toasts wait until there is one
  void SetNotificationController(engine::Ref<engine::Object> place);  // they are shown below it

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }

 private:
  void ShowNext();
  std::deque<Notification> notifications;
  engine::Ref<NotificationController> controller;
  engine::Subscription finishing;
};

// ShowToast(NotificationType::Warning, Localize("CLANS_ERROR_COMMON_TITLE"));
void ShowToast(NotificationType type, std::string message);

void DeclareToasts();

}  // namespace Tovaru::GameCore::Features::Notifications

namespace Tovaru::GameCore {
using Features::Notifications::NotificationType;
using Features::Notifications::ShowToast;
}  // namespace Tovaru::GameCore
