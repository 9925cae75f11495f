/*
 * Registers four of the device features in the catalogue from which TQGC builds them, each under
 * its dependency type and, where it has one, with its configuration type.
 */
#include "framework/device/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/device/sessions_feature.h"
#include "framework/device/social_feature.h"
#include "framework/device/vibration_feature.h"

namespace Tovaru::GameCore {

// Has to be called before TQGC::InternalInit builds from the catalogue.
void DeclareDevice() {
  using namespace Features;
  auto& features = engine::The<FeatureCatalogue>();
  features.Add<CoreDefaults::CoreDefaultsFeature, CoreDefaults::CoreDefaultsFeatureConfig>(
      FeatureDependencyType::CoreDefaults);
  features.Add<Sessions::SessionsFeature>(FeatureDependencyType::Sessions);
  features.Add<SocialFeature::SocialFeature, SocialFeature::SocialConfig>(FeatureDependencyType::Social);
  features.Add<Vibration::VibrationFeature>(FeatureDependencyType::Vibration);
}

}  // namespace Tovaru::GameCore
