#pragma once
#include "foundation/adapters/adapter_records.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Features::Ads {

// One ad ends in success, skip or failure. It may be clicked any number of times before.
struct RewardedCallbacks {
  Block<Adapters::AdsShowResult> onSuccess, onSkip, onClick;
  FailBlock onFail;
};

// The feature that shows ads which pay the player.
class IRewardedAds {
 public:
  virtual ~IRewardedAds() = default;
  virtual bool IsRewardedAdsAvailable() const = 0;
  virtual void ShowRewarded(RewardedCallbacks callbacks, const std::string& source) = 0;
};

}  // namespace Tovaru::GameCore::Features::Ads
