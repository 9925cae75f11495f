/*
 * Runs the loading animation of a button as tween sequences in real time. A start fades the
 * content out, sets the spinner turning and fades it in; a stop ends that start, fades the spinner
 * out and plays the steps that the derived class adds for its outcome. Two flags decide which
 * calls are accepted, and the sequences have the component as their target, so that one KillAll
 * ends them together.
 */
#include "framework/ui/widgets/button_loaders.h"

#include "engine/ui/ui_tweens.h"

using engine::Ease;
using engine::Sequence;
using engine::Tween;
using engine::ui::Fade;

namespace Tovaru::GameCore {

namespace {
constexpr float kStartFade = 0.6f, kQuarterTurn = 0.15f;
}

void ButtonLoaderBase::Reset() {
  Tween::KillAll(*this);
  loadingStarted = loadingStopping = false;
  // The waiting callback is dropped here without being called.
  onShown = {};
  if (HasEnded()) return;
  content->SetAlpha(1);
  Ground().SetAlpha(1);
  loadingIndicator->SetAlpha(0);
  for (engine::ui::Image* result : Results()) {
    if (result) result->SetAlpha(0);
  }
}

void ButtonLoaderBase::StartLoadingAnimation(Block<> shown) {
  if (HasEnded() || std::exchange(loadingStarted, true)) return;
  Tween::KillAll(*this);  // what is left of the last outcome
  onShown = std::move(shown);
  Sequence steps;
  // The joined fades run beside the 0.6 s fade of the content. The spinner begins to turn at 0.6
  // s, begins to appear at 0.75 s and is fully seen at 1.35 s, when onShown is called.
  steps.Append(Fade(*content, 0, kStartFade)).Join(Fade(Ground(), 1, kStep));
  for (engine::ui::Image* result : Results()) {
    if (result) steps.Join(Fade(*result, 0, kStep));
  }
  starting = steps.Call([this] { Spin(); })
                 .Wait(kQuarterTurn)
                 .Append(Fade(*loadingIndicator, 1, kStartFade))
                 .SetRealTime()
                 .SetTarget(*this)
                 .OnDone([this] { DelegateUtils::SafeInvoke(std::exchange(onShown, {})); });
}

// It slows down towards the upright position, and gathers speed from there.
void ButtonLoaderBase::Spin() {
  engine::Object& spinner = loadingIndicator->GetObject();
  spinner.SetRotation(0.0f);
  // One round is 90 + 180 + 90 degrees in 0.15 + 0.3 + 0.15 = 0.6 s, and it ends upright, where
  // the next one begins.
  spinning = Sequence()
                 .Append(Tween::Turn(spinner, -90, kQuarterTurn).SetEase(Ease::InQuad))
                 .Append(Tween::Turn(spinner, -180, 2 * kQuarterTurn).SetEase(Ease::Linear))
                 .Append(Tween::Turn(spinner, -90, kQuarterTurn).SetEase(Ease::OutQuad))
                 .SetLoops(engine::kEndless)
                 .SetRealTime()
                 .SetTarget(*this);
}

void ButtonLoaderBase::Stop(float pauseTime, const Block<Sequence&>& outcome, Block<> onStopped) {
  if (HasEnded() || !loadingStarted || std::exchange(loadingStopping, true)) return;
  // A quick answer must not leave the start running: it would bring the spinner back over the outcome.
  auto endStart = [this] {
    starting.Kill();
    // A start that was cut short still gets its callback, ahead of onStopped. If it has had it
    // already, the exchange left nothing to call a second time.
    DelegateUtils::SafeInvoke(std::exchange(onShown, {}));
  };
  auto finish = [this, onStopped] {
    spinning.Kill();
    // Cleared before the callback, since a start made from inside it would be ignored while
    // loadingStarted is set.
    loadingStarted = loadingStopping = false;
    DelegateUtils::SafeInvoke(onStopped);
  };
  Sequence steps;
  steps.Wait(std::max(0.0f, pauseTime))
      .Call(endStart)
      .Append(Fade(*loadingIndicator, 0, kStep))
      .Join(Fade(*content, 0, kStep));
  // This is called at once, while the sequence is being built, so the callers' lambdas may capture
  // their arguments by reference.
  outcome(steps);
  steps.SetRealTime().SetTarget(*this).OnDone(finish);
}

// The caller goes on when the content is half back.
void ButtonLoaderBase::BringContentBack(Sequence& steps) {
  // The fade is a tween of its own, so the sequence does not wait for its end: it begins after 0.3
  // s and the sequence goes on at 0.45 s. It needs its own target, or KillAll would miss it.
  steps.Wait(kStep).Call([this] { Fade(*content, 1, kStep).SetRealTime().SetTarget(*this); }).Wait(kStep / 2);
}

void ButtonLoaderAnimator::StopLoadingAnimation(float pauseTime, bool success, bool hideButtonOnSuccess,
                                                Block<> onStopped) {
  auto outcome = [&](Sequence& steps) {
    if (!success) return BringContentBack(steps);
    steps.Append(Fade(*loadedIndicator, 1, kStep).SetEase(Ease::InQuad)).Wait(kStep);
    // The content stays faded out as well. The next start brings the ground back, and Reset brings
    // back both.
    if (hideButtonOnSuccess) steps.Append(Fade(*loadedIndicator, 0, kStep)).Join(Fade(Ground(), 0, kStep));
  };
  Stop(pauseTime, outcome, std::move(onStopped));
}

void StateButtonLoaderAnimator::StopLoadingAnimation(float pauseTime, bool success,
                                                     OnStoppedBehaviour behaviour, Block<> onStopped) {
  auto outcome = [&](Sequence& steps) {
    engine::ui::Image* result = success ? successIndicator.Get() : failIndicator.Get();
    if (!result) return BringContentBack(steps);
    steps.Append(Fade(*result, 1, kStep).SetEase(Ease::InQuad)).Wait(kStep);
    // The result then stays until the next start fades it or Reset hides it.
    if (behaviour == OnStoppedBehaviour::ShowIndicator) return;
    steps.Append(Fade(*result, 0, kStep));
    // Joined to the fade of the result, so both take the same 0.3 s. The behaviour applies to a
    // failure too, if there is an image for it.
    steps.Join(behaviour == OnStoppedBehaviour::Hide ? Fade(Ground(), 0, kStep)
                                                     : Fade(*content, 1, kStep).SetEase(Ease::InQuad));
  };
  Stop(pauseTime, outcome, std::move(onStopped));
}

}  // namespace Tovaru::GameCore
