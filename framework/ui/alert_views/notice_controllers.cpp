/*
 * Shared behaviour of alerts that can simply be closed, in a fading and a sliding form. The close
 * buttons call the virtual ProcessClose, so a derived view changes what closing means without
 * binding them again. The fading form returns its alert as soon as hiding begins, the sliding one
 * when the sheet is down.
 */
#include "framework/ui/alert_views/notice_controllers.h"

#include "framework/localization/localization_feature.h"

namespace Tovaru::GameCore::Features::Alerts {

using engine::Tween;

std::string UpperText(std::string_view key, const std::string& value) {
  const auto upper = Localization::Modificator::ToUpper;
  return value.empty() ? Localize(key, {}, upper) : Localize(key, {value}, upper);
}

void NoticeAlertController::OnCreated() {
  FadingAlertController::OnCreated();
  for (const auto& button : closeButtons) OnClick(*button, [this] { ProcessClose(); });
}

void NoticeAlertController::ProcessHide() {
  FadingAlertController::ProcessHide();
  ReturnAlert();
}

void NoticeAlertController::CloseWith(Block<> answer) {
  // Hide runs only if Answer took the answer, so a second click neither answers nor hides again.
  if (IsShown() && Answer(std::move(answer))) Hide();
}

void NoticeAlertController::OnClick(engine::ui::Button& button, Block<> action) {
  bag += button.OnClick().Subscribe([this, action] {
    if (IsShown()) action();
  });
}

void SlidingAlertController::OnCreated() {
  ClosableAlertController::OnCreated();
  for (const auto& button : closeButtons) bag += button->OnClick().Subscribe([this] { ProcessClose(); });
  if (canvasGroup) canvasGroup->SetAlpha(0);
  // Below is minus the height: a sheet 300 high waits at y = -300 and slides to 0.
  content->Rect().SetAnchoredPosition({0, Below()});
}

void SlidingAlertController::ProcessShow() {
  ClosableAlertController::ProcessShow();
  GetObject().SetActive(true);
  if (canvasGroup) Fade(*canvasGroup, 1);
  content->Rect().SetAnchoredPosition({0, Below()});
  Tween::MoveAnchoredY(*content, 0, seconds).SetRealTime();
}

void SlidingAlertController::ProcessHide() {
  ClosableAlertController::ProcessHide();
  // Stops a slide that is still coming up, which would pull against the way down.
  Tween::KillAll(*content);
  Tween::MoveAnchoredY(*content, Below(), seconds).SetEase(engine::Ease::InQuad).SetRealTime().OnDone([this] {
    ReturnAlert();
    GetObject().Destroy();
  });
}

}  // namespace Tovaru::GameCore::Features::Alerts
