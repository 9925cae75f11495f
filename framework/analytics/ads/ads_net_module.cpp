#include "framework/analytics/ads/ads_net_module.h"

#include "foundation/base/logger.h"
#include "framework/analytics/ads/mediation_sdk_module.h"

namespace Tovaru::Ads {

AdsNetModule::AdsNetModule(const engine::Json& section, std::string name)
    : section(section), name(std::move(name)) {}

void AdsNetModule::Activate(bool loadAdsOnActivation) {
  if (IsEnabled() && !std::exchange(activated, true)) ProcessActivate(loadAdsOnActivation);
}

void AdsNetModule::Show(AdType, ShowHandlers handlers) { DelegateUtils::SafeInvoke(handlers.onFail); }

namespace {

struct AlphaAdsNetModule final : AdsNetModule {
  AlphaAdsNetModule(const engine::Json& section, std::string sdkKey)
      : AdsNetModule(section, Constants::AlphaAdsKey), sdkKey(std::move(sdkKey)) {}
  const std::string sdkKey;
};

struct DeltaAdsNetModule final : AdsNetModule {
  using AdsNetModule::AdsNetModule;
  void OnAppPaused() override { Logger::Log("DeltaAdsNetModule", "App paused"); }
  void OnAppResumed() override { Logger::Log("DeltaAdsNetModule", "App resumed"); }
};

}  // namespace

AdsModules CreateModules(const engine::Json& parameters, const AdsSettings& settings) {
  using namespace Constants;
  AdsModules modules;
  auto addPlain = [&](const char* key) {
    modules.push_back(std::make_unique<AdsNetModule>(parameters[key], key));
  };
  addPlain(BravoAdsKey);
  modules.push_back(std::make_unique<AlphaAdsNetModule>(parameters[AlphaAdsKey], settings.AlphaSdkKey));
  modules.push_back(std::make_unique<DeltaAdsNetModule>(parameters[DeltaAdsKey], DeltaAdsKey));
  addPlain(EchoAdsKey);
  modules.push_back(std::make_unique<MediationSdkModule>(parameters[MediationSdkKey]));
  addPlain(FoxtrotAdsKey);
  addPlain(CharlieAdsKey);
  return modules;
}

}  // namespace Tovaru::Ads
