/*
 * Gives blocks their common base in two layers, and a chest that goes with them. The lower layer
 * handles configurations, active quests and the chest; the template above it adds a saved record
 * of the quests already taken. A reward passes down first, where the quest is checked and its keys
 * are paid, and is recorded on the way back. Key counts live outside the block, in a state shared
 * through the context.
 */
#pragma once
#include "framework/meta/quests/quest_model.h"

// What blocks of any kind are built on.

namespace Tovaru::GameCore::Features::Quests {

// The chest holds no count of its own. It reads and changes the shared one under its block's id,
// so the chest of a fresh block with the same id finds the keys already earned.
class QuestBlockChest final : public IQuestBlockChest {
 public:
  QuestBlockChest(IQuestChestConfig config, Rewards::RewardSet rewards, std::string blockId,
                  std::shared_ptr<QuestBlocksKeysState> keys)
      : config(std::move(config)),
        rewards(std::move(rewards)),
        blockId(std::move(blockId)),
        keys(std::move(keys)) {}

  const IQuestChestConfig& Config() const override { return config; }
  const Rewards::RewardSet& Rewards() const override { return rewards; }
  int32_t StoredKeysCount() const override { return keys->GetBlockKeys(blockId).value_or(0); }
  bool RewardTaken() const override { return rewardTaken; }
  void AddCompletedQuest(const IQuest& quest) override { keys->AddKeys(blockId, quest.KeysAmount()); }
  void SetRewardTaken() override;  // one that fills again only uses up its keys
  void ParseSaveData(const engine::Json& saved) override { rewardTaken = saved["reward_taken"].AsBool(); }
  engine::Json GenerateSaveData() const override {
    return engine::Json::Object({{"reward_taken", rewardTaken}});
  }

 private:
  IQuestChestConfig config;
  Rewards::RewardSet rewards;
  std::string blockId;
  std::shared_ptr<QuestBlocksKeysState> keys;
  // Stays false for a chest that fills again, where the missing keys are what stops a second
  // opening.
  bool rewardTaken = false;
};

// It does not remember which quests are done.
class BaseQuestStatelessBlock : public IQuestBlock {
 public:
  void Initialize(QuestBlockContext given) override { context = std::move(given); }
  void ApplyConfig(const BlockConfigPtr& next) override;
  // Needs an earlier ApplyConfig with a real configuration, and so do Id and Order, which read
  // through it.
  const IQuestBlockConfig& Config() const override { return *config; }
  ChestPtr Chest() const override { return chest; }
  const std::vector<QuestPtr>& ActiveQuests() const override { return activeQuests; }

  // With nothing remembered, the completed check in TakeReward stops nothing at this level; the
  // quest's own status has to prevent a second payment.
  bool IsQuestCompleted(const std::string&) const override { return false; }
  bool TakeReward(const IQuest& quest) override;
  bool AddCompletedQuest(const IQuest&) override { return false; }
  bool DeactivateQuest(const IQuest&) override { return false; }
  bool ActivateNewQuests() override;

  void ParseSaveData(const engine::Json& saved) override;
  engine::Json GenerateSaveData() const override;

 protected:
  virtual bool CanActivate(const IQuestConfig& quest) const;
  IQuest* Activate(const QuestConfigPtr& quest);  // none when the factory makes nothing of it
  QuestConfigPtr FindConfig(const std::string& id) const;

  QuestBlockContext context;
  ChestPtr chest;
  // Entries are dereferenced unchecked, so none may be null.
  std::vector<QuestConfigPtr> questConfigs;
  std::vector<QuestPtr> activeQuests;

 private:
  BlockConfigPtr config;
};

struct IQuestBlockState {
  bool QuestsActivated = false;
  std::vector<std::string> CompletedQuests;  // in the order in which they were taken
};

// The state is a record built on IQuestBlockState.
template <class State>
class BaseQuestBlock : public BaseQuestStatelessBlock {
 public:
  bool IsQuestCompleted(const std::string& id) const override {
    return std::find(state.CompletedQuests.begin(), state.CompletedQuests.end(), id) !=
           state.CompletedQuests.end();
  }
  bool TakeReward(const IQuest& quest) override {
    // The base has to go first: it refuses completed quests, so recording this one earlier would
    // make it turn the quest down and pay no keys.
    return BaseQuestStatelessBlock::TakeReward(quest) && AddCompletedQuest(quest);
  }
  // Called directly, it records the quest without giving the chest any keys.
  bool AddCompletedQuest(const IQuest& quest) override {
    if (!FindConfig(quest.Id()) || IsQuestCompleted(quest.Id())) return false;
    state.CompletedQuests.push_back(quest.Id());
    return true;
  }

  void ParseSaveData(const engine::Json& saved) override {
    BaseQuestStatelessBlock::ParseSaveData(saved);
    // A save without this section leaves the record as it was.
    if (saved.Has("state")) state = engine::Read<State>(saved["state"]);
  }
  engine::Json GenerateSaveData() const override {
    return BaseQuestStatelessBlock::GenerateSaveData().Set("state", engine::Write(state));
  }

 protected:
  State state;
};

}  // namespace Tovaru::GameCore::Features::Quests
