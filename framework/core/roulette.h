#pragma once
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Features::Roulette {

struct RouletteReward {
  int32_t BaseRewardType = 0;
  int32_t ConcretType = 0;
  int32_t Rarity = 0;
  std::string AdditionalInfo;  // JSON: the reward as the game knows it
};

// What the game does for the roulette.
class IRouletteAdapter {
 public:
  virtual ~IRouletteAdapter() = default;
  virtual void TakeReward(const RouletteReward& reward) = 0;
  virtual bool CanTakeMainReward(const RouletteReward& reward) const = 0;

  // For games that sell spins for tickets, or choose the seasons themselves.
  virtual void CheckSeasons() {}
  virtual void ConvertTickets() {}
  virtual bool TakeTickets(int32_t /*amount*/, Block<> /*onSuccess*/, FailBlock /*onFail*/,
                           Block<> /*onNotEnough*/) {
    return false;  // and then none of the callbacks comes
  }
  virtual int64_t GetTickets() const { return 0; }
};

// The feature that has the wheel, its seasons and its prices.
class IRoulette {
 public:
  static constexpr int32_t DefaultSeason = 1;
  static constexpr int64_t kAsConfigured = -1;

  virtual ~IRoulette() = default;
  virtual int64_t RecoveryAdsTime() const = 0;  // seconds until a spin for an ad is back
  virtual int32_t AmountSpinForAds() const = 0;
  // Nothing while that season still runs.
  virtual void TriggerRoulette(int32_t seasonId, int64_t secondsToEnd, int64_t rechargeTime) = 0;
  virtual int32_t GetSpinPrice() const = 0;  // of the next paid one
  virtual void IncreaseSpinCount() = 0;      // the one after it costs more
};

}  // namespace Tovaru::GameCore::Features::Roulette
