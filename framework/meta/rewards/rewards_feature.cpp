/*
 * Turns JSON into sets of rewards through the game's factory, hands such sets to the game's
 * adapter, and picks from the config how a reward is shown. The factory and the adapter come from
 * InitializeServices; the view lookup needs neither. A set carries its context from the reading to
 * the taking.
 */
#include "framework/meta/rewards/rewards_feature.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"

namespace Tovaru::GameCore::Features::Rewards {

void RewardsFeature::InitializeServices(std::shared_ptr<IRewardsAdapter> rewardsAdapter,
                                        std::shared_ptr<IRewardsFactory> rewardsFactory) {
  adapter = std::move(rewardsAdapter);
  factory = std::move(rewardsFactory);
}

RewardSet RewardsFeature::GenerateRewardsFromJson(const engine::Json& node, RewardContext context) const {
  // The context is moved into the set here, so the log at the end has to read it from there.
  RewardSet set{std::move(context)};
  if (!factory) {
    Logger::Error(Name(), "No rewards can be read before the game has called InitializeServices");
    return set;
  }
  auto add = [&](const engine::Json& child) {
    if (auto reward = factory->CreateReward(child)) set.Rewards.push_back(std::move(reward));
  };
  // A text that cannot be parsed becomes null instead of failing the call.
  const engine::Json tree = node.IsText() ? engine::Json::TryParse(node.Text()).value_or(nullptr) : node;
  for (const engine::Json& item : tree.AsList()) add(item);
  // Member names are ignored: {"z": "b"} offers the factory just "b".
  for (const auto& member : tree.AsObject()) add(member.value);
  Logger::Log(Name(),
              engine::Format("Created '{0}' rewards for '{1}'", set.Rewards.size(), set.Context.Context));
  return set;
}

// The result points into the config, so it lasts no longer than this feature.
const RewardViewConfig* RewardsFeature::GetRewardViewConfig(const IReward& reward,
                                                            std::string_view viewType) const {
  for (const RewardCollection& collection : config.rewardCollections) {
    if (collection.rewardType != reward.Type()) continue;
    if (viewType.empty()) return collection.defaultRewardConfig ? &*collection.defaultRewardConfig : nullptr;
    for (const RewardViewConfig& view : collection.viewConfigs) {
      if (view.viewType == viewType) return &view;
    }
    // A later collection of the same type is not searched, so all views of a type have to stand in
    // its first one.
    break;
  }
  Logger::Error(Name(),
                engine::Format("Rewards of the type \"{0}\" have no view \"{1}\"", reward.Type(), viewType));
  return nullptr;
}

void RewardsFeature::TakeRewards(const RewardSet& rewards) {
  if (adapter) return adapter->TakeRewards(rewards);
  Logger::Error(Name(), "No rewards can be given before the game has called InitializeServices");
}

}  // namespace Tovaru::GameCore::Features::Rewards
