/*
 * Derives what callers ask of quests and blocks from the few values their implementations supply,
 * and keeps the key counts of blocks in one JSON object. Nothing derived is stored, so status and
 * totals follow the progress at once.
 */
#include "framework/meta/quests/quest_model.h"

namespace Tovaru::GameCore::Features::Quests {

double IQuest::ProgressCount() const {
  return Config().ProgressCount != 0 ? Config().ProgressCount : MaxProgressValue();
}

double IQuest::Ratio() const { return MaxProgressValue() > 0 ? ProgressValue() / MaxProgressValue() : 1; }

QuestRewardStatus IQuest::RewardStatus() const {
  // Asked first, so a paid quest stays Taken however far its progress stands.
  if (RewardTaken()) return QuestRewardStatus::Taken;
  return ProgressValue() >= MaxProgressValue() ? QuestRewardStatus::CanTake
                                               : QuestRewardStatus::NotEnoughProgress;
}

std::optional<int32_t> QuestBlocksKeysState::GetBlockKeys(const std::string& block) const {
  return keys.Has(block) ? std::optional(keys[block].AsInt()) : std::nullopt;
}

void QuestBlocksKeysState::AddKeys(const std::string& block, int32_t count) {
  keys.Set(block, keys[block].AsLong() + count);
}

void QuestBlocksKeysState::RemoveKeys(const std::string& block, int32_t count) {
  // Does not stop at zero: the caller makes sure there are enough keys, as TakeChestReward does
  // through RewardAchieved.
  keys.Set(block, keys.Has(block) ? keys[block].AsLong() - count : 0);
}

IQuest* IQuestBlock::FindActive(const std::string& id) const {
  for (const QuestPtr& quest : ActiveQuests()) {
    if (quest->Id() == id) return quest.get();
  }
  return nullptr;
}

int32_t IQuestBlock::RewardsCount() const {
  const auto& quests = ActiveQuests();
  return int32_t(
      std::count_if(quests.begin(), quests.end(), [](auto& each) { return each->CanTakeReward(); }));
}

bool IQuestBlock::AllQuestsCompleted() const {
  const auto& quests = ActiveQuests();
  // True for a block without active quests.
  return std::all_of(quests.begin(), quests.end(), [](auto& each) { return each->RewardTaken(); });
}

}  // namespace Tovaru::GameCore::Features::Quests
