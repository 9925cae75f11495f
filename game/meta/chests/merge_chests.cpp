#include "game/meta/chests/merge_chests.h"

namespace Tovaru::Game {

namespace {

bool IsSameThing(const RewardChestData& a, const RewardChestData& b) {
  return a.rewardType == b.rewardType && a.currencyType == b.currencyType && a.keyReward == b.keyReward;
}

void AddUp(RewardChestData& sum, const RewardChestData& more) {
  sum.count += more.count;
  for (RewardChestData& replaced : sum.replacedChestData) {
    for (const RewardChestData& other : more.replacedChestData) {
      if (IsSameThing(replaced, other)) replaced.count += other.count;
    }
  }
}

}  // namespace

ChestTakeResult MergeChests(std::span<const ChestTakeResult> chests) {
  ChestTakeResult merged{chests.empty() ? "" : chests.front().chestId, {}};
  for (const ChestTakeResult& chest : chests) {
    for (const RewardChestData& entry : chest.rewards) {
      const auto at =
          std::ranges::find_if(merged.rewards, [&](auto& each) { return IsSameThing(each, entry); });
      at == merged.rewards.end() ? merged.rewards.push_back(entry) : AddUp(*at, entry);
    }
  }
  return merged;
}

}  // namespace Tovaru::Game
