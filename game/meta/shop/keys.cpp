/*
 * Runs a keys box that fills up to a limit and starts its countdown at that moment, and a keys
 * storage that is emptied when its period ends. The box compares the clock with a fixed end, while
 * the storage subtracts the seconds that each tick reports.
 */
#include "game/meta/shop/keys.h"

#include "engine/core/numbers.h"
#include "framework/time/time_module.h"
#include "game/meta/player/analytics_manager.h"

namespace Tovaru::Game {

bool KeysBoxInfo::IsTimeCompleted() const {
  return The<Chronometer::TimeModule>().TotalTime() >= completeTime;
}

bool KeysBoxInfo::IsAlertDue() const {
  return IsFull() && (!showFullAlert || (IsTimeCompleted() && !showLastChanceAlert));
}

void KeysBoxInfo::Add(int32_t keys) {
  if (IsFull() || keys < 0) return;
  // Summed in 64 bits: 9 keys plus the largest int32_t would overflow before the limit could cut
  // it.
  count = int32_t(std::min<int64_t>(int64_t(count) + keys, config.maxKeys));
  if (IsFull()) completeTime = The<Chronometer::TimeModule>().TotalTime() + config.timeCountdown;
  showFullAlert = false;
}

void KeysBoxInfo::AddShareOf(double wonKeys) {
  Add(int32_t(engine::RoundHalfEven(wonKeys * config.rewardFactor)));
}

engine::Json KeysBoxInfo::CreateSave() {
  // A copy, so the unpaid keys reach the save but not the live count.
  KeysBoxInfo counted = *this;
  if (unpaidKeys) counted.AddShareOf(unpaidKeys());
  // The qualified name skips this override, which would otherwise call itself without end.
  return counted.SavedState::CreateSave();
}

void KeysBoxInfo::ResetBox() {
  count = 0;
  completeTime = 0;
  showFullAlert = showLastChanceAlert = false;
}

void KeysBoxInfo::AfterRead() {
  count = std::max(0, count);
  TryResetBoxOnStartGame();
}

// Closing the game is no way around the last chance.
void KeysBoxInfo::TryResetBoxOnStartGame() {
  if (!showLastChanceAlert) return;
  ResetBox();
  if (const LazyInject<AnalyticsManager> analytics; analytics)
    analytics->ReportPiggyBankTakeLastChance(false);
}

void KeysStorageInfo::Reset(bool resetAds) {
  if (resetAds) isAdsAvailable = true;
  showFullAlert = false;
  count = 0;
  dailyTimer = 0;
}

void KeysStorageInfo::Tick(float seconds) {
  if (dailyTimer <= 0) return;
  dailyTimer = std::min<double>(dailyTimer, engine::Json::kMostInt) - seconds;  // a save can hold any number
  if (dailyTimer <= 0) Reset(true);
}

}  // namespace Tovaru::Game
