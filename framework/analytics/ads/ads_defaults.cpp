/*
 * Decides which ad networks may serve a type of ad and in which order they are asked.
 * GetDistribution picks the shares of a country, and PrioritizeAds then draws an order from them,
 * which may differ on each call.
 */
#include "framework/analytics/ads/ads_defaults.h"

#include "engine/core/random.h"
#include "engine/core/text.h"

namespace Tovaru::Ads {

bool Distribution::IsModuleAvailable(std::string_view name) const {
  const auto at = std::find(kAdsNames.begin(), kAdsNames.end(), name);
  return at != kAdsNames.end() && priorities[size_t(at - kAdsNames.begin())] >= 0;
}

Distribution::Order Distribution::PrioritizeAds() const {
  std::array<std::pair<float, size_t>, kAdsNames.size()> weights;
  for (size_t slot = 0; slot < weights.size(); ++slot) {
    const float priority = priorities[slot];
    const float draw = engine::The<engine::Random>().Value();
    // Priorities 20000, 5 and 1 with draws 0.9, 0.1 and 0.8 weigh 20000, 0.5 and 0.8, so the third
    // goes before the second.
    weights[slot] = {priority >= ForcedAdsStartPriority ? priority : priority * draw, slot};
  }
  std::sort(weights.rbegin(), weights.rend());
  Order order;
  size_t count = 0;
  for (const auto& [weight, slot] : weights) {
    if (priorities[slot] >= 0) order[count++] = kAdsNames[slot];
  }
  return order;
}

std::optional<Distribution> AdsDefaults::GetDistribution(AdType type, std::string_view country) const {
  const Distributions& all = type == AdType::Rewarded       ? Rewarded
                             : type == AdType::Interstitial ? Interstitial
                                                            : OfferWall;
  const std::string wanted = engine::ToLower(country);
  std::optional<Distribution> own, fallback;
  // The keys come in map order, so "ru" is met after "RU" and replaces it.
  for (const auto& [key, distribution] : all.byCountry) {
    const std::string lower = engine::ToLower(key);
    if (lower == wanted) own = distribution;
    if (lower == DefaultDistributionKey) fallback = distribution;
  }
  return own ? own : fallback;
}

}  // namespace Tovaru::Ads
