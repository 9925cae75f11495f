#pragma once
#include "framework/meta/rewards/rewards_feature.h"

// What the quests feature, its blocks and the game that fills them ask of each other. A block is a group of
// quests under one tab. Taken quests give keys to their block, and enough keys open its chest.

namespace Tovaru::GameCore::Features::Quests {

enum class QuestRewardStatus : int32_t { NotEnoughProgress, CanTake, Taken };

// ---- Configurations; a game with kinds of its own derives from them ----

struct IQuestConfig {
  virtual ~IQuestConfig() = default;
  std::string Id, PreviousId, Type, ChestType;
  int32_t KeysAmount = 0;
  double ProgressCount = 0;  // the target as it is told; 0: the real one
  bool DisableGotoButton = false;
  float Probability = 0;  // its weight where quests are drawn
  engine::Json Rewards;
};

struct IQuestChestConfig {
  virtual ~IQuestChestConfig() = default;
  std::string Type;  // its look
  bool ResetAfterComplete = true;
  int32_t KeysAmountToComplete = 1;
  engine::Json Rewards;
};

struct IQuestBlockConfig {
  virtual ~IQuestBlockConfig() = default;
  std::string Id;
  bool CanUserReset = false;
  int32_t Order = 0;  // of its tab
};

struct IQuestsFeatureParams {
  double ResetPrice = 0;  // hard currency

  static void Fields(auto& self, auto& field) { field("reset_price", self.ResetPrice, {.min = 0}); }
};

using QuestConfigPtr = std::shared_ptr<const IQuestConfig>;
using BlockConfigPtr = std::shared_ptr<const IQuestBlockConfig>;

// ---- Quests ----

class IQuest {
 public:
  virtual ~IQuest() = default;
  virtual const IQuestConfig& Config() const = 0;
  virtual const Rewards::RewardSet& Rewards() const = 0;
  virtual double ProgressValue() const = 0;
  virtual double MaxProgressValue() const = 0;
  virtual bool RewardTaken() const = 0;
  virtual void SetRewardTaken() = 0;
  virtual void FromJson(const engine::Json& saved) = 0;
  virtual engine::Json ToJson() const = 0;

  const std::string& Id() const { return Config().Id; }
  int32_t KeysAmount() const { return Config().KeysAmount; }
  bool CanShowProgress() const { return MaxProgressValue() > 1; }
  double ProgressCount() const;
  double Ratio() const;  // may pass 1; a quest without a target is full
  QuestRewardStatus RewardStatus() const;
  bool RewardNotAchieved() const { return RewardStatus() == QuestRewardStatus::NotEnoughProgress; }
  bool CanTakeReward() const { return RewardStatus() == QuestRewardStatus::CanTake; }
};
using QuestPtr = std::shared_ptr<IQuest>;

template <class T>
class IQuestProgress {
 public:
  virtual ~IQuestProgress() = default;
  virtual void UpdateProgress(T progress) = 0;
};

// A quest whose state is a record.
template <class State, class Configuration, class Progress>
class BaseQuest : public IQuest, public IQuestProgress<Progress> {
 public:
  BaseQuest(std::shared_ptr<const Configuration> config, Rewards::RewardSet rewards)
      : config(std::move(config)), rewards(std::move(rewards)) {}

  const IQuestConfig& Config() const override { return *config; }
  const Rewards::RewardSet& Rewards() const override { return rewards; }
  void FromJson(const engine::Json& saved) override { state = engine::Read<State>(saved); }
  engine::Json ToJson() const override { return engine::Write(state); }

 protected:
  State state;
  std::shared_ptr<const Configuration> config;

 private:
  Rewards::RewardSet rewards;
};

// ---- Keys and chests ----

// By the id of the block, so that they outlive its resets.
class QuestBlocksKeysState {
 public:
  std::optional<int32_t> GetBlockKeys(const std::string& block) const;
  void AddKeys(const std::string& block, int32_t count);
  void RemoveKeys(const std::string& block, int32_t count);
  void ResetKeys(const std::string& block) { keys.Set(block, 0); }
  const engine::Json& ToJson() const { return keys; }

 private:
  engine::Json keys = engine::Json::Object();
};

class IQuestBlockChest {
 public:
  virtual ~IQuestBlockChest() = default;
  virtual const IQuestChestConfig& Config() const = 0;
  virtual const Rewards::RewardSet& Rewards() const = 0;
  virtual int32_t StoredKeysCount() const = 0;
  virtual bool RewardTaken() const = 0;
  virtual void AddCompletedQuest(const IQuest& quest) = 0;
  virtual void SetRewardTaken() = 0;
  virtual void ParseSaveData(const engine::Json& saved) = 0;
  virtual engine::Json GenerateSaveData() const = 0;

