/*
 * Draws a unit's health and its remaining time as sprites that shrink towards one end. Init binds
 * a bar to a unit and has to come before UpdateView, which compares the unit's components with the
 * last goal and starts a tween towards the new value. Each class sets width and offset together in
 * one method, so that the fixed end never drifts while a tween runs.
 */
#include "game/battle/view/units/unit_bars.h"

#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"

namespace Tovaru::Game {

using namespace Components;

// ---- Health ----

void UnitHealthController::Init(Entity unit) {
  constexpr float kDelayVisibleHero = 1.1f;
  // Read on the first binding only. Later the sprite may still be shrunk or tinted from its last
  // unit, and that would be taken for the full bar.
  if (size == Vec2()) {
    size = bar->Size();
    barColor = bar->GetColor();
    if (backBar) backBarColor = backBar->GetColor();
  }
  entity = unit;
  // ShowsUnhurt wants a value below zero, so -1 means no wait, while a hero first counts down from
  // 1.1.
  heroDelay = unit.Has<HeroTag>() ? kDelayVisibleHero : -1;
  isDeactivate = false;
  percent = 1;
  barTween.Kill();
  backBarTween.Kill();
  SetBar(*bar, 1);
  if (backBar) SetBar(*backBar, 1);
  UpdateViewColor();
  GetObject().SetActive(ShowsUnhurt() && IsBattle());
}

void UnitHealthController::UpdateView() {
  constexpr float kSmallestChange = 0.001f;
  const auto* health = entity.TryGet<Health>();
  if (isDeactivate || !health) return;
  if (IsDead(entity) || !IsBattle()) return Disable();

  if (heroDelay >= 0) heroDelay -= time->DeltaTime();
  if (ShowsUnhurt()) GetObject().SetActive(true);
  // Compared with the goal of the last slide and not with the width on screen, otherwise a running
  // slide would start anew in each frame.
  if (std::abs(percent - health->Percent()) > kSmallestChange) MoveTo(health->Percent());
  if (GetObject().IsSwitchedOn()) UpdateViewColor();
}

void UnitHealthController::Disable() {
  isDeactivate = true;
  barTween.Kill();
  backBarTween.Kill();
  GetObject().SetActive(false);
}

void UnitHealthController::MoveTo(float share) {
  constexpr float kBarDuration = 0.2f, kBackBarDuration = 0.3f, kBackBarDelay = 0.8f;
  percent = share;
  GetObject().SetActive(share > 0);
  barTween.Kill();
  backBarTween.Kill();
  barTween = Slide(*bar, share, kBarDuration);
  if (backBar) backBarTween = Slide(*backBar, share, kBackBarDuration).SetDelay(kBackBarDelay);
}

engine::Tween UnitHealthController::Slide(engine::SpriteRenderer& which, float share, float seconds) {
  auto set = [this, &which](float now) { SetBar(which, now); };
  // Starts from the width as drawn, so a second hit during a slide goes on from there without a
  // jump.
  return engine::Tween::Value(which.Size().x / size.x, share, seconds, set).SetTarget(which);
}

void UnitHealthController::SetBar(engine::SpriteRenderer& which, float share) const {
  constexpr float kMoveDelta = -1.2f;
  engine::Object& object = which.GetObject();
  // The sprite grows from its middle, so it moves by half of what it loses: at a share of 0.5 it
  // is 1.2 wide and sits at -0.6, which leaves its left end at -1.2.
  object.SetLocalPosition({(1 - share) * kMoveDelta, object.LocalPosition().y});
  which.SetSize({size.x * share, size.y});
}

void UnitHealthController::UpdateViewColor() {
  constexpr Color kYellow{1, 0.99f, 0, 1}, kDarkYellow{0.4f, 0.4f, 0.1f, 1};
  const auto* marked = entity.TryGet<HealthBarColor>();
  const bool isYellow = backBar && marked && marked->color == HealthBarColorKind::Yellow;
  bar->SetColor(isYellow ? kYellow : entity.Has<PlayerTag>() ? playerColor.value_or(barColor) : barColor);
  if (backBar) backBar->SetColor(isYellow ? kDarkYellow : backBarColor);
}

// ---- Lifetime ----

void UnitLifetimeController::Init(Entity unit) {
  entity = unit;
  sliding.Kill();
  SetShare(1);
  GetObject().SetActive(unit.Has<Lifetime>());
}

void UnitLifetimeController::UpdateView() {
  constexpr float kDuration = 0.1f;
  if (!GetObject().IsSwitchedOn()) return;
  const auto* life = entity.TryGet<Lifetime>();
  if (!life || IsDead(entity)) return GetObject().SetActive(false);
  // A duration of zero counts as run out, which also avoids dividing by it.
  const float share = life->duration > 0 ? life->TimeLeft() / life->duration : 0;
  sliding.Kill();
  sliding = engine::Tween::Value(slider->Scale().x, share, kDuration, [this](float now) {
              SetShare(now);
            }).SetTarget(*this);
}

void UnitLifetimeController::SetShare(float share) {
  constexpr float kMoveDelta = -0.5f;
  // At a share of 0.25 the middle moves to -0.375, and the left end stays at -0.5.
  slider->SetLocalPosition({(1 - share) * kMoveDelta, slider->LocalPosition().y});
  slider->SetScale({share, 1, 1});
}

}  // namespace Tovaru::Game
