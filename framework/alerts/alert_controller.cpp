/*
 * Drives an alert's view from Show until its alert goes back to the queue. Show and Hide keep the
 * state and leave the look to ProcessShow and ProcessHide. A view that has not started yet waits
 * for OnStarted and then for the end of the frame. A fading view returns its alert after the fade.
 */
#include "framework/alerts/alert_controller.h"

#include "engine/ui/ui_tweens.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"

using engine::Tween;
using engine::ui::Group;

namespace Tovaru::GameCore::Features::Alerts {

void AlertController::Inject(AlertsFeature& queue, std::shared_ptr<Alert> shown) {
  alerts = &queue;
  alert = std::move(shown);
  isAnswered = false;
}

void AlertController::Show(bool force) {
  if (isShown && !force) return;
  isShown = true;
  showsSoon = !hasStarted;
  if (hasStarted) ProcessShow();
}

void AlertController::Hide() {
  if (!std::exchange(isShown, false)) return;
  // Cancels an appearance that is still waiting for the end of the frame.
  showsSoon = false;
  ProcessHide();
}

void AlertController::OnStarted() {
  hasStarted = true;
  if (showsSoon) StartRoutine(ShowAtEndOfFrame());
}

// The queue may have switched the view off before it could appear.
void AlertController::OnActivated() {
  if (hasStarted && showsSoon) StartRoutine(ShowAtEndOfFrame());
}

engine::Routine AlertController::ShowAtEndOfFrame() {
  co_await engine::EndOfFrame();
  // OnStarted and OnActivated may both have a routine waiting; the first to arrive clears the flag
  // for the other.
  if (std::exchange(showsSoon, false)) ProcessShow();
}

bool AlertController::Answer(Block<> handler) {
  // Marked as answered before the handler runs, so a second press during it is refused.
  if (!alert || std::exchange(isAnswered, true)) return false;
  // The handler may end this view, so the caller learns from `self` whether it can go on.
  const engine::Ref<AlertController> self = this;
  try {
    DelegateUtils::SafeInvoke(handler);
  } catch (...) {
    engine::LogCaught("The answer to an alert failed");
  }
  return bool(self);
}

void AlertController::ReturnAlert() {
  // The member is cleared before the queue is told, so a call that comes back here finds nothing
  // to return.
  if (auto done = std::exchange(alert, nullptr); done && alerts) alerts->HideAlert(done.get());
}

// ---- With a ground and the back key ----

void ClosableAlertController::OnCreated() {
  if (closeButton) bag += closeButton->OnClick().Subscribe([this] { ProcessClose(); });
  if (bgCanvas) bgCanvas->SetAlpha(0);
}

void ClosableAlertController::OnDestroyed() {
  UnsubscribeBackPress();
  AlertController::OnDestroyed();
}

void ClosableAlertController::ProcessShow() {
  SubscribeBackPress();
  if (bgCanvas) Fade(*bgCanvas, 1);
}

void ClosableAlertController::ProcessHide() {
  UnsubscribeBackPress();
  if (bgCanvas) Fade(*bgCanvas, 0);
}

void ClosableAlertController::SubscribeBackPress() {
  auto* backPress = FindThe<BackPress::BackPressFeature>();
  // A game alert subscribes both on activation and on showing; one subscription is enough.
  if (!backPress || backPresses.IsActive()) return;
  backPresses = backPress->AddListener([this] {
    if (!IsActive()) return false;  // hidden for another screen, whose key it is
    ProcessBackPress();
    return true;
  });
}

Tween ClosableAlertController::Fade(Group& group, float alpha) {
  Tween::KillAll(group);
  return engine::ui::Fade(group, alpha, kSeconds).SetRealTime();
}

void FadingAlertController::OnCreated() {
  ClosableAlertController::OnCreated();
  canvasGroup->SetAlpha(0);
}

void FadingAlertController::ProcessShow() {
  ClosableAlertController::ProcessShow();
  GetObject().SetActive(true);
  Fade(*canvasGroup, 1);
}

void FadingAlertController::ProcessHide() {
  ClosableAlertController::ProcessHide();
  Fade(*canvasGroup, 0).OnDone([this] { OnFadedOut(); });
}

void FadingAlertController::OnFadedOut() {
  // OnDestroyed returns the alert again, which by then does nothing.
  ReturnAlert();
  GetObject().Destroy();
}

void GameAlertController::OnActivated() {
  AlertController::OnActivated();
  SubscribeBackPress();
}

}  // namespace Tovaru::GameCore::Features::Alerts
