#pragma once
#include "foundation/adapters/adapter_records.h"
#include "framework/core/feature.h"

namespace Tovaru::GameCore::Features::Sessions {

// Gives every run of the game an identifier, which servers receive with each request.
class SessionsFeature final : public Feature, public Adapters::ISessionInfoProvider {
 public:
  SessionsFeature() : Feature(FeatureDependencyType::Sessions, "Sessions Feature") {}
  const std::string& SessionId() const override { return sessionId; }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  std::string sessionId;
};

}  // namespace Tovaru::GameCore::Features::Sessions
