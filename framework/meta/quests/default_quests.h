#pragma once
#include "framework/meta/quests/quest_blocks.h"

// Ready-made quests that count whole numbers, in four blocks that are known by their ids:
//
//   "main_quests"               a chain; a quest that was taken leaves it
//   "event_quests"              a set
//   "daily_pack", "week_pack"   a few quests drawn from many, for a time

namespace Tovaru::GameCore::Features::Quests {

struct DefaultQuestBlockConfig final : IQuestBlockConfig {
  engine::Json Data;  // all of it, for the block to read
};

struct DefaultChestConfig final : IQuestChestConfig {
  static void Fields(auto& self, auto& field) {
    field("type", self.Type);
    field("rewards", self.Rewards);
    field("reset_after_complete", self.ResetAfterComplete);
    field("keys_amount_to_complete", self.KeysAmountToComplete);
  }
};

struct DefaultQuestConfig final : IQuestConfig {
  double MaxProgressValue = 0;

  static void Fields(auto& self, auto& field) {
    field("id", self.Id);
    field("previous_id", self.PreviousId);
    field("type", self.Type);
    field("chest_type", self.ChestType);
    field("keys_amount", self.KeysAmount);
    field("probability", self.Probability);
    field("rewards", self.Rewards);
    field("max_progress_value", self.MaxProgressValue);
    field("progress_override", self.ProgressCount);
    field("disable_goto", self.DisableGotoButton);
  }
};

using DefaultQuestsFeatureParams = IQuestsFeatureParams;

// A form of reward that a game's reward factory may read.
struct DefaultRewardData {
  std::string Id;
  double Amount = 0;

  static void Fields(auto& self, auto& field) {
    field("award_id", self.Id);
    field("count_value", self.Amount);
  }
};

struct DefaultQuestState {
  int64_t Value = 0;
  bool RewardTaken = false;

  static void Fields(auto& self, auto& field) {
    field("progress_value", self.Value);
    field("reward_taken", self.RewardTaken);
  }
};

struct DefaultQuestBlockState : IQuestBlockState {
  static void Fields(auto& self, auto& field) {
    field("quests_activated", self.QuestsActivated);
    field("completed_quests", self.CompletedQuests);
  }
};

struct DefaultTimeQuestBlockState : DefaultQuestBlockState {
  int64_t StartTime = 0;

  static void Fields(auto& self, auto& field) {
    DefaultQuestBlockState::Fields(self, field);
    field("start_time", self.StartTime);
  }
};

class DefaultQuest final : public BaseQuest<DefaultQuestState, DefaultQuestConfig, int64_t> {
 public:
  using BaseQuest::BaseQuest;
  double ProgressValue() const override { return double(state.Value); }
  double MaxProgressValue() const override { return config->MaxProgressValue; }
  bool RewardTaken() const override { return state.RewardTaken; }
  void SetRewardTaken() override { state.RewardTaken = true; }
  void UpdateProgress(int64_t amount) override { state.Value += amount; }
};

class DefaultQuestsConfigsFactory final : public IQuestConfigsFactory {
 public:
  QuestConfigPtr CreateQuest(const engine::Json& node) const override;
  std::vector<BlockConfigPtr> CreateBlockConfigs(const engine::Json& node) const override;  // by their ids
  BlockConfigPtr CreateBlock(std::string id, const engine::Json& node) const;
};

class DefaultQuestsFactory final : public IQuestsFactory {
 public:
  QuestPtr CreateQuest(const QuestConfigPtr& config) const override;
  BlockPtr CreateBlock(const IQuestBlockConfig& config) const override;
};

// A quest comes when the one before it is done, in whichever block, and not again once it is done itself.
class DefaultQuestsActivationVerifier final : public IQuestsActivationVerifier {
 public:
  bool CanActivateQuest(const IQuestConfig& config) const override;
  bool CanActivateBlock(const std::string&) const override { return true; }
};

// Timed blocks end by their own time, and no others end.
class DefaultQuestsLifetimeManager final : public IQuestsLifetimeManager {
 public:
  bool IsBlockExpired(const IQuestBlock&) const override { return false; }
};

IQuestsServiceCollection DefaultQuestsServiceCollection();

}  // namespace Tovaru::GameCore::Features::Quests
