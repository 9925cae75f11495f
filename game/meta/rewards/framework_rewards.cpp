#include "game/meta/rewards/framework_rewards.h"

#include "framework/core/track_reward.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/view_config/reward_display.h"

namespace Tovaru::Game {

namespace {

namespace Shared = GameCore::Features::Rewards;

class GameRewards final : public Shared::IRewardsFactory, public Shared::IRewardsAdapter {
 public:
  std::shared_ptr<const Shared::IReward> CreateReward(const engine::Json& node) const override {
    RewardPtr reward = ParseReward(node.Write());
    return reward ? std::make_shared<FrameworkReward>(std::move(reward)) : nullptr;
  }
  void TakeRewards(const Shared::RewardSet& set) override {
    for (const auto& each : set.Rewards) {
      if (const auto* own = dynamic_cast<const FrameworkReward*>(each.get()))
        manager->TakeReward(own->reward);
    }
  }

 private:
  LazyInject<RewardsManager> manager;
};

}  // namespace

double FrameworkReward::Amount() const { return BaseRewardExtension::GetAmount(reward.get()); }

void DeclareGameRewards() {
  engine::The<GameCore::GameRewards>().read = [](const engine::Json& json, engine::Reading& reading) {
    RewardPtr reward;
    engine::ReadInto(json, reward, reading);
  };
}

void ConnectRewards(Shared::RewardsFeature& feature) {
  const auto rewards = std::make_shared<GameRewards>();
  feature.InitializeServices(rewards, rewards);
}

}  // namespace Tovaru::Game
