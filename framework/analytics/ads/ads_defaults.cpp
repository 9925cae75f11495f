#include "framework/analytics/ads/ads_defaults.h"

#include "engine/core/random.h"
#include "engine/core/text.h"

namespace Tovaru::Ads {

Distribution::Distribution(const engine::Json& priorities) {
  auto isWeight = [](float priority) { return priority >= 0 && priority < ForcedAdsStartPriority; };
  float largest = 0;
  for (size_t slot = 0; slot < kAdsNames.size(); ++slot) {
    adsPriorities[slot] = priorities[kAdsNames[slot]].AsFloat(-1);
    if (isWeight(adsPriorities[slot])) largest = std::max(largest, adsPriorities[slot]);
  }
  for (float& priority : adsPriorities) {
    if (largest > 0 && isWeight(priority)) priority /= largest;
  }
}

bool Distribution::IsModuleAvailable(std::string_view name) const {
  const auto at = std::find(kAdsNames.begin(), kAdsNames.end(), name);
  return at != kAdsNames.end() && adsPriorities[size_t(at - kAdsNames.begin())] >= 0;
}

Distribution::Order Distribution::PrioritizeAds() const {
  std::array<std::pair<float, size_t>, MaxSupportedAdsCount> weights;
  for (size_t slot = 0; slot < weights.size(); ++slot) {
    const float priority = adsPriorities[slot];
    const float draw = engine::The<engine::Random>().Value();
    weights[slot] = {priority >= ForcedAdsStartPriority ? priority : priority * draw, slot};
  }
  std::sort(weights.rbegin(), weights.rend());
  Order order;
  size_t count = 0;
  for (const auto& [weight, slot] : weights) {
    if (adsPriorities[slot] >= 0) order[count++] = kAdsNames[slot];
  }
  return order;
}

std::optional<Distribution> AdsDefaults::GetDistribution(AdType type, std::string_view country) const {
  const engine::Json& all = type == AdType::Rewarded       ? Rewarded
                            : type == AdType::Interstitial ? Interstitial
                                                           : OfferWall;
  const std::string wanted = engine::ToLower(country);
  std::optional<Distribution> own, fallback;
  for (const auto& [key, priorities] : all.AsObject()) {
    const std::string lower = engine::ToLower(key);
    if (lower == wanted) own.emplace(priorities);
    if (lower == DefaultDistributionKey) fallback.emplace(priorities);
  }
  return own ? own : fallback;
}

std::vector<std::string> AdsDefaults::FindFaults() const {
  for (const engine::Json* all : {&Rewarded, &Interstitial, &OfferWall}) {
    if (!all->IsNothing() && !all->IsObject()) return {"a distribution names no countries"};
  }
  return {};
}

}  // namespace Tovaru::Ads
