/*
 * Registers the save feature and the save exchange feature in the feature catalogue, each with its
 * config type and the dependency type it is added under.
 */
#include "framework/save/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/save/save_exchange_feature.h"
#include "framework/save/save_feature.h"

namespace Tovaru::GameCore {

void DeclareSave() {
  using namespace Features;
  auto& features = engine::The<FeatureCatalogue>();
  features.Add<Save::SaveFeature, Save::SaveFeatureConfig>(FeatureDependencyType::Save);
  features.Add<SaveExchange::SaveExchangeFeature, SaveExchange::SaveExchangeFeatureConfig>(
      FeatureDependencyType::SaveExchange);
}

}  // namespace Tovaru::GameCore
