/*
 * Registers the five analytics features in the shared FeatureCatalogue, each under its dependency
 * kind and with the type of its configuration.
 */
#include "framework/analytics/declare.h"

#include "framework/analytics/ads/ads_feature.h"
#include "framework/analytics/consent/app_tracking_feature.h"
#include "framework/analytics/consent/gdpr_feature.h"
#include "framework/analytics/reports/analytics_feature.h"
#include "framework/analytics/split_testing/split_testing_feature.h"
#include "framework/core/feature_storage.h"

namespace Tovaru::GameCore {

void DeclareAnalytics() {
  using namespace Features;
  FeatureCatalogue& catalogue = engine::The<FeatureCatalogue>();
  // GDPRFeature hands the same kind to its base constructor, and AnalyticsFeature does likewise
  // with its own, so a change of kind has to be made in both places.
  catalogue.Add<GDPR::GDPRFeature, GDPR::GDPRFeatureConfig>(FeatureDependencyType::GDPR);
  catalogue.Add<AppTracking::AppTrackingFeature, AppTracking::AppTrackingFeatureConfig>(
      FeatureDependencyType::AppTracking);
  catalogue.Add<Features::Ads::AdsFeature, Features::Ads::AdsFeatureConfig>(FeatureDependencyType::Ads);
  catalogue.Add<Features::Analytics::AnalyticsFeature, Features::Analytics::AnalyticsFeatureConfig>(
      FeatureDependencyType::Analytics);
  catalogue.Add<SplitTesting::SplitTestingFeature, SplitTesting::SplitTestingFeatureConfig>(
      FeatureDependencyType::SplitTesting);
}

}  // namespace Tovaru::GameCore
