/*
 * Counts energy and its two waits, for the next unit and for the next ad, alike for a frame and
 * for hours away.
 */
#include "game/meta/hell_mode/hell_mode_state.h"

namespace Tovaru::Game {

void HellModeState::AfterRead() {
  energyCount = std::max(0, std::min(energyCount, config.maxEnergy));
  energyRestoreTime = std::min<double>(energyRestoreTime, config.energyRegenRate);
}

bool HellModeState::SpendEnergy() {
  if (!HasEnergyToAttack()) return false;
  // At full energy the wait stands still, so the first unit spent starts a whole new one.
  if (energyCount == config.maxEnergy) energyRestoreTime = config.energyRegenRate;
  --energyCount;
  return true;
}

bool HellModeState::RestoreEnergy(bool fromAds) {
  if (fromAds && !CanAdsRestore()) return false;
  energyCount = config.maxEnergy;
  if (fromAds) adsRestoreTime = config.energyByAdsRegenRate;
  return true;
}

void HellModeState::OnItemPurchased(int32_t shopItemId) {
  if (shopItemId == config.energyRealShopId) RestoreEnergy(false);
}

// Time beyond one unit counts towards the next.
void HellModeState::Tick(double seconds) {
  adsRestoreTime = std::max(adsRestoreTime - seconds, 0.0);
  while (energyCount < config.maxEnergy && seconds > 0) {
    energyRestoreTime -= seconds;
    if (energyRestoreTime > 0) return;
    // With 100 left and 250 passed, a unit comes and 150 go on to the next.
    seconds = -std::exchange(energyRestoreTime, config.energyRegenRate);
    ++energyCount;
  }
}

}  // namespace Tovaru::Game
