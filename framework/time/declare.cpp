/*
 * Adds the chronometer, together with the type of its config, to the catalogue of features under
 * its kind.
 */
#include "framework/time/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/time/chronometer_feature.h"

namespace Tovaru::GameCore {

void DeclareTime() {
  using namespace Features::Chronometer;
  auto& features = engine::The<FeatureCatalogue>();
  features.Add<ChronometerFeature, ChronometerFeatureConfig>(FeatureDependencyType::Chronometer);
}

}  // namespace Tovaru::GameCore
