#pragma once
#include "game/meta/currencies/purchase.h"
#include "game/meta/rewards/take_result.h"
#include "game/meta/roulette/roulette_info.h"

namespace Tovaru::Game {

using GameCore::Features::Roulette::RouletteReward;
class MetaCurrencyManager;
class RewardsManager;

RewardPtr ConvertToBaseReward(const RouletteReward& reward);  // none when it holds no reward

// The game's side of the roulette: it sells and counts the spins, and pays what the wheel stops on.
class RouletteManager final : public GameCore::Features::Roulette::IRouletteAdapter {
 public:
  RouletteManager(RouletteInfo& info, IRoulette* roulette);  // without the feature there are no spins for ads

  int64_t SpinCounter() const { return info.SpinCounter(); }
  int32_t AmountAdsForSpin() const;  // available now
  int64_t AdsEndTimer() const { return info.AdsEndTime(); }
  const engine::Event<>& OnRecovered() const { return info.OnRecoveredAds(); }
  const engine::Event<>& OnUpdateTimer() const { return info.OnUpdateTimer(); }
  const engine::Event<const ChestTakeResult&>& OnOpenChest() const { return chestOpened; }

  void ClickSpin(bool isAds, bool isFree);
  PurchaseCheck CheckBuySpin() const;
  bool BuySpin();  // which counts it
  void TickTimerAds() { info.Tick(); }
  TakeResult ApplyReward(const RouletteReward& reward);

  void TakeReward(const RouletteReward& reward) override { ApplyReward(reward); }
  bool CanTakeMainReward(const RouletteReward&) const override { return true; }

 private:
  RouletteInfo& info;
  IRoulette* roulette;
  LazyInject<MetaCurrencyManager> money;
  LazyInject<RewardsManager> rewards;
  engine::EventSource<const ChestTakeResult&> chestOpened;
};

}  // namespace Tovaru::Game
