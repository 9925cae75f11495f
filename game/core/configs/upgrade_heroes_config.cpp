/*
 * Finds a hero's stats in one pass over the levels, in whatever order they stand; an entry counts
 * only with both numbers above zero.
 */
#include "game/core/configs/upgrade_heroes_config.h"

namespace Tovaru::Game {

const HeroStats* UpgradeHeroData::GetStats(int32_t level) const {
  const LevelUpgradeData* best = nullptr;
  for (const LevelUpgradeData& each : levels) {
    const bool hasStats = each.stats.health > 0 && each.stats.power > 0;
    // With stats at levels 1 and 4 only, level 3 gets those of level 1.
    if (hasStats && each.level <= level && (!best || each.level > best->level)) best = &each;
  }
  return best ? &best->stats : nullptr;
}

}  // namespace Tovaru::Game
