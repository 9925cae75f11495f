#include "framework/meta/offers/offers_feature.h"

#include "foundation/base/json_patch.h"
#include "foundation/base/logger.h"
#include "framework/core/feature_storage.h"
#include "framework/core/remote_files.h"

namespace Tovaru::GameCore::Features::Offers {

engine::Task<AsyncResult> OffersFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& all) {
  features = &all;
  storage.Inject(all);
  co_return {};
}

engine::Json OffersFeature::Configuration() const {
  return patched ? *patched : ReadRemoteJson(*features, config.ParamsFileName);
}

void OffersFeature::ApplyConfigurationPatch(std::string_view patch) {
  if (patched) return;
  auto result = JsonPatching::JsonPatcher::ApplyToText(Configuration().Write(), patch);
  if (!result.IsSuccess())
    return Logger::Warning(Name(), "A patch does not fit: " + result.Message.value_or(""));
  patched = std::move(result.Result);
}

void OffersFeature::RegisterPurchase(const std::string& offerId) {
  if (!storage.FindActivationById(offerId)) return storage.CountPurchase(offerId);
  RegisterLifetimeEvent(PurchaseLifetimeEvent(offerId));
}

void DeclareOffers() {
  engine::The<FeatureCatalogue>().Add<OffersFeature, OffersFeatureConfig>(FeatureDependencyType::Offers);
}

}  // namespace Tovaru::GameCore::Features::Offers
