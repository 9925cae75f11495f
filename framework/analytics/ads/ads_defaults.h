#pragma once
#include <array>

#include "engine/data/fields.h"
#include "framework/analytics/ads/ads_net_module.h"

namespace Tovaru::Ads {

// Of two equal weights the later one wins.
constexpr std::array<std::string_view, 7> kAdsNames{
    Constants::AlphaAdsKey, Constants::BravoAdsKey,     Constants::CharlieAdsKey, Constants::DeltaAdsKey,
    Constants::EchoAdsKey,  Constants::MediationSdkKey, Constants::FoxtrotAdsKey};

// How the networks share one type of ad in one country. A priority below 0 is off; up to 10000 it is a weight
// in a draw; from there on it is a fixed place before all of those, the largest first.
class Distribution {
 public:
  static constexpr float ForcedAdsStartPriority = 10000;

  Distribution() { priorities.fill(-1); }
  explicit Distribution(const engine::Json& written) : Distribution(engine::Read<Distribution>(written)) {}
  bool IsModuleAvailable(std::string_view name) const;

  using Order = std::array<std::string_view, kAdsNames.size()>;  // places left over are empty
  Order PrioritizeAds() const;                                   // a new draw

  static void Fields(auto& self, auto& field) {
    for (size_t slot = 0; slot < kAdsNames.size(); ++slot)
      field(kAdsNames[slot].data(), self.priorities[slot]);
  }

 private:
  std::array<float, kAdsNames.size()> priorities;
};

struct Distributions {
  std::map<std::string, Distribution> byCountry;
};

}  // namespace Tovaru::Ads

template <>
struct engine::Codec<Tovaru::Ads::Distributions> {
  static void Read(const Json& json, Tovaru::Ads::Distributions& value, Reading& reading) {
    if (!json.IsObject() && !json.IsNull()) reading.Fail(json, "a distribution names no countries");
    ReadInto(json, value.byCountry, reading);
  }
};

namespace Tovaru::Ads {

// The parameters file, without the sections of the networks.
struct AdsDefaults {
  static constexpr const char* DefaultDistributionKey = "default";

  std::optional<Distribution> GetDistribution(AdType type, std::string_view country) const;

  Distributions Rewarded, Interstitial, OfferWall;
  bool ReloadAdsOnResume = false;
  int64_t AfterResumeAdsReloadTimer = 1800;  // seconds

  static void Fields(auto& self, auto& field) {
    field("rewarded_distribution", self.Rewarded);
    field("interstitial_distribution", self.Interstitial);
    field("offerwall_distribution", self.OfferWall);
    field("reload_ads_on_resume", self.ReloadAdsOnResume);
    field("after_resume_ads_reload_timer", self.AfterResumeAdsReloadTimer);
    engine::Json section;  // which its network reads by itself
    for (const std::string_view network : kAdsNames) field(network.data(), section);
  }
};

}  // namespace Tovaru::Ads
