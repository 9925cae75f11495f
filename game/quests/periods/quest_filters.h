#pragma once
#include "engine/data/json.h"

namespace Tovaru::Game::Quests {

class Quest;
using QuestList = std::vector<Quest*>;

// One step of the draw of a period. There is one for all of the period's quests.
class TaskAvailableQuestsTrigger {
 public:
  virtual ~TaskAvailableQuestsTrigger() = default;

  // Out of what the step before has let through. It is none for the first step, and after one that has let
  // nothing through: the choice is then among all.
  virtual QuestList GetFilterQuest(const QuestList& all, const QuestList* passed) = 0;
  virtual void ForceReset() {}
  virtual bool IsLost(const QuestList& /*all*/) const { return false; }  // the draw has to be made again

  // The node of a quest's save in which this step has a member, named by the node's id and a suffix.
  virtual void Save(engine::Json& /*node*/, const std::string& /*id*/, const Quest&,
                    bool /*withShared*/) const {}
  virtual void Load(const engine::Json& /*node*/, const std::string& /*id*/) {}
};

// Keeps out the tasks that the player cannot do any more, or not yet.
class CheckPossibleQuestFilter final : public TaskAvailableQuestsTrigger {
 public:
  QuestList GetFilterQuest(const QuestList& all, const QuestList* passed) override;
};

// A step that chooses by chance, and so has to remember its choice over a restart.
class PickingQuestFilter : public TaskAvailableQuestsTrigger {
 public:
  void ForceReset() override { takeQuests.clear(); }
  void Save(engine::Json& node, const std::string& id, const Quest& quest, bool withShared) const override;
  void Load(const engine::Json& node, const std::string& id) override;

 protected:
  explicit PickingQuestFilter(const char* suffix) : suffix(suffix) {}
  bool HasPicked() const { return !takeQuests.empty(); }
  QuestList Picked(const QuestList& all) const;  // those that are still configured
  QuestList Remember(QuestList picks);

 private:
  const char* suffix;
  std::vector<std::string> takeQuests;
};

// No two daily quests have the same kind of task.
class LimitTaskTypeDailyQuestTrigger final : public PickingQuestFilter {
 public:
  LimitTaskTypeDailyQuestTrigger() : PickingQuestFilter("_2") {}
  QuestList GetFilterQuest(const QuestList& all, const QuestList* passed) override;
};

class RandomDailyLimitQuestTrigger final : public PickingQuestFilter {
 public:
  explicit RandomDailyLimitQuestTrigger(int32_t questLimit)
      : PickingQuestFilter("_1"), questLimit(questLimit) {}
  QuestList GetFilterQuest(const QuestList& all, const QuestList* passed) override;
  bool IsLost(const QuestList& all) const override { return HasPicked() && Picked(all).empty(); }

 private:
  int32_t questLimit;
};

// The draw of a week or a month. One that comes out short is filled up, with repeats, for this run only.
class RandomLimitQuestTrigger final : public PickingQuestFilter {
 public:
  explicit RandomLimitQuestTrigger(int32_t questLimit) : PickingQuestFilter("_1"), questLimit(questLimit) {}
  QuestList GetFilterQuest(const QuestList& all, const QuestList* passed) override;

 private:
  int32_t questLimit;
};

}  // namespace Tovaru::Game::Quests
