#pragma once
#include "framework/analytics/ads/ads_manager.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/rewarded_ads.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore::Features::Ads {

using Tovaru::Ads::AdsCallbacks;
using Tovaru::Ads::AdType;

struct AdsFeatureConfig {
  std::string paramsFileName = "ads_defaults.json";

  static void Fields(auto& self, auto& field) { field("paramsFileName", self.paramsFileName); }
};

// The one way to all advertising.
class AdsFeature final : public Feature, public ICoreSaveable, public IRewardedAds, public IAdsPreload {
 public:
  static constexpr int64_t MaximumTimeBetweenAds = 604800;

  explicit AdsFeature(AdsFeatureConfig config = {})
      : Feature(FeatureDependencyType::Ads, "Ads Feature"), config(std::move(config)) {}

  // Availability, loading and the offer wall's credits. It is there once the feature has started.
  Tovaru::Ads::AdsManager& Manager() { return manager.value(); }
  void Show(AdType type, AdsCallbacks callbacks, const std::string& source);
  int64_t TimeSinceLastShow(AdType type) const;  // in this run

  bool IsRewardedAdsAvailable() const override { return manager && manager->IsAvailable(AdType::Rewarded); }
  engine::Task<bool> TryToLoadRewardedAdsAsync() override {
    return Manager().TryToLoadAsync(AdType::Rewarded);
  }
  void ShowRewarded(RewardedCallbacks callbacks, const std::string& source) override;

  // Around the reload after a long pause.
  const engine::Event<>& OnAfterResumeAdsReloadStart() const { return reloadStarted; }
  const engine::Event<>& OnAfterResumeAdsReloadEnd() const { return reloadEnded; }

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "ads"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  engine::Task<> ReloadAfterPause();

  AdsFeatureConfig config;
  std::optional<Tovaru::Ads::AdsManager> manager;
  engine::Json earlyState;                      // of a save that was read before the start
  std::array<int64_t, 3> lastShow{-1, -1, -1};  // total time, by type
  engine::EventSource<> reloadStarted, reloadEnded;
  engine::Bag bag;
};

}  // namespace Tovaru::GameCore::Features::Ads
