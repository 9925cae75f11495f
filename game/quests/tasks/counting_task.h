#pragma once
#include "game/quests/model/progress_trigger.h"

namespace Tovaru::Game::Quests {

// What a phase's values say after the target.
enum TaskValue : uint32_t {
  kLimit = 1 << 0,  // a number of battles. It fails at the end of the next one; with kMode, of the last
  kMode = 1 << 1,   // the only type of battle that counts
};

struct TaskKind {
  const char* text;      // the key of its description
  const char* countKey;  // in the save; a node without it is not read
  uint32_t values = 0;   // of TaskValue
  bool isFeat = false;   // then a record that was set before it began counts, too
};

// A task that counts something up to its target. What is counted beyond goes into the next phase; the battles
// of a limit run on over all phases of an attempt.
class CountingTask : public ProgressQuestsTrigger {
 public:
  std::string GetDescription(std::string_view language) const override;

 protected:
  CountingTask(const TriggerData& data, IQuestHost& host, TaskKind kind, std::vector<EventKey> events);

  virtual bool Hears(const QuestEvent&) const { return true; }  // false: not even the limit looks at it
  virtual bool Advance(const QuestEvent& event) = 0;            // true: there is progress to show
  virtual bool CanFailAt(const QuestEvent&) const { return true; }
  virtual std::optional<double> Number(const engine::Json& value) const;  // none for what is no target

  bool Has(TaskValue value) const { return kind.values & value; }
  bool IsMode(const QuestEvent& event, const EventArgsKey& name) const { return event.Has(name, mode); }
  void Add(double amount);
  bool RaiseTo(double value);  // false when it is there already
  bool SetTarget(const engine::Json& value);
  // Each task of a mode has a text for one type of battle only.
  std::string ModeDescription(BattleType described, std::string_view language) const;
  std::string PrettyLabel(Tally shown) const {
    return Pretty(std::floor(shown.count)) + "/" + Pretty(shown.target);
  }

  bool ReadParameters() override;
  Tally GetTally() const override { return {control, target}; }
  TriggerTaskResult Verdict() const override;
  void LeavePhase() override;
  void StartOver() override;
  bool CanBeDone(TaskDemands&) const override { return !Has(kMode) || host.IsAvailableBattleMode(mode); }
  void Write(engine::Json& node) const override;
  bool Read(const engine::Json& node) override;

  const TaskKind kind;
  double target = 0, battleCount = 0;
  BattleType mode = BattleType::None;
  double control = 0;
  double lowest = 0;  // where the count begins

 private:
  bool Count(const QuestEvent& event) final;
  int64_t controlBattle = 0;
};

}  // namespace Tovaru::Game::Quests
