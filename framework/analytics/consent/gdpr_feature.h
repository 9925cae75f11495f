#pragma once
#include "framework/core/feature.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore::Features::GDPR {

struct GDPRFeatureConfig {
  std::string url = "/country";          // of the service that knows the player's country
  bool workWithoutInternet = true;       // then the device's country counts
  int64_t timeForGDPRAppear = 26265600;  // seconds of game time after which a consent is asked for anew
  bool useMediationSdk = true;           // off: the framework's own alert asks

  static void Fields(auto& self, auto& field) {
    field("url", self.url);
    field("workWithoutInternet", self.workWithoutInternet);
    field("timeForGDPRAppear", self.timeForGDPRAppear);
    field("useMediationSdk", self.useMediationSdk);
  }
};

// One way to get the consent to the use of personal data.
class GDPRModule {
 public:
  virtual ~GDPRModule() = default;
  virtual int32_t Priority() const = 0;
  virtual engine::Task<> CheckForGDPR() = 0;
};

// Lets the module with the highest priority ask, once at every start.
class GDPRFeature final : public Feature, public IConsentCheck {
 public:
  explicit GDPRFeature(GDPRFeatureConfig config = {})
      : Feature(FeatureDependencyType::GDPR, "GDPR Feature"), config(std::move(config)) {}

  engine::Task<> CheckForGDPR(std::string playerId) override;
  std::vector<FeatureDependencyType> DependencyMask() const override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }

 private:
  GDPRFeatureConfig config;
  std::vector<std::unique_ptr<GDPRModule>> modules;  // with the player of the first check
};

}  // namespace Tovaru::GameCore::Features::GDPR
