#pragma once
#include "game/battle/ecs/blueprint_store.h"
#include "game/bonuses/levels/saved_tasks.h"

// What bonuses and laboratories have in common: levels, each with conditions, triggers and rewards. All their
// tasks work on the one entity of the bonus or laboratory.
namespace Tovaru::Game::Blueprints {

// Its components are its rewards, in the order in which they run.
template <class TCondition, class TReward>
class LevelBlueprintData final : public TypedBlueprintData<TaskComponent<TReward>> {
 public:
  static void Fields(auto& self, auto& field) {
    TypedBlueprintData<TaskComponent<TReward>>::Fields(self, field);
    field("conditions", self.conditions);
    field("activationTriggers", self.activationTriggers);
  }

  const TasksBlueprintData<TCondition>* conditions = nullptr;
  const TriggerBlueprintData* activationTriggers = nullptr;
};

template <class TCondition, class TReward>
struct LevelContainer {
  using Data = LevelBlueprintData<TCondition, TReward>;

  LevelContainer(const Data& data, const OverridesContainer& outer, SavedTasks& saved) : data(&data) {
    const Blueprint<Data> blueprint(&data, outer);
    if (data.conditions) conditions = saved.Make(data.conditions->components, blueprint.Overrides());
    rewards = saved.Make(data.components, blueprint.Overrides());
    triggers = saved.Make(data.activationTriggers, blueprint.Overrides());
  }

  const Data* data;
  TasksContainer<TCondition> conditions;
  TasksContainer<TReward> rewards;
  TriggerTasksContainer triggers;
};

// The first task of exactly this type, or none.
template <class TTask, class TKind>
TTask* FindTask(const TasksContainer<TKind>& tasks) {
  for (const auto& task : tasks) {
    const TKind& each = *task;
    if (typeid(each) == typeid(TTask)) return static_cast<TTask*>(task.get());
  }
  return nullptr;
}

// Checks act: they pay and start timers. So both go in order, and stop as soon as they know the answer.
template <class TCondition>
bool CheckAll(const TasksContainer<TCondition>& conditions, Entity owner) {
  return std::all_of(conditions.begin(), conditions.end(), [&](auto& each) { return each->Check(owner); });
}
template <class TCondition>
bool CheckAny(const TasksContainer<TCondition>& conditions, Entity owner) {
  return std::any_of(conditions.begin(), conditions.end(), [&](auto& each) { return each->Check(owner); });
}

// The tasks that were made for one bonus or laboratory. They outlive its entity. `TData` is what its file
// holds.
template <class TData, class TCondition, class TReward>
class LevelledInfo {
 public:
  using Level = LevelContainer<TCondition, TReward>;
  LevelledInfo(const LevelledInfo&) = delete;
  LevelledInfo& operator=(const LevelledInfo&) = delete;

  const TData& Data() const { return blueprint.Data(); }
  const std::string& Id() const { return blueprint.Id(); }
  const TasksContainer<TCondition>& ConditionsOpen() const { return conditionsOpen; }
  std::span<const Level> LevelContainers() const { return levels; }
  int32_t MaxLevelRewards() const { return int32_t(levels.size()); }
  int32_t MaxLevelUpgrades() const { return MaxLevelRewards() - 1; }  // the index of the last level
  std::span<const SavedTasks::Entry> SaveComponents() const { return saved.All(); }
  const Level* FindLevel(int32_t level) const {
    return level >= 0 && level < MaxLevelRewards() ? &levels[size_t(level)] : nullptr;
  }

  // The first task of a type, or none.
  template <class T>
  T* GetConditionOpenLab() const {
    return FindTask<T>(conditionsOpen);
  }
  template <class T>
  T* GetConditionOpenLvl(int32_t level) const {
    return FindLevel(level) ? FindTask<T>(FindLevel(level)->conditions) : nullptr;
  }
  template <class T>
  T* GetTriggerActivateLevelTask(int32_t level) const {
    return FindLevel(level) ? FindTask<T>(FindLevel(level)->triggers) : nullptr;
  }
  template <class T>
  T* GetUpgradeLevelTask(int32_t level) const {
    return FindLevel(level) ? FindTask<T>(FindLevel(level)->rewards) : nullptr;
  }

