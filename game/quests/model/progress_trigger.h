#pragma once
#include "game/quests/actions/quest_actions.h"
#include "game/quests/model/quest_host.h"
#include "game/quests/model/trigger_parameters.h"
#include "game/quests/model/triggers.h"

namespace Tovaru::Game::Quests {

// What the tasks that are looked at for one draw ask for together, and what was found for them.
struct TaskDemands {
  struct Balance {
    double demand = 0, supply = 0;
    bool IsMet() const { return demand <= supply; }
  };
  Balance upgrades, labs;
  std::map<UnitPropertyCategoryKey, Balance> categories;
};

// The task of a quest: what the player works on, phase by phase. Two cases are settled here for all kinds.
// A phase whose target cannot be read never succeeds. A task that was saved beyond its last configured phase
// is finished, and keeps its saved node for the day when the configuration has that phase again.
class ProgressQuestsTrigger : public QuestsTrigger {
 public:
  template <class T, class... Args>
  static std::unique_ptr<ProgressQuestsTrigger> Make(Args&&... args) {
    std::unique_ptr<ProgressQuestsTrigger> task = std::make_unique<T>(std::forward<Args>(args)...);
    task->UpdateParameters();
    return task;
  }

  QuestTriggerType TriggerType() const { return data.triggerType; }
  int32_t Level() const { return level; }
  virtual std::optional<int32_t> GetMaxPhase() const;  // none without a "count"
  bool IsBeyondLastPhase() const { return !keptNode.IsNothing(); }
  const engine::Event<>& OnFail() const { return failures; }

  bool OnEventTrigger(const QuestEvent& event) final;
  TriggerTaskResult Check() const final;
  bool TryNextPhaseTask();
  // Whether the player can do it, beside the tasks that were asked before.
  bool IsPossible(TaskDemands& demands) const { return isReadable && CanBeDone(demands); }

  virtual std::string GetDescription(std::string_view language = {}) const = 0;
  virtual float GetProgress() const;  // 1 at the target; it may be more
  std::string GetProgressText() const;
  virtual std::unique_ptr<IQuestExternalAction> MakeSourceAction() const;  // may be none

  engine::Json CreateSave(bool withShared) const final;
  void LoadSave(const engine::Json& node) final;

 protected:
  struct Tally {
    double count = 0, target = 0;
  };
  ProgressQuestsTrigger(TriggerData data, IQuestHost& host, std::vector<EventKey> events);

  virtual bool ReadParameters() = 0;  // those of the current level; false when they are of no use
  virtual bool Count(const QuestEvent& event) = 0;
  virtual Tally GetTally() const = 0;
  virtual TriggerTaskResult Verdict() const;
  virtual bool IsAvailableNextPhaseTask() const;
  virtual void LeavePhase() {}  // while the parameters are still the old ones
  virtual void StartOver() = 0;
  virtual bool CanBeDone(TaskDemands&) const { return true; }
  virtual std::string Label(Tally shown) const;
  virtual void Write(engine::Json& node) const = 0;
  virtual bool Read(const engine::Json& node) = 0;  // false: it is no node of this kind, and nothing is taken

  void OnFailed() { failures.Raise(); }  // the quest has reset the task when this returns
  std::span<const engine::Json> Parameters(size_t count) const { return LevelValues(data, level, count); }
  static std::string Text(std::string_view key, std::initializer_list<engine::FormatValue> values = {},
                          std::string_view language = {});
  static std::string Pretty(double amount);

  const TriggerData data;
  IQuestHost& host;
  int32_t level = 0;

 private:
  void ForceResetTrigger() final;
  void UpdateParameters();
  Tally ShownTally() const;

  bool isReadable = false;
  engine::Json keptNode;
  engine::EventSource<> failures;
};

}  // namespace Tovaru::Game::Quests
