/*
 * Keeps the start time of each spin taken for an ad until its pause has passed. Clicks for ads add
 * a start and raise the timer event; ticks drop the finished ones and raise the recovery event.
 */
#include "game/meta/roulette/roulette_info.h"

#include "framework/time/time_module.h"

namespace Tovaru::Game {

int64_t RouletteInfo::AdsEndTime() const {
  if (adStarts->empty() || !roulette) return -1;
  return *std::min_element(adStarts->begin(), adStarts->end()) + roulette->RecoveryAdsTime();
}

void RouletteInfo::ClickSpin(bool isAds) {
  if (isAds) return UpdateAdsTimer(true);
  ++spinCounter;
}

void RouletteInfo::UpdateAdsTimer(bool isClick) {
  if (isClick) {
    ++spinCounter;
    adStarts->push_back(The<Chronometer::TimeModule>().TotalTime());
  }
  timerUpdated.Raise();
}

void RouletteInfo::Tick() {
  if (adStarts->empty() || !roulette) return;
  const int64_t now = The<Chronometer::TimeModule>().TotalTime(), pause = roulette->RecoveryAdsTime();
  // Strictly less: a start at 100 with a pause of 600 is back at 701, not at 700.
  if (std::erase_if(*adStarts, [=](int64_t start) { return start + pause < now; }) > 0) recovered.Raise();
}

}  // namespace Tovaru::Game
