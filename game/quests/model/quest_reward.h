#pragma once
#include "engine/core/reactive.h"
#include "game/quests/model/quest_host.h"

namespace Tovaru::Game::Quests {

// What a quest pays for each phase, and how much of it is paid.
class QuestRewardInfo {
 public:
  // The additional reward, which may be none, comes with every phase.
  QuestRewardInfo(IQuestHost& host, std::vector<RewardPtr> rewards, RewardPtr additionalReward)
      : host(host), rewards(std::move(rewards)), additionalReward(std::move(additionalReward)) {}

  const std::vector<RewardPtr>& Rewards() const { return rewards; }
  bool WithAdditionalReward() const { return additionalReward != nullptr; }
  // A short list repeats its last entry; of a long one the last phase pays all that is left.
  std::vector<RewardPtr> RewardsOfPhase(int32_t phase, int32_t lastPhase) const;

  bool IsTaken(int32_t phase) const { return isAllTaken || takeReward >= phase; }
  const engine::Observable<bool>& IsAllTaken() const { return isAllTaken; }
  const engine::Event<int32_t>& OnTake() const { return takes; }  // with the place in the list

  std::vector<RewardPtr> Take(int32_t phase, int32_t lastPhase);  // without the additional one
  void Finish() { isAllTaken = true; }                            // nothing more is paid
  void Reset();

  engine::Json CreateSave() const;
  void LoadSave(const engine::Json& node, std::optional<int32_t> lastPhase);

 private:
  int32_t IndexOf(int32_t phase) const { return std::clamp(phase, 0, int32_t(rewards.size()) - 1); }

  IQuestHost& host;
  std::vector<RewardPtr> rewards;
  RewardPtr additionalReward;
  int32_t takeReward = -1;  // the last phase that was paid
  engine::Property<bool> isAllTaken;
  engine::EventSource<int32_t> takes;
};

}  // namespace Tovaru::Game::Quests
