/*
 * Counts the saved bonus time down on each tick and lets it be extended.
 */
#include "game/meta/gold_bonus/gold_bonus_manager.h"

#include "foundation/base/logger.h"
#include "game/api/time_manager.h"

namespace Tovaru::Game {

GoldBonusManager::GoldBonusManager(GoldBonusState& state, const ITimeManager& time)
    : state(state), ticks(time.OnTick().Subscribe([&state](float seconds) { state.Tick(seconds); })) {}

void GoldBonusManager::AddGoldBonusTime(float seconds) {
  // A NaN is not below zero, yet once added it would never run down.
  if (!std::isfinite(seconds) || seconds < 0)
    return DebugUtils::Warning("GoldBonusManager", "Corrupted value on adding time");
  state.time += seconds;
}

}  // namespace Tovaru::Game
