/*
 * Turns each step of an ad into a named event with a small JSON payload. The public methods choose
 * the name and the payload, and each of them ends in Post, which hands both to the adapter or
 * drops them when there is none.
 */
#include "framework/analytics/ads/ads_analytics.h"

namespace Tovaru::Ads::Analytics {

using engine::Json;

namespace {

constexpr const char* PlatformKey = "platform";

// Whatever is not Rewarded gets the interstitial prefix: Interstitial with "view" gives
// "ads_int_view". Offer walls are not told apart here, so the manager keeps them away from these
// events.
std::string NameOf(AdType type, const char* step) {
  return (type == AdType::Rewarded ? "ads_rew_" : "ads_int_") + std::string(step);
}
Json On(const std::string& platform) { return Json::Object({{PlatformKey, platform}}); }

}  // namespace

void AdsEvents::Post(const std::string& name, Json data, bool withCountry) const {
  if (adapter)
    adapter->PostEvent(name, std::move(data), GameCore::Adapters::AdditionalProps{.country = withCountry});
}

void AdsEvents::Request(AdType type, const std::string& source) const {
  // The one event that is posted without the country.
  Post(NameOf(type, "request"), Json::Object({{"source", source}}), false);
}
void AdsEvents::Start(AdType type, const std::string& platform) const {
  Post(NameOf(type, "start"), On(platform));
}

void AdsEvents::View(AdType type, const std::string& platform, const std::string& source) const {
  Json data = On(platform);
  // The source goes only with a rewarded view. The second event, "ads_view", has the same name for
  // both types, so that views can be summed without regard to type.
  if (type == AdType::Rewarded) data.Set("source", source);
  Post(NameOf(type, "view"), std::move(data));
  Post("ads_view", On(platform));
}

void AdsEvents::Skip(const std::string& platform) const { Post("ads_rew_skip", On(platform)); }
void AdsEvents::Click(const std::string& platform) const { Post("ads_rew_click", On(platform)); }
void AdsEvents::Error(AdType type, const std::string& error, const std::string& platform) const {
  Post(NameOf(type, "error"), Json::Object({{"error", error}, {PlatformKey, platform}}));
}
void AdsEvents::NothingReady(AdType type) const {
  Post(type == AdType::Rewarded ? "ads_rew_no_tap_n_reload" : "ads_int_no");
}
void AdsEvents::Watched(int64_t count) const { Post(engine::Format("ads_{0}_watched", count)); }
void AdsEvents::MediationSdkFailLoad(const std::string& adUnitId, int32_t errorCode) const {
  Post("mediation_fail_load", Json::Object({{"adUnitId", adUnitId}, {"errorCode", errorCode}}));
}

}  // namespace Tovaru::Ads::Analytics
