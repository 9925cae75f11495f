#include "framework/meta_ui/daily_login/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/meta/daily_login/daily_login_feature.h"

namespace Tovaru::GameCore::Features::DailyLogin {

void DeclareDailyLogin() {
  engine::The<FeatureCatalogue>().Add<DailyLoginFeature, DailyLoginFeatureConfig>(
      FeatureDependencyType::DailyLogin);
}

}  // namespace Tovaru::GameCore::Features::DailyLogin
