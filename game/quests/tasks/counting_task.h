#pragma once
#include "game/quests/model/progress_trigger.h"

namespace Tovaru::Game::Quests {

// What sets one kind of counting task apart from its neighbours.
enum TaskRule : uint32_t {
  // A phase's values are the target, then the battles of kLimit, then the type of battle of kMode.
  kLimit = 1 << 0,  // it fails at the end of the battle after the last allowed one; with kMode, of the last
  kMode = 1 << 1,   // only battles of one type count

  kBosses = 1 << 2,
  kMetal = 1 << 3,  // else gold
  kFromBattles = 1 << 4,
  kFromMine = 1 << 5,

  kWide = 1 << 6,    // its targets may need 64 bits
  kAmount = 1 << 7,  // they may have a fraction
  kCapped = 1 << 8,  // what it carries into the next phase is at most 2147483647

  kSilent = 1 << 9,           // it reports no progress
  kTellsAtFailure = 1 << 10,  // it reports progress also with the event that fails it
  kKillsNeverFail = 1 << 11,  // its limit is looked at only by other events than kills
  kNotImplemented = 1 << 12,  // what it says in the place of a description that does not exist
};

struct TaskKind {
  const char* text;      // the key of its description
  const char* countKey;  // in the save; a node without it is not read
  uint32_t rules = 0;
};

// A task that counts something up to its target. What is counted beyond goes into the next phase; the battles
// of a limit run on over all phases of an attempt.
class CountingTask : public ProgressQuestsTrigger {
 public:
  std::string GetDescription(std::string_view language) const override;

 protected:
  CountingTask(const TriggerData& data, IQuestHost& host, TaskKind kind, std::vector<EventKey> events);

  virtual bool Hears(const QuestEvent&) const { return true; }  // false: not even the limit looks at it
  virtual bool Advance(const QuestEvent& event) = 0;            // true: there is progress

  bool Has(TaskRule rule) const { return kind.rules & rule; }
  bool IsMode(const QuestEvent& event, const EventArgsKey& name) const { return event.Has(name, mode); }
  void Add(double amount);
  bool RaiseTo(double value);  // false when it is there already
  bool SetTarget(const engine::Json& value);
  // Each task of a mode has a text for one type of battle only.
  std::string ModeDescription(BattleType described, std::string_view language) const;
  std::string PrettyLabel(Tally shown) const { return Pretty(shown.count) + "/" + Pretty(shown.target); }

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
  std::optional<double> Number(const engine::Json& value) const;
  int64_t controlBattle = 0;
};

}  // namespace Tovaru::Game::Quests
