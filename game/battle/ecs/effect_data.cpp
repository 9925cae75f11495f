/*
 * Books an effect in the slot of its kind, or takes it out again by the sign.
 */
#include "game/battle/ecs/effect_data.h"

namespace Tovaru::Game::Components {

void EffectSlots::Change(const EffectData& data, float sign) {
  if (const auto* absolute = std::any_cast<AbsoluteData>(&data)) effectValue += sign * absolute->value;
  // PercentData(20) holds 0.2: applied twice it makes 0.4, and one removal leaves 0.2.
  if (const auto* percent = std::any_cast<PercentData>(&data)) effectPercent += sign * percent->value;
  if (const auto* exact = std::any_cast<ExactData>(&data))
    effectExact = sign > 0 ? exact->value : originValue;
}

}  // namespace Tovaru::Game::Components
