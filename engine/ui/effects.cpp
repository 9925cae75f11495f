/*
 * Draws particles and skeletons within the interface, by passing its transform, colour and tone on
 * to their own components, and turns objects evenly.
 */
#include "engine/ui/effects.h"

#include "engine/core/clock.h"

namespace engine::ui {

void EffectGraphic::Draw(const DrawState& state) {
  const auto* emitter = GetObject().Find<ParticleEmitter>();
  if (emitter) emitter->Draw(state.list, state.toTarget, ShownColor(state), ShownMaterial(state).tone);
}

void SkeletonGraphic::Draw(const DrawState& state) {
  auto* player = GetObject().FindAbove<SkeletonPlayer>();
  if (player) player->Draw(state.list, state.toTarget, part, ShownColor(state), ShownMaterial(state));
}

void Spin::OnFrame() {
  // The remainder keeps the angle small, so that it stays exact however long it turns.
  angle = std::fmod(angle - speed * The<Clock>().UnscaledDelta(), 360.0f);
  GetObject().SetRotation(angle);
}

}  // namespace engine::ui
