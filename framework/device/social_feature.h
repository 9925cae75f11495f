#pragma once
#include "framework/core/feature.h"

namespace Tovaru::GameCore::Features::SocialFeature {

struct SocialConfig {
  // Once the player has said no, he is not asked again at every start.
  bool doNotReconnectToTheSaveCloud = false;
  bool androidEnabled = true;

  static void Fields(auto& self, auto& field) {
    field("doNotReconnectToTheSaveCloud", self.doNotReconnectToTheSaveCloud);
    field("androidEnabled", self.androidEnabled);
  }
};

// Signs the player in to the platform's games service, which keeps his save in the cloud.
class SocialFeature final : public Feature {
 public:
  explicit SocialFeature(SocialConfig config)
      : Feature(FeatureDependencyType::Social, "Social Feature"), config(config) {}

  engine::Task<AsyncResult> Authenticate();

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  SocialConfig config;
};

}  // namespace Tovaru::GameCore::Features::SocialFeature
