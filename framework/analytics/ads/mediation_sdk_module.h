#pragma once
#include "engine/platform/ads.h"
#include "framework/analytics/ads/ads_analytics.h"

namespace Tovaru::Ads {

// The one network that really serves ads. Once it has started, one ad of each type is always ready or on its
// way.
class MediationSdkModule final : public AdsNetModule {
 public:
  explicit MediationSdkModule(const engine::Json& section);

  bool IsAvailable(AdType type) const override;
  void Show(AdType type, ShowHandlers handlers) override;
  void TryToLoad(AdType type) override;
  engine::Task<bool> TryToLoadAsync(AdType type) override;
  void InjectAnalyticsAdapter(IAnalyticsAdapter* adapter) override;

 private:
  void ProcessActivate(bool loadAdsOnActivation) override { Init(loadAdsOnActivation).Forget(); }
  engine::Task<> Init(bool loadAdsOnInit);
  const std::string& UnitOf(AdType type) const {
    return type == AdType::Rewarded ? rewardedId : interstitialId;
  }
  void Reload(AdType type);
  engine::Task<> ReloadSoon(AdType type);
  void OnRewardedEvent(const engine::AdEvent& event);
  void OnInterstitialEvent(const engine::AdEvent& event);
  void ReportLoadErrors();

  const std::string rewardedId, interstitialId;
  ShowHandlers rewardedShow, interstitialShow;  // while it lasts
  bool isReward = false;
  std::vector<std::pair<std::string, int32_t>> errorsCache;  // unit and code, until there is an adapter
  Analytics::AdsEvents analytics;
  engine::Subscription events;
  engine::CancelSource ended;
  std::array<engine::CancelSource, 2> retries;  // by type
};

}  // namespace Tovaru::Ads
