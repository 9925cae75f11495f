#include "framework/ui/settings/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/ui/settings/settings_feature.h"

namespace Tovaru::GameCore::Features::Settings {

void DeclareSettings() {
  engine::The<FeatureCatalogue>().Add<SettingsFeature>(FeatureDependencyType::Settings);
}

}  // namespace Tovaru::GameCore::Features::Settings
