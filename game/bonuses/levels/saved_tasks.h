#pragma once
#include "game/battle/ecs/tasks.h"

namespace Tovaru::Game::Blueprints {

// A task of a bonus or a laboratory whose state outlives the process.
class ISaveComponent {
 public:
  virtual ~ISaveComponent() = default;
  virtual engine::Json CreateSaveData() const = 0;
  virtual void LoadSaveData(const engine::Json& node) = 0;  // absent for a task that is new
};

// For what happens once: a condition that was met stays so, a reward that was given is not given again.
class SavedLatch : public ISaveComponent {
 public:
  bool IsCompleteSave() const { return isComplete; }
  engine::Json CreateSaveData() const override { return engine::Json::Object({{saveKey, isComplete}}); }
  void LoadSaveData(const engine::Json& node) override { isComplete = node[saveKey].AsBool(); }

 protected:
  explicit SavedLatch(const char* saveKey = "isComplete") : saveKey(saveKey) {}
  bool isComplete = false;

 private:
  const char* saveKey;
};

// Makes the tasks of one bonus or laboratory, and keeps its saved node: a child for each task that saves,
// under the id of its component. Children that no task claims today are written back as they were.
class SavedTasks {
 public:
  // Empty entries are skipped. The containers must last as long as this does.
  template <class TKind>
  TasksContainer<TKind> Make(const TaskList<TKind>& list, const OverridesContainer& overrides) {
    TasksContainer<TKind> container;
    for (const auto& component : list) {
      if (!component) continue;
      std::shared_ptr<TKind> task = component->Create(overrides);
      if (auto* saving = dynamic_cast<ISaveComponent*>(task.get())) tasks.push_back({component->id, saving});
      container.Add(std::move(task));
    }
    return container;
  }
  template <class TKind>
  TasksContainer<TKind> Make(const TasksBlueprintData<TKind>* data, const OverridesContainer& outer) {
    return data ? Make(data->components, TasksBlueprint<TKind>(data, outer).Overrides())
                : TasksContainer<TKind>();
  }

  struct Entry {
    std::string id;
    ISaveComponent* task;
  };
  std::span<const Entry> All() const { return tasks; }

  void Load(const engine::Json& saved);
  engine::Json Save() const;

 private:
  std::vector<Entry> tasks;
  engine::Json node = engine::Json::Object();
};

}  // namespace Tovaru::Game::Blueprints
