#include "game/meta/rewards/late_rewards.h"

namespace Tovaru::Game {

void LateRewards::Add(const RewardPtr& reward) {
  if (const auto* coins = dynamic_cast<const CurrencyReward*>(reward.get()))
    money[coins->currency] += coins->amount;
  else if (reward)
    others.push_back(reward);
}

std::vector<RewardPtr> LateRewards::TakeAll() {
  std::vector<RewardPtr> all;
  for (const auto& [currency, amount] : std::exchange(money, {}))
    all.push_back(std::make_shared<CurrencyReward>(currency, amount));
  for (RewardPtr& reward : std::exchange(others, {})) all.push_back(std::move(reward));
  return all;
}

}  // namespace Tovaru::Game
