#pragma once
#include "framework/analytics/split_testing/split_testing_module.h"

namespace Tovaru::GameCore::Features::SplitTesting::RemoteConfig {

// An experiment is two keys with the same id in their names: the value of one is its name, of the other its
// group.
struct RemoteConfigKeyParseProtocol {
  std::string keyPrefix;
  std::string idParseTemplate;  // a regular expression with a group "id"

  static void Fields(auto& self, auto& field) {
    field("keyPrefix", self.keyPrefix, {.required = true});
    field("idParseTemplate", self.idParseTemplate, {.required = true});
  }
};

struct RemoteConfigSplitTestingConfiguration {
  RemoteConfigKeyParseProtocol experimentProtocol, groupProtocol;
  int64_t cacheExpiration = 0;  // seconds
  ConfigValues defaults;
  bool showToken = false;  // logs that the installation has one; the debug screen has the token itself

  static void Fields(auto& self, auto& field) {
    field("experimentProtocol", self.experimentProtocol);
    field("groupProtocol", self.groupProtocol);
    field("cacheExpiration", self.cacheExpiration);
    field("defaults", self.defaults);
    field("showToken", self.showToken);
  }
};

// Puts a tag before a text, by which one that was edited is told.
struct CacheCodec {
  std::string prefixSalt, postfixSalt;

  std::string Encode(std::string_view text) const;
  std::optional<std::string> Decode(std::string_view value) const;
};

struct RemoteConfigCache {
  std::vector<SplitTestingExperiment> experiments;
  ConfigValues cache;

  static void Fields(auto& self, auto& field) {
    field("experiments", self.experiments);
    field("cache", self.cache);
  }
};

// The platform's remote configuration, with a copy in the preferences for the runs in which it cannot be had.
class RemoteConfigSplitTestingModule final : public ISplitTestingModule {
 public:
  RemoteConfigSplitTestingModule(RemoteConfigSplitTestingConfiguration configuration, CacheCodec codec);

  engine::Task<AsyncResult> Synchronize() override;
  bool IsSynchronized() const override { return synchronized; }
  void ProcessPendingExperiments() override;
  bool PendingExperimentsProcessed() const override { return pendingExperimentsProcessed; }
  const std::vector<SplitTestingExperiment>& Experiments() const override { return known.experiments; }
  const ConfigValues& Data() const override { return known.cache; }
  const ConfigValues& DefaultData() const override { return configuration.defaults; }

 private:
  engine::Task<AsyncResult> FetchConfiguration(int64_t cacheExpiration, bool retryOnExperimentChange);
  RemoteConfigCache ReadActivated() const;
  bool TakeOver(RemoteConfigCache fetched);  // true when the experiments have changed

  RemoteConfigSplitTestingConfiguration configuration;
  CacheCodec codec;
  RemoteConfigCache known;
  std::vector<SplitTestingExperiment> pendingExperiments;
  bool synchronized = false, pendingExperimentsProcessed = false;
};

}  // namespace Tovaru::GameCore::Features::SplitTesting::RemoteConfig
