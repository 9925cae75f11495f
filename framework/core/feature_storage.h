#pragma once
#include "foundation/base/app_events.h"
#include "framework/core/feature.h"
#include "framework/core/feature_config.h"

namespace Tovaru::GameCore {

// Starts all features, each as soon as those it depends on are ready. One failure ends the attempt; the next
// one starts what is not ready yet, and waits for what is still under way.
class FeatureStorage final : public IFeatureStorage {
 public:
  explicit FeatureStorage(std::vector<std::unique_ptr<Feature>> features) : features(std::move(features)) {}

  const std::vector<std::unique_ptr<Feature>>& AllFeatures() const override { return features; }
  InitializeState InitState() const { return state; }
  // One at a time. A failure is -1 without a message; the feature's own ones stand in the log.
  engine::Task<AsyncResult> Initialize(FeaturesInitOptions options);
  bool AreReady(const std::vector<FeatureDependencyType>& kinds) const;

 private:
  struct Attempt {
    FeaturesInitOptions options;
    size_t left = 0;
    engine::Completion<AsyncResult> result;
  };
  static engine::Task<> Start(FeatureStorage* self, Feature* feature, std::shared_ptr<Attempt> attempt);
  std::string FindCycle() const;  // "Save -> Ads -> Save", or ""

  std::vector<std::unique_ptr<Feature>> features;
  InitializeState state = InitializeState::NotInitialized;
};

// Which features there are. Each module declares its own when the program starts:
//
//   void DeclareDevice() {
//     FeatureCatalogue& features = The<FeatureCatalogue>();
//     features.Add<SessionsFeature>(FeatureDependencyType::Sessions);
//     features.Add<ChronometerFeature, ChronometerFeatureConfig>(FeatureDependencyType::Chronometer);
//   }
//
// Their order, their configurations' names and what they need to be built stand in one table in the .cpp.
class FeatureCatalogue {
 public:
  // Made as T(), T(Config) or T(Config, AppEvents&), whichever it has.
  template <class T, class Config = std::monostate>
  void Add(FeatureDependencyType kind) {
    makers[kind] = [](const GCConfig& all, const std::string& name,
                      AppEvents& events) -> std::unique_ptr<Feature> {
      if constexpr (std::is_constructible_v<T, Config, AppEvents&>) {
        return std::make_unique<T>(all.Read<Config>(name), events);
      } else if constexpr (!std::is_same_v<Config, std::monostate>) {
        return std::make_unique<T>(all.Read<Config>(name));
      } else {
        return std::make_unique<T>();
      }
    };
  }

  // For one that needs more than that to be made.
  template <class Config>
  void Add(FeatureDependencyType kind, std::function<std::unique_ptr<Feature>(Config)> make) {
    makers[kind] = [make](const GCConfig& all, const std::string& name, AppEvents&) {
      return make(all.Read<Config>(name));
    };
  }

  std::vector<std::unique_ptr<Feature>> Build(const GCConfig& config, AppEvents& events) const;

 private:
  using Maker = std::function<std::unique_ptr<Feature>(const GCConfig&, const std::string&, AppEvents&)>;
  std::map<FeatureDependencyType, Maker> makers;
};

}  // namespace Tovaru::GameCore
