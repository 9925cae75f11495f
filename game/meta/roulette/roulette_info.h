#pragma once
#include "framework/core/roulette.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

using GameCore::Features::Roulette::IRoulette;

// Counts the spins, and lets each spin for an ad come back after a while.
class RouletteInfo final : public StateOf<RouletteInfo, BaseSubState> {
 public:
  explicit RouletteInfo(const IRoulette* roulette) : roulette(roulette) {}  // may be none
  std::string Key() const override { return "rlt"; }

  int64_t SpinCounter() const { return spinCounter; }  // of every kind
  int32_t CountNotReadyAds() const { return int32_t(adStarts->size()); }
  int64_t AdsEndTime() const;  // game seconds at which the next one is back; -1 when none is missing
  const engine::Event<>& OnRecoveredAds() const { return recovered; }
  const engine::Event<>& OnUpdateTimer() const { return timerUpdated; }

  void ClickSpin(bool isAds);
  void UpdateAdsTimer(bool isClick);
  void Tick();  // brings back those whose time is over

  static void Fields(auto& self, auto& field) {
    field("rlt_ads_tmr", self.adStarts);
    field("rlt_spin_cnt", self.spinCounter);
  }

 private:
  const IRoulette* roulette;
  InText<std::vector<int64_t>> adStarts;
  int64_t spinCounter = 0;
  engine::EventSource<> recovered, timerUpdated;
};

}  // namespace Tovaru::Game
