/*
 * Slides a toast into view, keeps it there for its duration and slides it out again, all in real
 * time. The animating flag covers the whole run and turns away further toasts; when it is cleared,
 * the freed event tells the owner of the queue to send the next.
 */
#include "framework/ui/toasts/notification_controller.h"

using engine::Tween;

namespace Tovaru::GameCore::Features::Notifications {

namespace {
constexpr float kSlideSeconds = 0.2f;
constexpr float kGapAbove = 14;
}  // namespace

void NotificationController::OnCreated() { SetSeen(false); }

void NotificationController::SetSeen(bool on) {
  auto& group = GetObject().Get<engine::ui::Group>();
  group.SetAlpha(on ? 1 : 0);
  group.SetBlocksTouches(on);
  background->SetActive(on);
}

// Measured upwards from the place where the toast is seen: a height of 100 gives 114.
float NotificationController::HiddenY() const { return GetObject().Rect().Size().y + kGapAbove; }

Tween NotificationController::Slide(float y) {
  return Tween::MoveAnchoredY(GetObject(), y, kSlideSeconds).SetRealTime().SetTarget(*this);
}

void NotificationController::ShowNotification(const Notification& notification) {
  if (std::exchange(animating, true)) return;
  ShowIcon(notification.type);
  text->SetText(notification.message);
  SetSeen(true);
  engine::The<engine::ui::Layouts>().FinishNow(GetObject());  // it is as high as its text
  // HiddenY reads the height, so this has to come after the layout is finished and before the
  // slide begins.
  GetObject().Rect().SetAnchoredPosition({0, HiddenY()});
  Slide(0);
  Tween::After(notification.duration, [this] { SlideOut(2 * kSlideSeconds); }).SetRealTime().SetTarget(*this);
}

void NotificationController::ShowIcon(NotificationType type) {
  icon->SetEnabled(false);  // the last toast's icon would say something else
  // The cancel also stops a load for the toast before, whose sprite would otherwise turn up on
  // this one.
  if (size_t(type) >= std::size(iconNames)) return iconRequest.Cancel();
  iconRequest.Load(*this, iconNames[size_t(type)], [this](SpriteRequest::Sprite sprite) {
    icon->SetEnabled(sprite != nullptr);
    icon->SetSprite(std::move(sprite));
  });
}

void NotificationController::ForceFinishNotification() {
  if (animating) SlideOut(kSlideSeconds);
}

// A toast that runs its time passes 0.4 s, which is the slide and a pause as long; a forced end
// passes 0.2 s.
void NotificationController::SlideOut(float freeAfter) {
  // Drops the slide in and the timer of the normal end, which would slide it out a second time.
  // New tweens have the same target, so they must start after this.
  Tween::KillAll(*this);
  Slide(HiddenY()).OnDone([this] { SetSeen(false); });
  auto finish = [this] {
    // Cleared before the event, because the listener shows the next toast at once and a busy view
    // would ignore it.
    animating = false;
    freed.Raise();
  };
  Tween::After(freeAfter, finish).SetRealTime().SetTarget(*this);
}

}  // namespace Tovaru::GameCore::Features::Notifications
