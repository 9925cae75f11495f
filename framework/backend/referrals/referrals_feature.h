/*
 * Declares the feature that owns the referrals module and stands between it and the save. Its
 * config names the parameters file and chooses between the server and the mock.
 */
#pragma once
#include "framework/backend/referrals/referrals.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"

namespace Tovaru::Referrals {

// Secret and marker are the settings "referrals_secret" and "referrals_marker".
struct ReferralsFeatureConfig {
  std::string paramsFileName = "referrals_defaults.json";
  bool useMockModule = false;

  static void Fields(auto& self, auto& field) {
    field("paramsFileName", self.paramsFileName);
    field("useMockModule", self.useMockModule);
  }
};

class ReferralsFeature final : public GameCore::Feature, public GameCore::ICoreSaveable {
 public:
  explicit ReferralsFeature(ReferralsFeatureConfig config = {});

  IReferralsModule* Referrals() const { return referrals.get(); }  // none before it has started

  std::vector<GameCore::FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "rfrrls"; }
  // Before the module exists the loaded section goes out again as it came, so an early save does
  // not wipe the count of invited friends.
  engine::Json GenerateSaveData() const override { return referrals ? referrals->ToJson() : earlySection; }
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(GameCore::FeaturesInitOptions options,
                                        GameCore::IFeatureStorage& storage) override;

 private:
  ReferralsFeatureConfig config;
  std::unique_ptr<IReferralsModule> referrals;
  engine::Json earlySection;  // the save does not wait for this feature
  // Declared after referrals and therefore destroyed before it, since its callback uses the
  // module.
  engine::Subscription gameConnection;
};

}  // namespace Tovaru::Referrals
