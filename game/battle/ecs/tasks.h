#pragma once
#include "game/battle/ecs/blueprint.h"
#include "game/battle/ecs/effect_data.h"

namespace Tovaru::Game::Blueprints {

// The behaviour of skills, projectiles and effects is made of small tasks in lists. `invoker` is who owns the
// skill, `skill` the skill's own entity.
//
// A task is also its own description: its fields are what a designer writes, its other members its state.
//
//   class DelayFrameAction final : public ActionTask {
//    public:
//     static void Fields(auto& self, auto& field) { field("frameCount", self.frameCount, {.min = 0}); }
//     bool Execute(Entity invoker, Entity skill, World& world) override;
//
//    private:
//     int32_t frameCount = 0;
//     int32_t currentFrame = 0;
//   };
//
//   AddTask<DelayFrameAction>("DelayFrameComponent");
//
// From then on files can say "type": "DelayFrameComponent".
//
// Optional members: `void OnCreated(const OverridesContainer&)`, after the fields were filled, to build what
// it holds; `void Upgrade(Entity, float value, bool isApplied) const`, to take the values of upgrades.
class Task {
 public:
  virtual ~Task() = default;
  virtual void Reset(Entity /*invoker*/, Entity /*skill*/, World&) {}  // back to its first state

  static void Fields(auto&, auto&) {}
};

// One step of what a skill does. Steps run in order, each until it is done; then the next one follows.
class ActionTask : public Task {
 public:
  using Kind = ActionTask;
  virtual bool Execute(Entity invoker, Entity skill, World& world) = 0;  // false: again in the next frame
  virtual void Cancel(Entity /*invoker*/, Entity /*skill*/, World&) {}
};

// Holds back what would happen next. All conditions of a list have to hold; they are asked in order, and the
// first that does not hold ends the round.
class ConditionTask : public Task {
 public:
  using Kind = ConditionTask;
  virtual bool Check(Entity invoker, Entity skill, World& world) = 0;
};

enum class TriggerTaskResult : int32_t {
  Success = 0,
  Skip = 1,   // not yet
  Reset = 2,  // not yet, and all triggers of the skill begin anew
};

// Says when a skill is ready. In every frame the triggers of a waiting skill are asked in order, and the
// first that does not pass ends the round: those behind it hear nothing. Once all have passed, the skill may
// start.
class TriggerTask : public Task {
 public:
  using Kind = TriggerTask;
  virtual void Create(Entity /*invoker*/, Entity /*skill*/, World&) {}  // once, when the skill is set up
  virtual TriggerTaskResult Check(Entity invoker, Entity skill, World& world) = 0;
};

// A list's entry that makes a task of a kind, each time a new one.
template <class TKind>
class TaskComponent : public Component {
 public:
  virtual std::shared_ptr<TKind> Create(const OverridesContainer& overrides) const = 0;
};
using ActionComponent = TaskComponent<ActionTask>;
using ConditionComponent = TaskComponent<ConditionTask>;
using TriggerComponent = TaskComponent<TriggerTask>;

template <class TKind>
using TaskList = std::vector<std::shared_ptr<const TaskComponent<TKind>>>;

// The entry for one class of tasks. `task` holds the fields as they were written.
template <class TTask>
class TypedTaskComponent final : public TaskComponent<typename TTask::Kind> {
 public:
  std::shared_ptr<typename TTask::Kind> Create(const OverridesContainer& overrides) const override {
    auto made = std::make_shared<TTask>(task);
    overrides.ApplyTo(*made, this->id);
    if constexpr (requires { made->OnCreated(overrides); }) made->OnCreated(overrides);
    return made;
  }
  bool Apply(Entity entity, float value) const override { return Upgrade(entity, value, true); }
  bool Remove(Entity entity, float value) const override { return Upgrade(entity, value, false); }

  static void Fields(auto& self, auto& field) { TTask::Fields(self.task, field); }

  TTask task;

