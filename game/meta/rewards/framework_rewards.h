#pragma once
#include "framework/meta/rewards/rewards_feature.h"
#include "game/core/configs/rewards.h"

namespace Tovaru::Game {

// One of the game's rewards, as the framework's features carry it.
class FrameworkReward final : public GameCore::Features::Rewards::IRewardWithAmount {
 public:
  explicit FrameworkReward(RewardPtr reward) : reward(std::move(reward)) {}
  std::string Type() const override { return "game"; }  // one view shows them all
  double Amount() const override;
  double Multiplier() const override { return 1; }

  const RewardPtr reward;
};

void DeclareGameRewards();  // to those who read files in which they stand

// Lets the framework read the game's rewards and give them. Before the game connects.
void ConnectRewards(GameCore::Features::Rewards::RewardsFeature& feature);

}  // namespace Tovaru::Game
