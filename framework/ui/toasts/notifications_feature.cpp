/*
 * Keeps toasts in a queue and gives the front one to the view. A toast stays at the front while it
 * is shown and is removed when the view reports that it is free, which also brings on the next.
 */
#include "framework/ui/toasts/notifications_feature.h"

#include "engine/audio/play.h"
#include "framework/core/tqgc.h"
#include "framework/ui/toasts/notification_controller.h"

namespace Tovaru::GameCore::Features::Notifications {

void NotificationsFeature::SetNotificationController(engine::Ref<engine::Object> place) {
  Inject(place ? place->FindBelow<NotificationController>(true) : nullptr);
}

void NotificationsFeature::Inject(NotificationController* view) {
  // The old view must not remove entries any more. A toast that it was showing is still at the
  // front, so the new view shows it again.
  finishing.End();
  controller = view;
  if (!view) return;
  finishing = view->OnFree().Subscribe([this] {
    if (!notifications.empty()) notifications.pop_front();
    ShowNext();
  });
  ShowNext();
}

void NotificationsFeature::ShowNotification(Notification notification) {
  // The duration does not count in this comparison. A repeat of the only toast, while it is shown,
  // hurries that one out and queues up behind it; a repeat of a waiting toast takes its place, so
  // A, B and another B stay A, B.
  if (!notifications.empty() && notifications.back() == notification) {
    const bool isOnScreen = notifications.size() == 1 && controller && controller->IsBusy();
    isOnScreen ? controller->ForceFinishNotification() : notifications.pop_back();
  }
  if (notification.type == NotificationType::Warning) engine::audio::PlaySound("error");
  notifications.push_back(std::move(notification));
  ShowNext();
}

// This may be called while a toast is shown: the busy view ignores it and the queue stays as it
// is.
void NotificationsFeature::ShowNext() {
  if (controller && !notifications.empty()) controller->ShowNotification(notifications.front());
}

void ShowToast(NotificationType type, std::string message) {
  // Without the feature the message is dropped.
  if (auto* toasts = FindThe<NotificationsFeature>()) toasts->ShowNotification({type, std::move(message)});
}

void DeclareToasts() {
  The<FeatureCatalogue>().Add<NotificationsFeature>(FeatureDependencyType::Notifications);
  The<engine::ComponentTypes>().Add<NotificationController>("NotificationController");
}

}  // namespace Tovaru::GameCore::Features::Notifications