 private:
  bool Upgrade(Entity entity, float value, bool isApplied) const {
    if constexpr (requires { task.Upgrade(entity, value, isApplied); }) {
      task.Upgrade(entity, value, isApplied);
      return true;
    }
    return false;
  }
};

template <class TTask>
void AddTask(std::string name) {
  The<engine::TypeTable<TaskComponent<typename TTask::Kind>>>().template Add<TypedTaskComponent<TTask>>(
      std::move(name));
}

// The tasks of a list, in order.
template <class TKind>
class TasksContainer {
 public:
  TasksContainer() = default;
  // Makes all tasks anew. Throws when an entry is missing, except among triggers.
  TasksContainer(const TaskList<TKind>& list, const OverridesContainer& overrides) {
    for (const auto& component : list) {
      if (!component && std::is_same_v<TKind, TriggerTask>) continue;
      if (!component) throw std::invalid_argument("A task list has an empty entry");
      tasks.push_back(component->Create(overrides));
    }
  }

  size_t Count() const { return tasks.size(); }
  TKind& Item(size_t index) const { return *tasks.at(index); }
  auto begin() const { return tasks.begin(); }
  auto end() const { return tasks.end(); }

  void Add(std::shared_ptr<TKind> task) { tasks.push_back(std::move(task)); }
  void Reset(Entity invoker, Entity skill, World& world) const {
    for (const auto& task : tasks) task->Reset(invoker, skill, world);
  }

  // Hands the data to the tasks of exactly this type.
  template <class TTask>
  void ApplyEffect(const EffectData& data) const {
    for (TTask* task : OfType<TTask>()) task->ApplyEffect(data);
  }
  template <class TTask>
  void RemoveEffect(const EffectData& data) const {
    for (TTask* task : OfType<TTask>()) task->RemoveEffect(data);
  }

  // Puts the task in place of the first one of its type, if there is one.
  void Replace(std::shared_ptr<TKind> task) {
    for (auto& each : tasks) {
      if (typeid(*each) != typeid(*task)) continue;
      each = std::move(task);
      return;
    }
  }

 private:
  // A list of their own: what a task does to its skill may change this one.
  template <class TTask>
  std::vector<TTask*> OfType() const {
    std::vector<TTask*> found;
    for (const auto& task : tasks) {
      if (typeid(*task) == typeid(TTask)) found.push_back(static_cast<TTask*>(task.get()));
    }
    return found;
  }
  std::vector<std::shared_ptr<TKind>> tasks;
};

using ActionTasksContainer = TasksContainer<ActionTask>;
using MoveTasksContainer = ActionTasksContainer;
using ConditionTasksContainer = TasksContainer<ConditionTask>;
using TriggerTasksContainer = TasksContainer<TriggerTask>;

// A list of tasks as blueprint data. In a file it may also be written as the bare list of its components.
template <class TKind>
class TasksBlueprintData final : public TypedBlueprintData<TaskComponent<TKind>> {};
using ActionBlueprintData = TasksBlueprintData<ActionTask>;
using MoveBlueprintData = ActionBlueprintData;
using ConditionBlueprintData = TasksBlueprintData<ConditionTask>;
using TriggerBlueprintData = TasksBlueprintData<TriggerTask>;

template <class TKind>
class TasksBlueprint : public Blueprint<TasksBlueprintData<TKind>> {
 public:
  using Blueprint<TasksBlueprintData<TKind>>::Blueprint;
  std::shared_ptr<TasksContainer<TKind>> CreateTasksContainer() const {
    return std::make_shared<TasksContainer<TKind>>(this->Data().components, this->Overrides());
  }
};
using ActionBlueprint = TasksBlueprint<ActionTask>;
using MoveBlueprint = ActionBlueprint;
using ConditionBlueprint = TasksBlueprint<ConditionTask>;
using TriggerBlueprint = TasksBlueprint<TriggerTask>;

}  // namespace Tovaru::Game::Blueprints
