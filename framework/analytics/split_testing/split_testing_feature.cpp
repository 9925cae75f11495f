/*
 * Makes the remote configuration module at the start, waits for its synchronization and then
 * answers lookups by key from it. A value that the module holds goes before a default with the
 * same key. Without a configuration there is no module, and lookups find nothing.
 */
#include "framework/analytics/split_testing/split_testing_feature.h"

#include "engine/data/settings.h"

namespace Tovaru::GameCore::Features::SplitTesting {

std::vector<FeatureDependencyType> SplitTestingFeature::DependencyMask() const {
  return {FeatureDependencyType::Analytics, FeatureDependencyType::CoreDefaults, FeatureDependencyType::Save};
}

engine::Task<AsyncResult> SplitTestingFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  if (!config.configuration) co_return {0, "No split testing module initialized"};
  const engine::Settings& settings = The<engine::Settings>();
  testingModule = std::make_unique<RemoteConfig::RemoteConfigSplitTestingModule>(
      *config.configuration, RemoteConfig::CacheCodec{settings.Text("remote_config_prefix_salt"),
                                                      settings.Text("remote_config_postfix_salt")});
  if (const auto* core = storage.GetFeature<IGameConnection>()) {
    // Experiments are reported only when the game is connected and this run has synchronized, so
    // the ones left from an earlier run are not taken for new.
    connection = core->OnGameConnectedToCore().Subscribe([this] {
      if (testingModule->IsSynchronized()) testingModule->ProcessPendingExperiments();
    });
  }
  // The result is dropped: a failed synchronization does not fail the feature.
  co_await testingModule->Synchronize();  // after a failure the values are those of the last success
  co_return {};
}

ConfigValue<std::string> SplitTestingFeature::GetConfigValue(const std::string& key) const {
  if (!testingModule) return {};
  // Presence decides, not content: a published empty text hides a default that has words in it.
  if (testingModule->Data().contains(key)) return {testingModule->Data().at(key), ConfigValueType::Config};
  if (testingModule->DefaultData().contains(key))
    return {testingModule->DefaultData().at(key), ConfigValueType::Default};
  return {};
}

std::optional<std::string> SplitTestingFeature::GetValue(const std::string& key) const {
  const ConfigValue<std::string> found = GetConfigValue(key);
  return found.IsNone() ? std::nullopt : std::optional(found.Value);
}

}  // namespace Tovaru::GameCore::Features::SplitTesting
