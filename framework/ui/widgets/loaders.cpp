/*
 * Runs the tweens behind loading signs and a button's glare. The free functions fade a group and
 * tie its object's being switched on to that fade. The circle is a state machine moved on by the
 * end of each turn or fade, and it remembers an opposite wish that comes in between. The glare and
 * the pulse start from a remembered home position, so that interrupted rounds don't add up to a
 * drift.
 */
#include "framework/ui/widgets/loaders.h"

#include "engine/ui/ui_tweens.h"

using engine::Ease;
using engine::Tween;
using engine::ui::Group;

namespace Tovaru::GameCore {

// ---- Fades ----

Tween FadeTo(Group& group, float alpha, float seconds) {
  // A fade-out left running would switch the object off at its end, even after FadeIn has switched
  // it on.
  Tween::KillAll(group);
  return engine::ui::Fade(group, alpha, seconds).SetRealTime();
}

Tween FadeIn(Group& group) {
  group.GetObject().SetActive(true);
  return FadeTo(group, 1);
}

Tween FadeOut(Group& group) {
  return FadeTo(group, 0).OnDone([&group] { group.GetObject().SetActive(false); });
}

void ShowAtOnce(Group& group, bool on) {
  Tween::KillAll(group);
  group.GetObject().SetActive(on);
  group.SetAlpha(on ? 1 : 0);
}

// ---- The shine ----

void ButtonShineAnimationController::OnStarted() {
  // StartAnimate may have come first and noted the home; reading it again in mid-sweep would take
  // a shifted position for it.
  if (!home) home = glareRect->Rect().AnchoredPosition();
  if (autoStart) Rest();
}

void ButtonShineAnimationController::OnActivated() {
  // Without a home the component has not started yet, and OnStarted begins the first rest itself.
  if (home && autoStart) Rest();
}

void ButtonShineAnimationController::OnDeactivated() {
  Tween::KillAll(*this);
  if (home && glareRect) glareRect->Rect().SetAnchoredPosition(*home);
}

Tween ButtonShineAnimationController::StartAnimate() {
  if (!home) home = glareRect->Rect().AnchoredPosition();
  Tween::KillAll(*this);
  glareRect->Rect().SetAnchoredPosition(*home);
  return Tween::MoveAnchoredX(*glareRect, home->x + glareOffsetX, time)
      .SetEase(ease)
      .SetRealTime()
      .SetTarget(*this)
      .OnDone([this] { Rest(); });
}

// The wait comes first: after a sweep the glare stays at its far end for the delay, then jumps
// home. Without autoStart the chain ends there, so a StartAnimate from outside sweeps once.
void ButtonShineAnimationController::Rest() {
  auto comeBack = [this] {
    glareRect->Rect().SetAnchoredPosition(*home);
    if (autoStart) StartAnimate();
  };
  Tween::After(delay, comeBack).SetRealTime().SetTarget(*this);
}

// ---- The circle ----

namespace {
constexpr float kCircleStep = 0.3f;
}

void CircleLoader::Show() {
  if (state == LoaderState::Hided) return StartShowing();
  // While it is hiding the wish is kept for Hidden. When it is showing or shown, the call only
  // takes back a wish to hide.
  waitForShowing = state == LoaderState::Hiding;
  waitForHiding = false;
}

void CircleLoader::Hide() {
  if (state == LoaderState::Showed) return StartHiding();
  // While it is showing the wish is kept for AfterTurn, which acts on it at the end of the first
  // full turn.
  waitForHiding = state == LoaderState::Showing;
  waitForShowing = false;
}

Tween CircleLoader::Turn(float degrees, Ease ease) {
  return Tween::Turn(GetObject(), -degrees, kCircleStep).SetEase(ease).SetRealTime().SetTarget(*this);
}

Tween CircleLoader::Fade(float alpha) {
  return engine::ui::Fade(GetObject().Get<engine::ui::Image>(), alpha, kCircleStep)
      .SetRealTime()
      .SetTarget(*this);
}

void CircleLoader::StartShowing() {
  waitForShowing = false;
  state = LoaderState::Showing;
  Fade(1);
  // The quarter turn and the first full turn take 0.3 each, so the state becomes Showed after 0.6,
  // though the fade is done after 0.3.
  Turn(90, Ease::InQuad).OnDone([this] { Spin(); });
}

void CircleLoader::Spin() {
  Turn(360, Ease::Linear).OnDone([this] { AfterTurn(); });
}

void CircleLoader::AfterTurn() {
  if (state == LoaderState::Showing) {
    // Set before the event, so that a listener's Hide starts the hiding at once instead of being
    // kept as a wish.
    state = LoaderState::Showed;
    shown.Raise();
  }
  if (state != LoaderState::Showed) return;  // a listener has hidden it
  waitForHiding ? StartHiding() : Spin();
}

void CircleLoader::StartHiding() {
  state = LoaderState::Hiding;
  waitForHiding = false;
  Tween::KillAll(*this);
  Turn(270, Ease::OutQuad);
  // The delay lets the last turn finish first: it turns until 0.3 and fades from 0.3 to 0.6.
  Fade(0).SetDelay(kCircleStep).OnDone([this] { Hidden(); });
}

void CircleLoader::Hidden() {
  state = LoaderState::Hided;
  // When a Show was waiting, listeners of the hidden event find the state at Showing already.
  if (waitForShowing) StartShowing();
  hidden.Raise();
}

// ---- The pulse ----

void LoaderAnimator::OnStarted() {
  started = true;
  home = GetObject().Rect().AnchoredPosition();
  glareHome = glareRect->Rect().AnchoredPosition();
  Pulse();
}

void LoaderAnimator::OnActivated() {
  // Before the start the home positions are unknown, and OnStarted runs the first pulse.
  if (started) Pulse();
}

void LoaderAnimator::Pulse() {
  GetObject().Rect().SetAnchoredPosition(home);
  glareRect->Rect().SetAnchoredPosition(glareHome);
  // The offset is subtracted, so the default of -2 moves the object to home.y + 2 and back. The
  // hop of 0.3 fits into the sweep of 0.4, which makes a round 0.4 + 0.3 + 0.2 = 0.9 long.
  pulse = engine::Sequence()
              .Append(Tween::MoveAnchoredX(*glareRect, glareHome.x + glareOffsetX, 0.4f))
              .Join(Tween::MoveAnchoredY(GetObject(), home.y - containerOffsetY, 0.3f))
              .Append(Tween::MoveAnchoredY(GetObject(), home.y, 0.3f).SetEase(Ease::InOutQuad))
              .Wait(0.2f)
              .SetLoops(engine::kEndless)
              .SetRealTime()
              .SetTarget(*this);
}

void LoaderAnimator::Show(bool force) {
  Group& group = GetObject().Get<Group>();
  if (force) return ShowAtOnce(group, true);
  FadeIn(group);
}

void LoaderAnimator::Hide(bool force) {
  Group& group = GetObject().Get<Group>();
  if (force) return ShowAtOnce(group, false);
  FadeOut(group);
}

}  // namespace Tovaru::GameCore
