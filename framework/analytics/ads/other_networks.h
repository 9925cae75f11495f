#pragma once
#include "framework/analytics/ads/ads_net_module.h"

// The networks that have no library behind them. They may stand in a distribution, and are passed over as
// they never have an ad ready. What is protected here is what a library would call.
namespace Tovaru::Ads {

struct AlphaAdsNetModule : AdsNetModule {
  AlphaAdsNetModule(const engine::Json& section, std::string sdkKey)
      : AdsNetModule(section, Constants::AlphaAdsKey), sdkKey(std::move(sdkKey)) {}

  const std::string sdkKey;
};

// It tells of no clicks: a player who leaves the game during its ad has clicked it.
class BravoAdsNetModule : public AdsNetModule {
 public:
  static constexpr const char *rewardedVideoKey = "rewardedVideo", *interstitialVideoKey = "video";

  explicit BravoAdsNetModule(const engine::Json& section) : AdsNetModule(section, Constants::BravoAdsKey) {}
  void OnAppPaused() override;

  const std::string advertiseId = Setting("advertise_id");

 protected:
  Block<> onClick;
  bool isShowing = false;
};

struct CharlieAdsNetModule : AdsNetModule {
  explicit CharlieAdsNetModule(const engine::Json& section)
      : AdsNetModule(section, Constants::CharlieAdsKey) {}

  const std::string rewardedPlacementId = Setting("rewarded_placement_id_android");
  const std::string interstitialPlacementId = Setting("interstitial_placement_id_android");
};

// When Delta's offer wall is next to be asked for credits.
class DeltaOfferWallProcessor {
 public:
  static constexpr double Delay = 300;  // real seconds

  void StartTimer();
  void PauseTimer() { dueAt.reset(); }

 private:
  std::optional<double> dueAt;
};

struct DeltaAdsNetModule : AdsNetModule {
  explicit DeltaAdsNetModule(const engine::Json& section) : AdsNetModule(section, Constants::DeltaAdsKey) {}
  void OnAppPaused() override;
  void OnAppResumed() override;

  const std::string appKey = Setting("app_key_android");
  DeltaOfferWallProcessor offerWallProcessor;
};

// Its ads pause the game, so their outcome waits until the player is back.
class EchoAdsNetModule : public AdsNetModule {
 public:
  enum class State : int32_t { None, Showed, Skip, Fail };

  explicit EchoAdsNetModule(const engine::Json& section) : AdsNetModule(section, Constants::EchoAdsKey) {}
  void OnAppResumed() override;

  const std::string appId = Setting("android_app_id");
  const std::string rewardedAdUnitId = Setting("android_reward_ad_unit_id");
  const std::string interstitialAdUnitId = Setting("android_interstitial_ad_unit_id");

 protected:
  State currentState = State::None;
  ShowHandlers shown;
};

// Whoever has it show an ad all the same is let through at once.
struct FoxtrotAdsNetModule : AdsNetModule {
  explicit FoxtrotAdsNetModule(const engine::Json& section)
      : AdsNetModule(section, Constants::FoxtrotAdsKey) {}
  void Show(AdType type, ShowHandlers handlers) override;

  const std::string rewardedId = Setting("rewarded_placement_id");
  const std::string interstitialId = Setting("interstitial_placement_id");
};

}  // namespace Tovaru::Ads
