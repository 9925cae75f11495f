/*
 * Declares the events that the ads manager posts while an ad is requested, shown and answered. Its
 * methods are const and keep nothing between calls, so their order is up to the caller.
 */
#pragma once
#include "foundation/adapters/analytics_service.h"
#include "framework/analytics/ads/ads_net_module.h"

namespace Tovaru::Ads::Analytics {

// The steps of an ad, as analytics hears of them. Without an adapter nothing is posted.
class AdsEvents {
 public:
  // Not owned. It may be set long after the first ad, and events before that are lost, not queued.
  IAnalyticsAdapter* adapter = nullptr;

  void Request(AdType type, const std::string& source) const;
  void Start(AdType type, const std::string& platform) const;
  void View(AdType type, const std::string& platform, const std::string& source) const;
  void Skip(const std::string& platform) const;
  void Click(const std::string& platform) const;
  void Error(AdType type, const std::string& error, const std::string& platform) const;
  void NothingReady(AdType type) const;
  void Watched(int64_t count) const;
  void MediationSdkFailLoad(const std::string& adUnitId, int32_t errorCode) const;

 private:
  void Post(const std::string& name, engine::Json data = engine::Json::Object(),
            bool withCountry = true) const;
};

}  // namespace Tovaru::Ads::Analytics