  // The same for the components in its file, such as TypedTaskComponent<TimerLabConditionTask>.
  template <class T>
  const T* GetConditionOpenComponent() const {
    return Data().conditions ? Data().conditions->template GetComponent<T>() : nullptr;
  }
  template <class T>
  const T* GetConditionOpenLevelComponent(int32_t level) const {
    const auto* conditions = FindLevel(level) ? FindLevel(level)->data->conditions : nullptr;
    return conditions ? conditions->template GetComponent<T>() : nullptr;
  }
  template <class T>
  const T* GetUpgradeLevelComponent(int32_t level) const {
    return FindLevel(level) ? FindLevel(level)->data->template GetComponent<T>() : nullptr;
  }

 protected:
  // Throws when an override does not fit.
  explicit LevelledInfo(const TData& data)
      : blueprint(&data), conditionsOpen(saved.Make(data.conditions, blueprint.Overrides())) {
    for (const auto* level : data.levelsUpgrades) {
      if (level) levels.emplace_back(*level, blueprint.Overrides(), saved);
    }
  }
  ~LevelledInfo() = default;

  Blueprint<TData> blueprint;
  SavedTasks saved;

 private:
  TasksContainer<TCondition> conditionsOpen;
  std::vector<Level> levels;
};

// Where an entity stands with the triggers and rewards of its current level. It checks and runs; the systems
// say when.
template <class TInfo>
class LevelRun {
 public:
  LevelRun() = default;
  explicit LevelRun(std::shared_ptr<TInfo> info) : info(std::move(info)) {}

  bool HasModel() const { return info != nullptr; }  // most of the rest needs one
  bool IsCompleted() const { return isCompleted; }   // all rewards have run

  int32_t GetNextLevel(int32_t level) const {  // stays at the last one
    return std::min(std::max(level + 1, 0), info->MaxLevelUpgrades());
  }

  // Makes it the current level; there is none for an index outside the list.
  void PreTriggers(int32_t level) {
    const auto* const previous = std::exchange(current, info->FindLevel(level));
    if (current != previous) actionTaskIndex = 0;
  }
  void CreateActivationTriggers(Entity owner) const {
    if (!current) return;
    for (const auto& trigger : current->triggers) trigger->Create(owner, owner, *owner.GetWorld());
  }
  bool StartActivationTriggersProcess(Entity owner) const {
    return current && std::all_of(current->triggers.begin(), current->triggers.end(), [&](auto& trigger) {
             return trigger->Check(owner, owner, *owner.GetWorld()) == TriggerTaskResult::Success;
           });
  }
  void ResetActivationTriggers(Entity owner) const {
    if (current) current->triggers.Reset(owner, owner, *owner.GetWorld());
  }

  void PreExecute(Entity owner) {
    if (current) current->rewards.Reset(owner, owner, *owner.GetWorld());
    Rewind();
  }
  // Runs the rewards up to the first that is not done. The next call goes on with that one.
  void StartActionProcess(Entity owner) {
    for (; current && actionTaskIndex < current->rewards.Count(); ++actionTaskIndex) {
      if (!current->rewards.Item(actionTaskIndex).TryRun(owner)) return;
    }
    isCompleted = true;
  }

 protected:
  void LeaveLevel(Entity owner) {
    Rewind();
    ResetActivationTriggers(owner);
    current = nullptr;
  }

  std::shared_ptr<TInfo> info;
  const typename TInfo::Level* current = nullptr;
  size_t actionTaskIndex = 0;

 private:
  void Rewind() {
    actionTaskIndex = 0;
    isCompleted = false;
  }
  bool isCompleted = false;
};

}  // namespace Tovaru::Game::Blueprints

namespace Tovaru::Game::Components {

struct ReleaseViewTag {};  // the rows that show it, or that it shows, are to be given back; one frame

}  // namespace Tovaru::Game::Components
