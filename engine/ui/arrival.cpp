#include "engine/ui/arrival.h"

#include "engine/core/clock.h"
#include "engine/tween/ease.h"

namespace engine::ui {

void Arrival::OnActivated() { activatedAt = The<Clock>().UnscaledTime(); }

void Arrival::BeginDraw(DrawState& state) {
  constexpr float kGrowSeconds = 0.2f, kFadeSeconds = 0.1f;
  const float seconds = float(The<Clock>().UnscaledTime() - activatedAt) - delay;
  if (seconds >= kGrowSeconds) return;
  state.alpha *= Clamp01(seconds / kFadeSeconds);
  const auto grown = float(Eased(Ease::OutBack, Clamp01(seconds / kGrowSeconds)));
  ScaleAboutCenter(state, GetObject(), from + (1 - from) * grown);
}

void ScaleAboutCenter(DrawState& state, const Object& object, float scale) {
  const Vec2 fixed = object.ToWorld().Apply(object.Rect().Local().Center()) * (1 - scale);
  state.toTarget = state.toTarget * Affine{scale, 0, 0, scale, fixed.x, fixed.y};
}

}  // namespace engine::ui
