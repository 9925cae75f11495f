/*
 * Plays the entrance of a badge as several sequences that run side by side in real time, each with
 * its own delay. Play() ties a sequence to this component and counts it while it runs, and
 * IsAnimationsActive() reads that count. The sheen that repeats for ever is left out of the count,
 * so the entrance can end while the sheen goes on. The rays turn in OnFrame(), apart from the
 * sequences.
 */
#include "framework/ui/clan_alerts/badge_alert_animator.h"

#include "engine/core/clock.h"
#include "engine/ui/ui_tweens.h"

namespace Tovaru::GameCore::Features::Alerts {

using engine::Sequence;
using engine::Tween;

namespace {
Tween Gently(Tween tween) { return tween.SetEase(engine::Ease::InOutQuad); }
}  // namespace

void BadgeAlertAnimator::StartAnimation() {
  if (HasEnded()) return;
  // Ends what an earlier start left running, the endless sheen included, so that two entrances do
  // not move the same objects.
  Tween::KillAll(*this);
  AnimateIcon();
  AnimateLight();
  bgGroup->SetAlpha(0);
  Play(Sequence().Append(Gently(Fade(*bgGroup, 1, 0.5f))));
  contentGroup->SetAlpha(0);
  Play(Sequence().Wait(1.15f).Append(Gently(Fade(*contentGroup, 1, 0.15f))));
  AnimateParticles();
}

void BadgeAlertAnimator::Play(Sequence& steps) {
  // The end of a sequence may be told when this component is gone, so the callback holds a Ref and
  // checks it.
  const engine::Ref<BadgeAlertAnimator> self = this;
  steps.SetRealTime().SetTarget(*this).OnStart([this] { ++animationsCount; }).OnEnded([self] {
    if (self) --self->animationsCount;
  });
}

void BadgeAlertAnimator::AnimateIcon() {
  // The flip scales iconRect and the pop below scales iconRootRect, so both can run at once
  // without overwriting each other's scale.
  iconRect->SetScale({1, 1, 1});
  Play(Sequence()
           .Wait(0.3f)
           .Append(Gently(Tween::Scale(*iconRect, {-1, 1, 1}, 0.25f)))
           .Append(Gently(Tween::Scale(*iconRect, 1, 0.25f))));
  Play(Sequence()
           .Wait(0.1f)
           .Append(Gently(Tween::Turn(*iconRect, 380, 0.8f)))
           .Append(Gently(Tween::Turn(*iconRect, -20, 0.4f))));
  iconRootRect->SetScale({0, 0, 0});
  Sequence pop;
  pop.Wait(0.1f);
  // The size goes from 0 to 1.7, 1, 1.5 and back to 1. With the wait this takes 0.1 + 3 * 0.25 +
  // 0.45 = 1.3 s, as long as the texts need with 1.15 + 0.15.
  for (auto [size, seconds] : {std::pair(1.7f, 0.25f), {1, 0.25f}, {1.5f, 0.25f}, {1, 0.45f}}) {
    pop.Append(Gently(Tween::Scale(*iconRootRect, size, seconds)));
  }
  Play(pop);
}

void BadgeAlertAnimator::AnimateLight() {
  Sequence first = Reflection(0.7f, 0.6f, 1);
  // Started without Play(), as a counted endless sequence would keep IsAnimationsActive() true for
  // good. Its target is still set, so KillAll() in StartAnimation() reaches it.
  first.OnDone(
      [this] { Reflection(1.75f, 1.5f, 0.5f).SetLoops(engine::kEndless).SetRealTime().SetTarget(*this); });
  Play(first);
  iconLightImage->SetAlpha(0);
  Play(Sequence()
           .Wait(0.4f)
           .Append(Gently(Fade(*iconLightImage, 1, 0.2f)))
           .Append(Gently(Fade(*iconLightImage, 0, 0.6f))));
  raysRect->SetScale({0, 0, 1});
  Play(Sequence().Wait(0.6f).Append(Gently(Tween::Scale(*raysRect, 1, 0.1f))));
}

// A sheen passes over the badge once.
Sequence BadgeAlertAnimator::Reflection(float wait, float seconds, float alpha) {
  // The image is put back at once, not when the steps begin, so the next sheen may be built only
  // after the last one is done.
  reflectionImage->Rect().SetAnchoredPosition({-50, -50});
  reflectionImage->SetAlpha(0);
  // With a wait of 0.7 and 0.6 seconds, the image moves from 0.7 to 1.3 s, brightens until 1.0 s
  // and fades out by 1.3 s.
  return Sequence()
      .Insert(wait, Gently(Tween::MoveAnchored(reflectionImage->GetObject(), {50, 50}, seconds)))
      .Insert(wait, Gently(Fade(*reflectionImage, alpha, seconds / 2)))
      .Insert(wait + seconds / 2, Gently(Fade(*reflectionImage, 0, seconds / 2)));
}

void BadgeAlertAnimator::AnimateParticles() {
  // Bursts are held at zero until their moment: the pulse comes at 0.65 s and the orbiting sparks
  // at 0.85 s.
  pulseParticles->SetBurstFactor(0);
  orbitSparksParticles->SetBurstFactor(0);
  auto burst = [](engine::ParticleEmitter& particles) {
    particles.SetBurstFactor(1);
    particles.Play();
  };
  Play(Sequence()
           .Wait(0.65f)
           .Call([this, burst] {
             startSparksParticles->Play();
             burst(*pulseParticles);
           })
           .Wait(0.2f)
           .Call([this, burst] { burst(*orbitSparksParticles); }));
}

void BadgeAlertAnimator::OnFrame() {
  constexpr float kDegreesASecond = 15;
  // The remainder keeps the angle below 360: at 359.9 degrees a frame of 0.02 s adds 0.3 and
  // leaves 0.2.
  raysRect->SetRotation(
      std::fmod(raysRect->Rotation().z + kDegreesASecond * engine::The<engine::Clock>().Delta(), 360.0f));
}

}  // namespace Tovaru::GameCore::Features::Alerts
