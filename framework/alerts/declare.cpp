/*
 * Adds the alerts feature, with its configuration type, and the back press feature to the
 * catalogue, each under the dependency type its constructor also passes on.
 */
#include "framework/alerts/declare.h"

#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/feature_storage.h"

namespace Tovaru::GameCore {

void DeclareAlerts() {
  using namespace Features::Alerts;
  auto& features = engine::The<FeatureCatalogue>();
  features.Add<AlertsFeature, AlertsFeatureConfig>(FeatureDependencyType::Alerts);
  features.Add<Features::BackPress::BackPressFeature>(FeatureDependencyType::BackPress);
}

}  // namespace Tovaru::GameCore
