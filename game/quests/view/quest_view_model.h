#pragma once
#include "game/api/reward_item.h"
#include "game/quests/model/quest.h"

namespace Tovaru::Game::Quests {

// One quest, as screens show it.
class IQuestView {
 public:
  virtual ~IQuestView() = default;

  virtual std::string GetDescription() const = 0;   // a line for each task
  virtual float GetProgress() const = 0;            // 0 to 1
  virtual std::string GetProgressText() const = 0;  // a line for each task
  virtual bool IsProgress() const = 0;
  virtual bool IsActiveQuest() const = 0;
  virtual bool IsAvailableTakeRewards() const = 0;
  virtual int64_t GetEndTime() const = 0;

  virtual const QuestRewardInfo& GetReward() const = 0;
  virtual std::vector<RewardPtr> GetRewards() const = 0;  // of the phase that runs
  // A cell for each of them, in the place of those before. Fails for a reward that is no currency.
  virtual engine::Task<std::vector<IRewardItem*>> GetRewards(engine::CancelToken token) = 0;
  virtual void ReleaseRewards() = 0;

  virtual const engine::Observable<QuestPhase>& OnCompletePhase() const = 0;
  virtual const engine::Event<Quest&>& OnFailPhase() const = 0;
  virtual const engine::Event<Quest&>& OnTakeReward() const = 0;
  virtual const engine::Event<Quest&>& OnResetQuest() const = 0;
  virtual const engine::Event<Quest&>& OnUpdateProgress() const = 0;
};

// Of a phase's rewards there is room for one: the last money, or else the last of the others. Or none.
const BaseReward* ShownOf(const std::vector<RewardPtr>& rewards);

// Reads its quest anew for every answer, and never changes it.
class QuestViewModel final : public IQuestView, public engine::Referable {
 public:
  explicit QuestViewModel(const Quest& quest) : quest(quest) {}
  ~QuestViewModel() override { ReleaseRewards(); }

  std::string GetDescription() const override;
  float GetProgress() const override;
  std::string GetProgressText() const override;
  bool IsProgress() const override { return quest.IsProgress(); }
  bool IsActiveQuest() const override { return quest.IsActiveQuest(); }
  bool IsAvailableTakeRewards() const override { return quest.IsAvailableTakeRewards(); }
  int64_t GetEndTime() const override { return quest.GetEndTime(); }

  const QuestRewardInfo& GetReward() const override { return quest.Reward(); }
  std::vector<RewardPtr> GetRewards() const override;
  engine::Task<std::vector<IRewardItem*>> GetRewards(engine::CancelToken token) override;
  void ReleaseRewards() override;

  const engine::Observable<QuestPhase>& OnCompletePhase() const override { return quest.GetLastPhase(); }
  const engine::Event<Quest&>& OnFailPhase() const override { return quest.OnFailPhase(); }
  const engine::Event<Quest&>& OnTakeReward() const override { return quest.OnTakeReward(); }
  const engine::Event<Quest&>& OnResetQuest() const override { return quest.OnResetQuest(); }
  const engine::Event<Quest&>& OnUpdateProgress() const override { return quest.OnUpdateProgress(); }

 private:
  std::vector<IRewardItem*> SpawnRewards();

  const Quest& quest;
  std::vector<engine::Ref<engine::Object>> spawnedRewards;
};

}  // namespace Tovaru::Game::Quests
