#pragma once
#include "engine/core/ref.h"
#include "game/quests/model/progress_trigger.h"
#include "game/quests/model/quest_reward.h"

namespace Tovaru::Game::Quests {

class QuestPeriod;

struct QuestPhase {
  bool isDone = false;
  int32_t phase = -1;
  friend bool operator==(const QuestPhase&, const QuestPhase&) = default;
};

// One task of the configuration, with all that decides when it is offered, what it pays and when it ends.
class Quest : public engine::Referable {
 public:
  struct Parts {
    TriggersContainer<MainAvailableQuestsTrigger> mainAvailable;
    std::string taskAvailableId;  // under which it saves its period's draw
    TriggersContainer<ProgressQuestsTrigger> tasks;
    TriggersContainer<ResetQuestsTrigger> resets;
    std::unique_ptr<QuestRewardInfo> reward;
  };
  Quest(const std::string& groupId, QuestPeriod& period, Parts parts);

  const std::string& Id() const { return id; }  // its own within its period
  QuestPeriodType PeriodType() const;
  const TriggersContainer<ProgressQuestsTrigger>& Tasks() const { return parts.tasks; }
  const QuestRewardInfo& Reward() const { return *parts.reward; }
  IQuestExternalAction* GetSourceAction() const { return sourceAction.get(); }  // that of its first phase
  std::vector<EventKey> GetProgressKeys() const;                                // each once
  std::optional<int32_t> GetMaxPhaseTasks() const;
  int64_t GetEndTime() const;  // in game seconds; 0 without a time limit

  bool IsMainAvailable() const { return parts.mainAvailable.CheckSuccess(); }
  bool IsProgress() const { return parts.tasks.IsStarter(); }
  bool IsActiveQuest() const { return IsProgress() && !parts.reward->IsAllTaken(); }
  bool IsAvailableTakeRewards() const;
  bool WasCompletedAtLoad(int32_t phase) const { return phaseAtLoad == phase; }

  // The phase completed last. It stays so while the next one runs.
  const engine::Observable<QuestPhase>& GetLastPhase() const { return lastPhase; }
  const engine::Event<Quest&>& OnFailPhase() const { return failures; }
  const engine::Event<Quest&>& OnTakeReward() const { return takes; }
  const engine::Event<Quest&>& OnResetQuest() const { return resets; }
  const engine::Event<Quest&>& OnUpdateProgress() const { return updates; }

  bool TryStartQuest() { return parts.mainAvailable.TryStart(); }
  void OnExecute(const QuestEvent& event);  // only after TryStartQuest has agreed
  // What was paid, and the task goes on to its next phase. None when no reward is waiting.
  std::optional<std::vector<RewardPtr>> TryTakeRewards();

  engine::Json CreateSave(bool withShared) const;
  void LoadSave(const engine::Json& node);

  bool isProgressAlertShowed = false;  // the battle's pop-up has told that it is half done

 private:
  friend class QuestPeriod;  // quests start over only together
  void ResetProgress();
  void ForceReset();

  bool TryStartTasks();  // false while it is not offered
  void Work(const QuestEvent& event);
  void RunTasks(const QuestEvent& event);
  void ResetTasks();
  void CheckUpdateConfig();
  std::optional<int32_t> CompletedPhase() const;

  std::string id;
  QuestPeriod& period;
  Parts parts;
  std::unique_ptr<IQuestExternalAction> sourceAction;
  std::optional<int32_t> phaseAtLoad;
  engine::Property<QuestPhase> lastPhase;
  engine::EventSource<Quest&> failures, takes, resets, updates;
  engine::Bag disp;
};

}  // namespace Tovaru::Game::Quests
