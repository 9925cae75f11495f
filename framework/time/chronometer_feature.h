#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/start_services.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::Chronometer {

struct ChronometerFeatureConfig {
  Tovaru::Chronometer::TimeModuleParams timeModuleParams;

  static void Fields(auto& self, auto& field) { field("timeModuleParams", self.timeModuleParams); }
};

// Starts the game's clock and keeps it in the save. What the time is, the TimeModule says.
class ChronometerFeature final : public Feature, public ICoreSaveable, public IOfflineLimit {
 public:
  explicit ChronometerFeature(ChronometerFeatureConfig config)
      : Feature(FeatureDependencyType::Chronometer, "Chronometer Feature"), config(std::move(config)) {}

  engine::Task<> CheckOffline() override;

  std::string SaveKey() const override { return "chrnmtr"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  ChronometerFeatureConfig config;
  bool hasStartedClock = false;  // it goes on when the start fails and is tried again
};

}  // namespace Tovaru::GameCore::Features::Chronometer
