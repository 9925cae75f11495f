/*
 * Works out which rewards a phase pays, hands them to the host and keeps the number of the last
 * phase paid. Take marks the phase first, then pays what RewardsOfPhase lists. Only that number is
 * saved, and LoadSave derives from it whether all is taken.
 */
#include "game/quests/model/quest_reward.h"

#include "game/api/quest_events.h"

namespace Tovaru::Game::Quests {

namespace {
constexpr const char* kTakeRewardKey = "takeReward";
}

std::vector<RewardPtr> QuestRewardInfo::RewardsOfPhase(int32_t phase, int32_t lastPhase) const {
  // An empty list has to leave before IndexOf, whose clamp would get an upper bound of -1.
  if (rewards.empty()) return {};
  const auto first = rewards.begin() + IndexOf(phase);
  // With five rewards and last phase 2, phase 1 pays entry 1 and phase 2 pays entries 2 to 4.
  std::vector<RewardPtr> result(first, phase == lastPhase ? rewards.end() : first + 1);
  std::erase(result, nullptr);  // those of a type that this version does not know
  return result;
}

std::vector<RewardPtr> QuestRewardInfo::Take(int32_t phase, int32_t lastPhase) {
  // Paying saves the game and raises events, and both must find the phase taken.
  takeReward = phase;
  if (phase >= lastPhase || rewards.empty()) Finish();
  if (rewards.empty()) return {};

  const std::vector<RewardPtr> paid = RewardsOfPhase(phase, lastPhase);
  if (additionalReward) host.TakeReward(*additionalReward);
  for (const RewardPtr& reward : paid) host.TakeReward(*reward);
  takes.Raise(IndexOf(phase));
  GetRewardQuestEventModule::OnEvent();
  return paid;
}

void QuestRewardInfo::Reset() {
  takeReward = -1;
  isAllTaken = false;
}

engine::Json QuestRewardInfo::CreateSave() const {
  return engine::Json::Object({{kTakeRewardKey, takeReward}});
}

void QuestRewardInfo::LoadSave(const engine::Json& node, std::optional<int32_t> lastPhase) {
  takeReward = node[kTakeRewardKey].AsInt(-1);
  // The floor of 0 keeps an unpaid quest, at -1, from being finished by a negative last phase.
  if (lastPhase && takeReward >= std::max(0, *lastPhase)) Finish();
}

}  // namespace Tovaru::Game::Quests
