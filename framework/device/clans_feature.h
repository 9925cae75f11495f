#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore::Features::Clans {

struct ClansFeatureConfig {
  engine::Json configuration;  // for the clan core
  std::string paramsFileName;  // of the remote parameters

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("configuration", self.configuration);
    field("paramsFileName", self.paramsFileName);
  }
};

// All that clans do.
class IClanCore {
 public:
  virtual ~IClanCore() = default;
  virtual void InitState(const engine::Json& saved) = 0;
  virtual engine::Json ToJson() const = 0;
  virtual void ConnectWithGame(Adapters::IGameAdapter* game, Adapters::IAnalyticsAdapter* analytics) = 0;
};

// Makes the core of the clans, keeps its state in the save and connects it with the game.
class ClansFeature final : public Feature, public ICoreSaveable {
 public:
  // Other features are ready when it is called.
  using Maker = std::function<std::unique_ptr<IClanCore>(
      const engine::Json& configuration, const engine::Json& parameters, IFeatureStorage& storage)>;

  ClansFeature(ClansFeatureConfig config, Maker makeCore)
      : Feature(FeatureDependencyType::Clans, "Clans Feature"),
        config(std::move(config)),
        makeCore(std::move(makeCore)) {}

  IClanCore* Core() const { return core.get(); }  // none before the start

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "clns"; }
  engine::Json GenerateSaveData() const override { return core ? core->ToJson() : engine::Json(); }
  void PrepareFromSave(const engine::Json& section) override {
    if (core) core->InitState(section);
  }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  ClansFeatureConfig config;
  Maker makeCore;
  std::unique_ptr<IClanCore> core;
  engine::Subscription gameConnected;
};

}  // namespace Tovaru::GameCore::Features::Clans
