/*
 * Slides a bar with a submit button up into place and down out of sight. The flag changes as soon
 * as a slide begins, and each call that acts ends the running slide first, so that an old one does
 * not switch off a bar just shown again.
 */
#include "framework/backend/profile_ui/submit_control.h"

namespace Tovaru::GameServer {

namespace {

engine::Tween SlideBar(engine::Object& bar, engine::Vec2 to, engine::Ease ease) {
  return engine::Tween::MoveAnchored(bar, to, 0.2f).SetEase(ease).SetRealTime();
}

}  // namespace

void SubmitControl::Show() {
  if (std::exchange(showed, true)) return;
  slide.Kill();
  GetObject().SetActive(true);
  submitButton->SetInteractable(true);
  slide = SlideBar(GetObject(), {}, engine::Ease::OutQuad);
}

void SubmitControl::Hide(bool force) {
  // A forced call also acts on a bar that counts as hidden, and places it below without a slide,
  // where the next Show starts from.
  if (!std::exchange(showed, false) && !force) return;
  slide.Kill();
  submitButton->SetInteractable(false);
  const engine::Vec2 below{0, -GetObject().Rect().Size().y};
  if (force) {
    GetObject().Rect().SetAnchoredPosition(below);
    return GetObject().SetActive(false);
  }
  slide = SlideBar(GetObject(), below, engine::Ease::InQuad).OnDone([this] { GetObject().SetActive(false); });
}

}  // namespace Tovaru::GameServer
