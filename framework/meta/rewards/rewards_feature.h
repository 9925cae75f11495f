#pragma once
#include "engine/data/fields.h"
#include "framework/core/feature.h"

namespace Tovaru::GameCore::Features::Rewards {

// A reward of the game, as far as the framework has to know it.
class IReward {
 public:
  virtual ~IReward() = default;
  virtual std::string Type() const = 0;  // by which its view is found
};
class IRewardWithAmount : public virtual IReward {
 public:
  virtual double Amount() const = 0;
  virtual double Multiplier() const = 0;
};
class IRewardWithId : public virtual IReward {
 public:
  virtual int32_t Id() const = 0;
};

struct RewardContext {
  std::string Context;
};
inline const RewardContext AppUpdateContext{"AppUpdateFeature"}, QuestContext{"Quest"},
    QuestsChestContext{"QuestsChest"};

struct RewardSet {
  RewardContext Context;
  std::vector<std::shared_ptr<const IReward>> Rewards;
};

class IRewardsFactory {
 public:
  virtual ~IRewardsFactory() = default;
  virtual std::shared_ptr<const IReward> CreateReward(const engine::Json& node) const = 0;  // none: skip it
};
class IRewardsAdapter {
 public:
  virtual ~IRewardsAdapter() = default;
  virtual void TakeRewards(const RewardSet& rewards) = 0;
};

struct RewardViewConfig {
  std::string viewType;  // "small"
  std::string view;      // a template with a BaseRewardController
  bool enableQuestionButton = false, enableDecorations = false;

  static void Fields(auto& self, auto& field) {
    field("viewType", self.viewType);
    field("template", self.view);
    field("enableQuestionButton", self.enableQuestionButton);
    field("enableDecorations", self.enableDecorations);
  }
};

struct RewardCollection {
  std::string rewardType;
  std::optional<RewardViewConfig> defaultRewardConfig;
  std::vector<RewardViewConfig> viewConfigs;

  static void Fields(auto& self, auto& field) {
    field("rewardType", self.rewardType, {.required = true});
    field("defaultRewardConfig", self.defaultRewardConfig);
    field("viewConfigs", self.viewConfigs);
  }
};

struct RewardsFeatureConfig {
  std::vector<RewardCollection> rewardCollections;

  static void Fields(auto& self, auto& field) { field("rewardCollections", self.rewardCollections); }
};

// Lets features hand out the game's rewards without knowing them.
class RewardsFeature final : public Feature {
 public:
  explicit RewardsFeature(RewardsFeatureConfig config = {})
      : Feature(FeatureDependencyType::Rewards, "Rewards Feature"), config(std::move(config)) {}

  // Before the game connects. Until then every set is empty, and an error is logged.
  void InitializeServices(std::shared_ptr<IRewardsAdapter> rewardsAdapter,
                          std::shared_ptr<IRewardsFactory> rewardsFactory);
  // Also from JSON as a text.
  RewardSet GenerateRewardsFromJson(const engine::Json& node, RewardContext context) const;
  // The default one without a view type. None, with an error in the log, when there is no such view.
  const RewardViewConfig* GetRewardViewConfig(const IReward& reward, std::string_view viewType = {}) const;
  void TakeRewards(const RewardSet& rewards);

  std::vector<FeatureDependencyType> DependencyMask() const override {
    return {FeatureDependencyType::PELXFiles};
  }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }

 private:
  RewardsFeatureConfig config;
  std::shared_ptr<IRewardsAdapter> adapter;
  std::shared_ptr<IRewardsFactory> factory;
};

}  // namespace Tovaru::GameCore::Features::Rewards
