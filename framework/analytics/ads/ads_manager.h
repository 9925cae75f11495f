#pragma once
#include "foundation/adapters/app_tracking.h"
#include "framework/analytics/ads/ads_analytics.h"
#include "framework/analytics/ads/ads_defaults.h"

namespace Tovaru::Ads {

enum class AdsFailCodes : int32_t { NoAds = -2, NoDistribution = -1, Undefined = 0, AdsNetError = 1 };

// The first two are given the name of the network.
struct AdsCallbacks {
  Block<std::string> onPlatformSelected, onSuccess;
  Block<> onSkip, onClick;
  FailBlock onFail;
};

class IAdsManager {
 public:
  virtual ~IAdsManager() = default;
  virtual const engine::Event<bool>& RewardedAdsAvailabilityChanged() const = 0;
  virtual IAnalyticsAdapter* AnalyticsAdapter() const = 0;  // may be none
  virtual bool IsAvailable(AdType type) const = 0;
  virtual void TryToLoad(AdType type) = 0;
  virtual engine::Task<bool> TryToLoadAsync(AdType type) = 0;  // whether a network has one ready then
  // For an offer wall, success is that it has opened. The source names the place in the game.
  virtual void Show(AdType type, AdsCallbacks callbacks, std::string source) = 0;
};

// Draws an order of the networks for every request, and takes the first that has an ad ready.
class AdsManager final : public IAdsManager {
 public:
  using TrackingStatus = GameCore::Adapters::AppTracking::IAppTrackingStatusProvider;
  static constexpr const char* SaveKey = "ads_mngr";

  // The modules start when the status is known; without a provider at once.
  AdsManager(AdsDefaults defaults, AdsModules modules, std::string_view country, TrackingStatus* tracking);

  const engine::Event<bool>& RewardedAdsAvailabilityChanged() const override { return rewardedChanged; }
  const engine::Event<bool>& OfferWallAvailabilityChanged() const { return offerWallChanged; }
  bool IsAvailable(AdType type) const override { return FirstReady(type); }
  void TryToLoad(AdType type) override;
  engine::Task<bool> TryToLoadAsync(AdType type) override;
  void Show(AdType type, AdsCallbacks callbacks, std::string source) override;

  // With all that have not been taken; at once when there are some.
  [[nodiscard]] engine::Subscription OnOfferWallCreditsReceived(Block<double> listener);
  double OfferWallCredits() const { return receivedCredits; }
  double TakeOfferWallCredits() { return std::exchange(receivedCredits, 0); }
  int64_t ViewCounter() const { return viewCounter; }
  void SetViewCounter(int64_t count);  // reaching 10, 20 or 30 is reported

  const AdsDefaults& Defaults() const { return defaults; }
  IAnalyticsAdapter* AnalyticsAdapter() const override { return analytics.adapter; }
  void SetAnalyticsAdapter(IAnalyticsAdapter* adapter);
  void OnAppPaused();
  void OnAppResumed();
  engine::Json ToJson() const;
  void InitFromJson(const engine::Json& saved);

 private:
  using ModuleOrder = std::array<AdsNetModule*, kAdsNames.size()>;  // with gaps
  engine::Task<> ActivateModules(TrackingStatus* tracking);
  void Listen(AdsNetModule& module);
  ModuleOrder DrawOrder(AdType type) const;
  AdsNetModule* FirstReady(AdType type) const;
  void ShowOfferWall(const AdsCallbacks& callbacks);
  ShowHandlers Reporting(AdType type, const AdsCallbacks& callbacks, const std::string& name,
                         const std::string& source);

  AdsDefaults defaults;
  std::array<std::optional<Distribution>, 3> distributions;  // by type
  AdsModules modules;  // only those that may show rewarded ads, whatever the type
  Analytics::AdsEvents analytics;
  int64_t viewCounter = 0;
  double receivedCredits = 0;
  engine::EventSource<bool> rewardedChanged, offerWallChanged;
  engine::EventSource<double> creditsChanged;
  engine::Bag bag;
  engine::CancelSource ended;
};

namespace Mocking {

// Has nothing ready, and yet every ad succeeds at once.
class AdsManagerMock final : public IAdsManager {
 public:
  const engine::Event<bool>& RewardedAdsAvailabilityChanged() const override { return never; }
  IAnalyticsAdapter* AnalyticsAdapter() const override { return nullptr; }
  bool IsAvailable(AdType) const override { return false; }
  void TryToLoad(AdType type) override;
  engine::Task<bool> TryToLoadAsync(AdType) override { return engine::Task<bool>::Done(false); }
  void Show(AdType type, AdsCallbacks callbacks, std::string source) override;

 private:
  engine::EventSource<bool> never;
};

}  // namespace Mocking

}  // namespace Tovaru::Ads
