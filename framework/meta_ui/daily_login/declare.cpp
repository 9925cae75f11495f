/*
 * Registers the daily login feature with its config, and the component types of its panel under
 * fixed names.
 */
#include "framework/meta_ui/daily_login/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/meta_ui/daily_login/daily_drops.h"
#include "framework/meta_ui/daily_login/daily_login_panel.h"

namespace Tovaru::GameCore::Features::DailyLogin {

void DeclareDailyLogin() {
  engine::The<FeatureCatalogue>().Add<DailyLoginFeature, DailyLoginFeatureConfig>(
      FeatureDependencyType::DailyLogin);

  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<DailyLoginPanel>("DailyLoginPanel");
  // The registered name differs from the class name here and in the next four lines, so renaming a
  // class must not change its string. DayProgress is abstract, so only its two subclasses are
  // added.
  types.Add<StageItemController>("DailyStageItemController");
  types.Add<StageElementController>("DailyStageElementController");
  types.Add<StageDayController>("DailyStageDayController");
  types.Add<ProgressStageController>("DailyProgressStageController");
  types.Add<ProgressLineController>("DailyProgressLineController");
  types.Add<DailyLoginDropItemReceiver>("DailyLoginDropItemReceiver");
}

}  // namespace Tovaru::GameCore::Features::DailyLogin
