/*
 * Fills two shared tables: the FeatureCatalogue with the core features, each under its
 * FeatureDependencyType, and the table of localizators with PackageLocalizator. Only types and
 * keys are handed over here, no feature objects. Where a second type is given, it is the config of
 * the feature.
 */
#include "framework/features/declare.h"

#include "framework/features/alerts_feature.h"
#include "framework/features/back_press_feature.h"
#include "framework/features/chronometer_feature.h"
#include "framework/features/core_defaults_feature.h"
#include "framework/features/feature_storage.h"
#include "framework/features/localization_feature.h"
#include "framework/features/package_localizator.h"
#include "framework/features/save_exchange_feature.h"
#include "framework/features/save_feature.h"
#include "framework/features/sessions_feature.h"
#include "framework/features/social_feature.h"
#include "framework/features/vibration_feature.h"

namespace Tovaru::GameCore {

void DeclareCoreFeatures() {
  using enum FeatureDependencyType;
  FeatureCatalogue& features = engine::The<FeatureCatalogue>();
  // The bare name in the last argument is a value of FeatureDependencyType, brought in by the
  // using line, and not the namespace of the same name under Features.
  features.Add<Features::Alerts::AlertsFeature, Features::Alerts::AlertsFeatureConfig>(Alerts);
  // No config type is needed, because the constructor takes no arguments; VibrationFeature below
  // is the same, while SocialFeature is built from its SocialConfig.
  features.Add<Features::BackPress::BackPressFeature>(BackPress);
  features.Add<Features::Chronometer::ChronometerFeature, Features::Chronometer::ChronometerFeatureConfig>(
      Chronometer);
  features
      .Add<Features::CoreDefaults::CoreDefaultsFeature, Features::CoreDefaults::CoreDefaultsFeatureConfig>(
          CoreDefaults);
  features
      .Add<Features::Localization::LocalizationFeature, Features::Localization::LocalizationFeatureConfig>(
          Localization);
  features.Add<Features::Save::SaveFeature, Features::Save::SaveFeatureConfig>(Save);
  features
      .Add<Features::SaveExchange::SaveExchangeFeature, Features::SaveExchange::SaveExchangeFeatureConfig>(
          SaveExchange);
  features.Add<Features::Sessions::SessionsFeature>(Sessions);
  features.Add<Features::SocialFeature::SocialFeature, Features::SocialFeature::SocialConfig>(Social);
  features.Add<Features::Vibration::VibrationFeature>(Vibration);

  using Features::Localization::Localizator;
  // The text is the key of the type in the table, so renaming the class does not change it.
  engine::The<engine::TypeTable<Localizator>>().Add<Tovaru::Localization::PackageLocalizator>(
      "PackageLocalizator");
}

}  // namespace Tovaru::GameCore
