/*
 * Works out the stat changes that need more than the common rule: the critical chance, the super
 * critical pair and health.
 */
#include "game/battle/combat/stats/stats.h"

namespace Tovaru::Game::Components {

EffectData CriticalChance::AsShare(const EffectData& data) {
  const auto* absolute = std::any_cast<AbsoluteData>(&data);
  return absolute ? EffectData(AbsoluteData(absolute->value / 100)) : data;
}

void SuperCriticalChance::Change(const EffectData& data, float sign) {
  if (const auto* more = std::any_cast<CriticalChanceData>(&data)) effectChance += sign * more->value;
  if (const auto* more = std::any_cast<CriticalMultiplierData>(&data)) effectMultiplier += sign * more->value;
  chance = std::fmax(originChance + effectChance, 0.0f);
  multiplier = std::fmax(originMultiplier + effectMultiplier, 0.0f);
}

void Health::ApplyEffect(const EffectData& data) {
  Apply(data);
  UpdateTotal();
}

void Health::RemoveEffect(const EffectData& data) {
  Remove(data);
  UpdateTotal();
}

void Health::UpdateTotal() {
  const float before = totalValue;
  totalValue = std::fmax(effectExact + effectValue + effectExact * effectPercent, 0.0f);
  // From a total of 0 there is no share to keep, and dividing by it would fail, so health starts
  // full. Otherwise 50 of 100 becomes 100 of 200.
  currentValue = before == 0 ? totalValue : std::min(currentValue / before * totalValue, totalValue);
}

}  // namespace Tovaru::Game::Components
