/*
 * Draws an object's entrance, and its exit while the canvas parts, without touching the object
 * itself. OnActivated notes the time, and each BeginDraw derives scale and alpha from it.
 * BeginShrinking and EndShrinking are paired through the same `state.parting`.
 */
#include "engine/ui/arrival.h"

#include "engine/audio/play.h"
#include "engine/core/clock.h"
#include "engine/tween/ease.h"
#include "engine/ui/parting.h"

namespace engine::ui {

void Arrival::OnActivated() {
  activatedAt = The<Clock>().UnscaledTime();
  const Object* parent = GetObject().Parent();
  const Arrival* above = parent ? parent->FindAbove<Arrival>() : nullptr;
  late = above ? float(activatedAt - above->activatedAt) : 0;
  if (!sound.empty()) audio::PlaySound(sound);
}

void Arrival::BeginDraw(DrawState& state) {
  if (state.parting) {
    state.parting->BeginShrinking(
        state.toTarget.Apply(GetObject().ToWorld().Apply(GetObject().Rect().Local().Center())), from);
  }
  constexpr float kGrowSeconds = 0.2f, kFadeSeconds = 0.1f;
  const float planned = delay + (each > 0 ? each * float(GetObject().SiblingIndex()) : 0);
  // Time already gone since the arrival above is taken off: 0.6 planned and 0.5 late leave 0.1.
  // Until then `seconds` is negative, and clamping keeps alpha at 0.
  const float wait = std::max(planned - late, 0.0f);
  const float seconds = float(The<Clock>().UnscaledTime() - activatedAt) - wait;
  if (seconds >= kGrowSeconds) return;
  state.alpha *= Clamp01(seconds / kFadeSeconds);
  const auto grown = float(Eased(Ease::OutBack, Clamp01(seconds / kGrowSeconds)));
  ScaleAboutCenter(state, GetObject(), from + (1 - from) * grown);
}

void Arrival::EndDraw(const DrawState& state) {
  if (state.parting) state.parting->EndShrinking();
}

void ScaleAboutCenter(DrawState& state, const Object& object, float scale) {
  // This offset keeps the center c in place: scale * c + c * (1 - scale) = c.
  const Vec2 fixed = object.ToWorld().Apply(object.Rect().Local().Center()) * (1 - scale);
  state.toTarget = state.toTarget * Affine{scale, 0, 0, scale, fixed.x, fixed.y};
}

}  // namespace engine::ui
