#pragma once
#include "engine/net/http.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/device/sessions_feature.h"
#include "framework/save/save_service.h"

namespace Tovaru::GameCore::Features::Save {
class SaveFeature;
}

namespace Tovaru::GameCore::Features::SaveExchange {

struct SaveExchangeFeatureConfig {
  std::string paramsFileName = "save_exchange.json";
  bool includeDateInName = false;  // in names that are made from the player's identifier
  bool verboseLogging = false;

  static void Fields(auto& self, auto& field) {
    field("paramsFileName", self.paramsFileName);
    field("includeDateInName", self.includeDateInName);
    field("verboseLogging", self.verboseLogging);
  }
};

struct ConnectionParams {
  std::string Server;  // "" is the game's own server

  static void Fields(auto& self, auto& field) { field("server", self.Server); }
};

struct SaveExchangeParams {
  ConnectionParams Connection;
  std::string PackageName;
  std::string ApplicationName;
  int64_t ExportCheckInterval = 0;  // game seconds

  static void Fields(auto& self, auto& field) {
    field("connection", self.Connection);
    field("package_name", self.PackageName);
    field("application_name", self.ApplicationName);
    field("export_check_interval", self.ExportCheckInterval);
  }
};

// What the makers send to mend one player's progress.
struct FixCode {
  engine::Json Code;
};
struct FixCodeCollection {
  FixCodeCollection() = default;
  explicit FixCodeCollection(const engine::Json& list);
  std::vector<FixCode> Codes;
};

// Brings whole saves to a server and back, by name: to look into a player's problem, or to go on with a save
// that somebody has prepared. The server also says by itself whose save it waits for, and then gets it.
class SaveExchangeFeature final : public Feature, public Save::ISaveService {
 public:
  explicit SaveExchangeFeature(SaveExchangeFeatureConfig config)
      : Feature(FeatureDependencyType::SaveExchange, "Save Exchange Feature"), config(std::move(config)) {}

  // Without a name: under one made from the player's identifier, once the game runs.
  engine::Task<AsyncResult> ExportCurrentSave(std::string name);
  engine::Task<AsyncResult> ExportEncodedSave(std::string bytes, std::string name);
  // Puts the save of that name in the place of this one, and ends the game. When that fails it goes on.
  engine::Task<AsyncResult> ImportSave(std::string name);
  engine::Task<AsyncResultOf<FixCodeCollection>> CheckFixCodes(std::string playerId);

  Save::SaveLocationType LocationType() const override { return Save::SaveLocationType::Exchange; }
  Save::SaveServiceLoadPriority LoadPriority() const override {
    return Save::SaveServiceLoadPriority::Exchange;
  }
  bool PreferOverLocal() const override { return true; }
  bool SkipSavingOnExit() const override { return true; }
  bool RequiresLoadedDataSaving() const override { return true; }
  engine::Task<AsyncResult> Save(Save::EncodedSavePtr save, bool atOnce) override;
  engine::Task<AsyncResultOf<Save::SavePtr>> Load(std::string playerId) override;

  std::vector<FeatureDependencyType> DependencyMask() const override {
    return {FeatureDependencyType::CoreDefaults, FeatureDependencyType::Chronometer,
            FeatureDependencyType::PELX, FeatureDependencyType::PELXFiles};
  }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  std::string NameOr(std::string name) const;  // "" when there is no other either
  std::string BuildSaveName(const std::string& playerId) const;
  engine::HttpFields SignedFields(const std::string& saveName, const std::string& signedText) const;
  engine::Task<AsyncResult> Upload(std::string bytes, std::string name);
  engine::Task<AsyncResultOf<std::string>> Download(std::string name);
  void Note(std::string_view text) const;

  SaveExchangeFeatureConfig config;
  SaveExchangeParams params;
  std::string server, secret;
  Save::SaveFeature* saves = nullptr;
  const CoreDefaults::CoreDefaultsFeature* core = nullptr;
  const Adapters::ISessionInfoProvider* session = nullptr;
  std::optional<int64_t> lastCheck;  // game seconds
};

}  // namespace Tovaru::GameCore::Features::SaveExchange
