/*
 * Builds endless tweens for small screen ornaments, and lifts a loader's cover one frame after the
 * loader appears. The glare, the swelling counter and the spinner each keep their tween in a
 * field, so that a restart or a switch-off can kill it.
 */
#include "game/ui/kit/widgets/animations.h"

#include "engine/core/wait.h"
#include "game/api/time_manager.h"

namespace Tovaru::Game {

using engine::Sequence;
using engine::Tween;

void ShineAnimationContainer::Init() {
  sequence.Kill();
  // The tween starts from wherever the glare lies, so a restart has to bring it back first.
  shine->Rect().SetAnchoredPosition(startPoint->Rect().AnchoredPosition());
  shine->SetActive(true);
  sequence = Sequence()
                 .Wait(recharge)
                 .Append(Tween::MoveAnchored(*shine, endPoint->Rect().AnchoredPosition(), duration))
                 .SetLoops(engine::kEndless)
                 .SetRealTime()
                 .SetTarget(*this);
}

void CounterAnimationContainer::StartAnimation() {
  sequence.Kill();
  sequence = Sequence()
                 .Wait(recharge)
                 .Append(Tween::Scale(GetObject(), GetObject().Scale() * scaleMultiplier, duration))
                 .SetLoops(engine::kEndless, engine::LoopKind::BackAndForth);
}

void CounterAnimationContainer::StopAnimation() {
  sequence.Kill();
  Tween::KillAll(GetObject());
  // StartAnimation multiplies the current scale. Stopped at 1.2 without this reset, the next start
  // would aim at 1.2 * 1.3 = 1.56 instead of 1.3.
  GetObject().SetScale(scaleStart);
}

void BlinkAnimation::OnStarted() {
  Sequence()
      .Wait(delayTime)
      .Append(Tween::MoveAnchored(*image, endPos->Rect().AnchoredPosition(), timeMove)
                  .SetEase(engine::Ease::Linear))
      .SetLoops(engine::kEndless);
}

Tween SpinClockwise(engine::Object& object) {
  constexpr float kTurnSeconds = 2.5f;
  return Tween::Turn(object, -360, kTurnSeconds).SetEase(engine::Ease::Linear).SetLoops(engine::kEndless);
}

void LoaderRotate::OnActivated() {
  spin = SpinClockwise(*root).SetRealTime(!isScaledTime);
  // A spin in scaled time already halts when the scale is 0. Only a spin in real time has to
  // listen for pauses.
  if (!isPauseListener || isScaledTime || !time) return;
  pauses = time->OnTimeScaleChangedAsync().Subscribe(
      [this](float) { time->TimeScale() == 0 ? spin.Pause() : spin.Play(); });
}

void LoaderRotate::OnDeactivated() {
  spin.Kill();
  pauses.End();
}

void LoaderDelayController::OnActivated() {
  if (hideRoot->IsSwitchedOn()) StartRoutine(Uncover());
}

engine::Routine LoaderDelayController::Uncover() {
  co_await engine::NextFrame();
  hideRoot->SetActive(false);
}

}  // namespace Tovaru::Game
