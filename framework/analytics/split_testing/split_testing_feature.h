/*
 * Gives the framework the values and experiments of a split testing module, either as plain text
 * or together with where the text came from. The module is made in InitProcess, so lookups before
 * that answer with nothing and HasExperiments is false. Values are kept as text, and a conversion
 * is done anew at each call.
 */
#pragma once
#include "framework/analytics/split_testing/remote_config_module.h"
#include "framework/core/feature.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore::Features::SplitTesting {

struct SplitTestingFeatureConfig {
  std::optional<RemoteConfig::RemoteConfigSplitTestingConfiguration> configuration;

  static void Fields(auto& self, auto& field) { field("configuration", self.configuration); }
};

// Values that the makers change from afar, and the experiments that the player is in.
class SplitTestingFeature final : public Feature, public ISplitTesting {
 public:
  explicit SplitTestingFeature(SplitTestingFeatureConfig config = {})
      : Feature(FeatureDependencyType::SplitTesting, "Split Testing Feature"), config(std::move(config)) {}

  const ISplitTestingModule* Module() const { return testingModule.get(); }  // none before the start
  bool HasExperiments() const override { return testingModule && !testingModule->Experiments().empty(); }

  ConfigValue<std::string> GetConfigValue(const std::string& key) const;
  // `convert` runs only when a value was found; it needs no case for a missing one, but has to
  // cope with an empty text.
  template <class Convert>
  auto GetConfigValue(const std::string& key, Convert convert) const -> ConfigValue<decltype(convert(key))> {
    const ConfigValue<std::string> text = GetConfigValue(key);
    if (text.IsNone()) return {};
    return {convert(text.Value), text.Type};
  }
  std::optional<std::string> GetValue(const std::string& key) const override;

  std::vector<FeatureDependencyType> DependencyMask() const override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  SplitTestingFeatureConfig config;
  std::unique_ptr<ISplitTestingModule> testingModule;
  // Declared after the module, so it is destroyed before the module that its callback uses.
  engine::Subscription connection;
};

}  // namespace Tovaru::GameCore::Features::SplitTesting
