#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "framework/core/core_saveable.h"
#include "framework/meta/quests/quest_model.h"

namespace Tovaru::GameCore::Adapters {
class IGameAdapter;
}

namespace Tovaru::GameCore::Features::Quests {

struct QuestsTabView {
  std::string blockType, tabLocalizationKey;

  static void Fields(auto& self, auto& field) {
    field("blockType", self.blockType, {.required = true});
    field("tabLocalizationKey", self.tabLocalizationKey, {.required = true});
  }
};

struct QuestsFeatureViewConfig {
  AddressableSprites::AddressableSprite background, decorImage, keyImage;
  std::string questChestTemplate, blockChestTemplate;  // each with a BaseQuestChestController
  std::vector<QuestsTabView> questTabViewConfigs;

  static void Fields(auto& self, auto& field) {
    field("background", self.background);
    field("decorImage", self.decorImage);
    field("keyImage", self.keyImage);
    field("questChestTemplate", self.questChestTemplate);
    field("blockChestTemplate", self.blockChestTemplate);
    field("questTabViewConfigs", self.questTabViewConfigs);
  }
};

struct QuestsFeatureConfig {
  QuestsFeatureViewConfig viewConfig;

  static void Fields(auto& self, auto& field) { field("viewConfig", self.viewConfig); }
};

struct QuestRewardTakeData {
  std::string QuestId, QuestBlockId;
};

struct QuestBlockTabData {
  std::string Id;
  int32_t Order = 0;
};

// Keeps the blocks of quests that a game hands over in a module before it connects. The game reports what the
// player does with UpdateQuest, and opens the fragment of the kind Quests. Without a module there are no
// blocks, and what the save holds of them stays as it is.
class QuestsFeature final : public Feature, public ICoreSaveable {
 public:
  static constexpr int64_t kNoSuchConfig = -2;

  explicit QuestsFeature(QuestsFeatureConfig config = {});
  void InitializeServices(std::shared_ptr<IGameQuestsModule> given);
  const IQuestsServiceCollection& Services() const { return services; }

  // One that is replaced moves to the end.
  const std::vector<BlockPtr>& QuestsBlocks() const { return blocks; }
  BlockPtr FindBlock(const std::string& id) const;
  std::vector<QuestBlockTabData> BlockTabs() const;  // also of those that do not exist now
  bool IsQuestCompleted(const std::string& id) const;
  int64_t GetQuestBlockExpireTime(const IQuestTimeBlock& block) const;  // seconds left

  // Only the first block that has such a quest counts it. The default quests take an int64_t.
  template <class T>
  void UpdateQuest(const std::string& id, T progress) {
    for (const BlockPtr& block : blocks) {
      if (block->UpdateProgress(id, progress)) return progressChanged.Raise(id);
    }
  }
  void TakeReward(QuestPtr quest);
  void TakeChestReward(ChestPtr chest, std::string blockId);

  double ResetPrice() const { return params.ResetPrice; }
  engine::Task<AsyncResult> ProcessResetBlock(BlockPtr block);  // for its price
  AsyncResult ResetBlock(const BlockPtr& block) { return Reset(block ? block->Id() : "", 0); }

  const QuestsFeatureViewConfig& ViewConfig() const { return config.viewConfig; }
  std::string GetQuestTabLocalization(const std::string& blockType) const;  // a key, or ""
  std::string GetQuestLocalization(const IQuest& quest) const { return module->GetQuestLocalization(quest); }
  void GoToRequest(const IQuest& quest) { module->GoToRequest(quest); }

  const engine::Event<const QuestRewardTakeData&>& OnQuestRewardTaken() const { return rewardTaken; }
  const engine::Event<const std::string&>& OnQuestProgressChanged() const { return progressChanged; }
  const engine::Event<const std::string&>& OnBlockReset() const { return blockReset; }
  const engine::Event<const std::string&>& OnChestRewardTaken() const { return chestTaken; }
  const engine::Event<const std::vector<std::string>&>& OnCheckTimerUpdated() const { return expired; }

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "quests_feature"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  std::vector<BlockConfigPtr> BlockConfigs() const;
  BlockConfigPtr FindConfig(const std::string& id) const;
  void BeginBlocks();
  BlockPtr CreateBlock(const BlockConfigPtr& blockConfig) const;  // or none
  void Replace(const BlockPtr& old, const BlockPtr& fresh);
  AsyncResult Reset(const std::string& id, int64_t price);
  bool IsExpired(const IQuestBlock& block) const;
  bool CheckQuest(const BlockPtr& block);  // whether it was replaced
  void CheckQuestsByTime();

  QuestsFeatureConfig config;
  std::shared_ptr<IGameQuestsModule> module;
  IQuestsServiceCollection services;
  IQuestsFeatureParams params;
  Adapters::IGameAdapter* game = nullptr;
  Rewards::RewardsFeature* rewards = nullptr;

  std::vector<BlockPtr> blocks;
  std::shared_ptr<QuestBlocksKeysState> keys = std::make_shared<QuestBlocksKeysState>();
  engine::Json unclaimed = engine::Json::Object();  // saved blocks, until they exist

  engine::EventSource<const QuestRewardTakeData&> rewardTaken;
  engine::EventSource<const std::string&> progressChanged, blockReset, chestTaken;
  engine::EventSource<const std::vector<std::string>&> expired;
  engine::Subscription connection, ticks;
};

}  // namespace Tovaru::GameCore::Features::Quests
