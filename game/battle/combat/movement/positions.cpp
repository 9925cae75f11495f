/*
 * Lets a target change how far a skill reaches it.
 */
#include "game/battle/combat/movement/positions.h"

#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/battle_records.h"

namespace Tovaru::Game::Components {

Range PositionUtils::GetUpgradeRange(const Range& range, Entity skill, Entity target) {
  const auto* more = target.TryGet<AddRangePercent>();
  const auto* data = skill.TryGet<Skill>();
  if (!more || !data) return range;
  auto at = more->upgrades.find(data->Id());
  // The upgrade is a share of the range, not a number of units: 0.5 on a range of 4 gives 6.
  return at == more->upgrades.end() ? range : Range(range.value + range.value * at->second);
}

}  // namespace Tovaru::Game::Components
