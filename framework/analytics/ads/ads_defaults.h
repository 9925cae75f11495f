#pragma once
#include <array>

#include "framework/analytics/ads/ads_net_module.h"

namespace Tovaru::Ads {

// How the networks share one type of ad in one country. A priority below 0 is off; up to 10000 it is a weight
// in a draw; from there on it is a fixed place before all of those, the largest first.
class Distribution {
 public:
  static constexpr size_t MaxSupportedAdsCount = 7;
  static constexpr float ForcedAdsStartPriority = 10000;

  explicit Distribution(const engine::Json& priorities);
  bool IsModuleAvailable(std::string_view name) const;

  using Order = std::array<std::string_view, MaxSupportedAdsCount>;  // places left over are empty
  Order PrioritizeAds() const;                                       // a new draw

 private:
  std::array<float, MaxSupportedAdsCount> adsPriorities;
};

// The parameters file.
class AdsDefaults {
 public:
  static constexpr const char* DefaultDistributionKey = "default";

  explicit AdsDefaults(engine::Json parameters) : parameters(std::move(parameters)) {}
  std::optional<Distribution> GetDistribution(AdType type, std::string_view country) const;
  bool ReloadAdsOnResume() const { return parameters["reload_ads_on_resume"].AsBool(); }
  int64_t AfterResumeAdsReloadTimer() const {
    return parameters["after_resume_ads_reload_timer"].AsLong(1800);
  }

 private:
  engine::Json parameters;
};

}  // namespace Tovaru::Ads
