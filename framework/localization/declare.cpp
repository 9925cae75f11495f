/*
 * Makes the localization feature known to the FeatureCatalogue together with its config type, and
 * adds PackageLocalizator to the table of localizators under a text key.
 */
#include "framework/localization/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/localization/localization_feature.h"
#include "framework/localization/package_localizator.h"

namespace Tovaru::GameCore {

void DeclareLocalization() {
  using namespace Features::Localization;
  auto& features = engine::The<FeatureCatalogue>();
  features.Add<LocalizationFeature, LocalizationFeatureConfig>(FeatureDependencyType::Localization);
  engine::The<engine::TypeTable<Localizator>>().Add<Tovaru::Localization::PackageLocalizator>(
      "PackageLocalizator");
}

}  // namespace Tovaru::GameCore
