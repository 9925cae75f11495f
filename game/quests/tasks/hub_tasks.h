/*
 * Tasks for ads, upgrades, levels and groups, which differ in what moves their count. Occurrence
 * tasks add one for each event and the category task one for each matching upgrade in it, while
 * the level tasks follow what the player has, so earlier progress counts. The group task has no
 * count and keeps a flag instead.
 */
#pragma once
#include "game/quests/tasks/counting_task.h"

// The tasks that are done between battles.
namespace Tovaru::Game::Quests {

// One for each event of its key, whatever the arguments.
class OccurrenceTask : public CountingTask {
 protected:
  OccurrenceTask(const TriggerData& data, IQuestHost& host, TaskKind kind, const EventKey& key)
      : CountingTask(data, host, kind, {key}) {}

 private:
  bool Advance(const QuestEvent& event) override;
};

class AdsViewTask final : public OccurrenceTask {
 public:
  AdsViewTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : OccurrenceTask(data, host, kind, EventKeys::viewAds) {}
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override;

 private:
  std::string Label(Tally shown) const override {
    // The count is shown as it is, not rounded down and shortened as in PrettyLabel.
    return engine::ToText(shown.count) + "/" + Pretty(shown.target);
  }
};

class LabUpgradesTask final : public OccurrenceTask {
 public:
  LabUpgradesTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : OccurrenceTask(data, host, kind, EventKeys::labUpgradeProperty) {}
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override;

 private:
  // This takes the place of the inherited check, so the battle mode plays no part in it.
  bool CanBeDone(TaskDemands& demands) const override;
};

// An event counts once, however many upgrades it lists; CategoryUpgradesTask looks at each of
// them.
class AnyUpgradesTask final : public OccurrenceTask {
 public:
  AnyUpgradesTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : OccurrenceTask(data, host, kind, EventKeys::upgradeMetaProperty) {}
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override;

 private:
  bool CanBeDone(TaskDemands& demands) const override;
};

// [upgrades, category]
class CategoryUpgradesTask final : public CountingTask {
 public:
  CategoryUpgradesTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : CountingTask(data, host, kind, {EventKeys::upgradeMetaProperty}) {}
  std::string GetDescription(std::string_view language) const override;
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override;

 private:
  // It reads neither a limit nor a mode, so a kind with kLimit or kMode would be left with a
  // battleCount of 0 and no mode.
  bool ReadParameters() override;
  bool Advance(const QuestEvent& event) override;
  // Asking changes demands: a second call with the same object books the target twice.
  bool CanBeDone(TaskDemands& demands) const override;
  std::string Label(Tally shown) const override { return PrettyLabel(shown); }

  // Not empty once ReadParameters has succeeded.
  UnitPropertyCategoryKey categoryKey;
};

// [property, level], whenever the player has raised it.
class PropertyLevelTask final : public CountingTask {
 public:
  PropertyLevelTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : CountingTask(data, host, kind, {EventKeys::upgradeMetaProperty}) {}
  std::string GetDescription(std::string_view language) const override;
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override;

 private:
  bool ReadParameters() override;
  // The host's level is read at every event that gets here, so one raised before the task began
  // counts at the first of them.
  bool Advance(const QuestEvent& event) override;
  // A level of 7 that met a target of 5 stands at 7, not 2, towards a next target of 10.
  void LeavePhase() override {}  // the level is not used up
  bool CanBeDone(TaskDemands& demands) const override;
  std::string Label(Tally shown) const override { return PrettyLabel(shown); }

  UnitPropertyKey propertyKey;
};

// The level of the best hero.
class HeroLevelTask final : public CountingTask {
 public:
  HeroLevelTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : CountingTask(data, host, kind, {EventKeys::upgradeHero}) {}
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override;

 private:
  // The inherited LeavePhase takes the target off control, but the next event raises it to the
  // best level again: level 7 at a target of 5 goes to 2 and back to 7.
  bool Advance(const QuestEvent& event) override;
};

// [category, group], whenever the player has opened it.
class OpenGroupTask final : public ProgressQuestsTrigger {
 public:
  OpenGroupTask(const TriggerData& data, IQuestHost& host, TaskKind kind)
      : ProgressQuestsTrigger(data, host, {EventKeys::upgradeMetaCategory}), kind(kind) {}
  std::string GetDescription(std::string_view language) const override;
  std::unique_ptr<IQuestExternalAction> MakeSourceAction() const override;

 private:
  bool ReadParameters() override;
  bool Count(const QuestEvent& event) override;
  Tally GetTally() const override { return {isOpen ? 1.0 : 0.0, 1}; }
  void LeavePhase() override { isOpen = false; }  // the next phase has another group
  // A group that was opened before counts at once, so both keys must be read by then.
  void StartOver() override { isOpen = host.IsOpenGroup(categoryKey, groupId); }
  bool CanBeDone(TaskDemands&) const override { return !host.IsOpenGroup(categoryKey, groupId); }
  void Write(engine::Json& node) const override { node.Set(kind.countKey, isOpen); }
  bool Read(const engine::Json& node) override;

  // Just its text and countKey are used; a limit, a mode or isFeat has no effect here.
  const TaskKind kind;
  UnitPropertyCategoryKey categoryKey;
  std::string groupId;
  bool isOpen = false;
};

}  // namespace Tovaru::Game::Quests