  int32_t KeysAmountToComplete() const { return Config().KeysAmountToComplete; }
  bool RewardAchieved() const { return StoredKeysCount() >= KeysAmountToComplete(); }
};
using ChestPtr = std::shared_ptr<IQuestBlockChest>;

// ---- Blocks ----

class IQuestBlock;
using BlockPtr = std::shared_ptr<IQuestBlock>;

class IQuestConfigsFactory {
 public:
  virtual ~IQuestConfigsFactory() = default;
  virtual QuestConfigPtr CreateQuest(const engine::Json& node) const = 0;  // or none
  virtual std::vector<BlockConfigPtr> CreateBlockConfigs(const engine::Json& node) const = 0;
};

class IQuestsFactory {
 public:
  virtual ~IQuestsFactory() = default;
  virtual QuestPtr CreateQuest(const QuestConfigPtr& config) const = 0;     // or none
  virtual BlockPtr CreateBlock(const IQuestBlockConfig& config) const = 0;  // or none
};

class IQuestsActivationVerifier {
 public:
  virtual ~IQuestsActivationVerifier() = default;
  virtual bool CanActivateQuest(const IQuestConfig& config) const = 0;
  virtual bool CanActivateBlock(const std::string& id) const = 0;
};

class IQuestsLifetimeManager {
 public:
  virtual ~IQuestsLifetimeManager() = default;
  virtual bool IsBlockExpired(const IQuestBlock& block) const = 0;
};

// Of a game's collection, what is missing is the default.
struct IQuestsServiceCollection {
  std::shared_ptr<const IQuestConfigsFactory> QuestConfigsFactory;
  std::shared_ptr<const IQuestsFactory> QuestsFactory;
  std::shared_ptr<const IQuestsActivationVerifier> ActivationVerifier;
  std::shared_ptr<const IQuestsLifetimeManager> LifetimeManager;
};

struct QuestBlockContext {
  IQuestsServiceCollection services;  // all of them
  const Rewards::RewardsFeature* rewards = nullptr;
  std::shared_ptr<QuestBlocksKeysState> keys;
};

class IQuestBlock {
 public:
  virtual ~IQuestBlock() = default;
  virtual void Initialize(QuestBlockContext context) = 0;
  virtual void ApplyConfig(const BlockConfigPtr& config) = 0;
  virtual const IQuestBlockConfig& Config() const = 0;
  virtual ChestPtr Chest() const = 0;  // or none
  virtual const std::vector<QuestPtr>& ActiveQuests() const = 0;

  virtual bool IsQuestCompleted(const std::string& id) const = 0;
  // Whether it is one of its own that it now counts as done.
  virtual bool TakeReward(const IQuest& quest) = 0;
  virtual bool AddCompletedQuest(const IQuest& quest) = 0;
  virtual bool DeactivateQuest(const IQuest& quest) = 0;
  virtual bool ActivateNewQuests() = 0;

  virtual std::string SaveKey() const { return Id(); }
  virtual void ParseSaveData(const engine::Json& saved) = 0;
  virtual engine::Json GenerateSaveData() const = 0;

  const std::string& Id() const { return Config().Id; }
  int32_t Order() const { return Config().Order; }
  bool CanUserReset() const { return Config().CanUserReset; }
  IQuest* FindActive(const std::string& id) const;
  int32_t RewardsCount() const;
  bool CanTakeAnyReward() const { return RewardsCount() > 0; }
  bool AllQuestsCompleted() const;

  // False when no active quest has this id and counts in this kind of progress.
  template <class T>
  bool UpdateProgress(const std::string& id, T progress) {
    auto* quest = dynamic_cast<IQuestProgress<T>*>(FindActive(id));
    if (quest) quest->UpdateProgress(std::move(progress));
    return quest != nullptr;
  }
};

// One that gives way to a fresh one when its time is over. In seconds of total game time.
class IQuestTimeBlock {
 public:
  virtual ~IQuestTimeBlock() = default;
  virtual int64_t TimeDuration() const = 0;
  virtual int64_t StartTime() const = 0;
  virtual void SetStartTime(int64_t time) = 0;
};

// ---- The game's share ----

class IGameQuestsModule {
 public:
  virtual ~IGameQuestsModule() = default;
  virtual IQuestsFeatureParams FeatureParams() const = 0;
  virtual IQuestsServiceCollection ServiceCollection() const { return {}; }
  virtual std::vector<BlockConfigPtr> QuestBlockConfigs() const = 0;
  virtual bool CanTakeChestReward(const IQuestBlockChest& chest) const = 0;
  virtual std::string GetQuestLocalization(const IQuest& quest) const = 0;
  virtual void GoToRequest(const IQuest& quest) = 0;
};

}  // namespace Tovaru::GameCore::Features::Quests
