/*
 * Holds what all networks share: a section of the parameters, a single activation and a default
 * show that fails. CreateModules builds one module for each known network, and the manager later
 * drops those that are not enabled and activates the rest.
 */
#include "framework/analytics/ads/ads_net_module.h"

#include "framework/analytics/ads/mediation_sdk_module.h"
#include "framework/analytics/ads/other_networks.h"

namespace Tovaru::Ads {

AdsNetModule::AdsNetModule(const engine::Json& section, std::string name)
    : section(section), name(std::move(name)) {}

void AdsNetModule::Activate(bool loadAdsOnActivation) {
  // A disabled module is not marked as activated. For an enabled one the flag is set before
  // ProcessActivate runs, so a call from within it would do nothing.
  if (IsEnabled() && !std::exchange(activated, true)) ProcessActivate(loadAdsOnActivation);
}

// Answers at once with a failure, so the caller is not left waiting for an outcome.
void AdsNetModule::Show(AdType, ShowHandlers handlers) { DelegateUtils::SafeInvoke(handlers.onFail); }

AdsModules CreateModules(const engine::Json& parameters, const AdsSettings& settings) {
  using namespace Constants;
  AdsModules modules;
  // The manager activates in this order, which differs from the slots of kAdsNames: "bravo" starts
  // before "alpha" here.
  modules.push_back(std::make_unique<BravoAdsNetModule>(parameters[BravoAdsKey]));
  modules.push_back(std::make_unique<AlphaAdsNetModule>(parameters[AlphaAdsKey], settings.AlphaSdkKey));
  modules.push_back(std::make_unique<DeltaAdsNetModule>(parameters[DeltaAdsKey]));
  modules.push_back(std::make_unique<EchoAdsNetModule>(parameters[EchoAdsKey]));
  modules.push_back(std::make_unique<MediationSdkModule>(parameters[MediationSdkKey]));
  modules.push_back(std::make_unique<FoxtrotAdsNetModule>(parameters[FoxtrotAdsKey]));
  modules.push_back(std::make_unique<CharlieAdsNetModule>(parameters[CharlieAdsKey]));
  return modules;
}

}  // namespace Tovaru::Ads
