/*
 * Folds the entries of many chests into one list in which each thing stands once. AddTo finds the
 * matching entry and AddUp joins the two; AddUp calls AddTo again for the lists of replacements,
 * hence the declaration ahead.
 */
#include "game/meta/chests/merge_chests.h"

namespace Tovaru::Game {

namespace {

bool IsSameThing(const RewardChestData& a, const RewardChestData& b) {
  return a.rewardType == b.rewardType && a.currencyType == b.currencyType && a.keyReward == b.keyReward;
}

void AddUp(RewardChestData& sum, const RewardChestData& more);

void AddTo(std::vector<RewardChestData>& entries, const RewardChestData& entry) {
  const auto at = std::ranges::find_if(entries, [&](auto& each) { return IsSameThing(each, entry); });
  at == entries.end() ? entries.push_back(entry) : AddUp(*at, entry);
}

// What has come of the cards in the end: of those that nothing replaced, the cards themselves.
std::vector<RewardChestData> Outcome(const RewardChestData& entry) {
  return entry.replacedChestData.empty() ? std::vector{entry} : entry.replacedChestData;
}

void AddUp(RewardChestData& sum, const RewardChestData& more) {
  if (!sum.replacedChestData.empty() || !more.replacedChestData.empty()) {
    const bool isNew = sum.replacedChestData.empty();  // the gold comes first
    // If 3 cards stayed and 2 became 50 gold, the list is the 50 gold and then the 3 cards, with a
    // count of 5.
    std::vector<RewardChestData> outcome = Outcome(isNew ? more : sum);
    for (const RewardChestData& entry : Outcome(isNew ? sum : more)) AddTo(outcome, entry);
    sum.replacedChestData = std::move(outcome);
  }
  // Raised last, because Outcome may have copied the sum itself with its old count.
  sum.count += more.count;
}

}  // namespace

ChestTakeResult MergeChests(std::span<const ChestTakeResult> chests) {
  ChestTakeResult merged{chests.empty() ? "" : chests.front().chestId, {}};
  for (const ChestTakeResult& chest : chests) {
    for (const RewardChestData& entry : chest.rewards) AddTo(merged.rewards, entry);
  }
  return merged;
}

}  // namespace Tovaru::Game
