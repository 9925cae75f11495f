#pragma once
#include "game/battle/ecs/tasks.h"
#include "game/quests/model/quest_event.h"

namespace Tovaru::Game::Quests {

using Blueprints::TriggerTaskResult;

enum class QuestTriggerStatus : int32_t { None = 0, NotStarted = 1, Started = 2 };

// One of the things that a quest waits for: to be available, to be done, or to start over.
class QuestsTrigger {
 public:
  QuestsTrigger(std::string id, std::vector<EventKey> events)
      : id(std::move(id)), events(std::move(events)) {}
  QuestsTrigger(const QuestsTrigger&) = delete;
  virtual ~QuestsTrigger() = default;

  const std::string& Id() const { return id; }
  const std::vector<EventKey>& GetProgressEvents() const { return events; }
  bool IsStarted() const { return status == QuestTriggerStatus::Started; }

  bool TryStart() {
    if (!IsStarted())
      status = TryStartTrigger() ? QuestTriggerStatus::Started : QuestTriggerStatus::NotStarted;
    return IsStarted();
  }
  void ForceReset() {
    status = QuestTriggerStatus::None;
    ForceResetTrigger();
  }
  virtual bool OnEventTrigger(const QuestEvent&) { return false; }  // true: there is progress to show
  virtual TriggerTaskResult Check() const = 0;

  // Null: it saves nothing. What a period's quests share is written by the first of each group.
  virtual engine::Json CreateSave(bool /*withShared*/) const { return {}; }
  virtual void LoadSave(const engine::Json& /*node*/) {}

 protected:
  virtual bool TryStartTrigger() { return true; }
  virtual void ForceResetTrigger() {}
  static TriggerTaskResult SuccessIf(bool isMet) {
    return isMet ? TriggerTaskResult::Success : TriggerTaskResult::Skip;
  }

 private:
  std::string id;
  std::vector<EventKey> events;
  QuestTriggerStatus status = QuestTriggerStatus::None;
};

// A condition for a quest to be offered at all. Every pass over all quests asks it.
class MainAvailableQuestsTrigger : public QuestsTrigger {
 public:
  explicit MainAvailableQuestsTrigger(std::string id) : QuestsTrigger(std::move(id), {EventKeys::nullKey}) {}
};

// When all of a quest's succeed, its period starts over.
class ResetQuestsTrigger : public QuestsTrigger {
 public:
  using QuestsTrigger::QuestsTrigger;
};

// Triggers that answer as one, in their order. Without any, every answer is yes.
template <class T>
class TriggersContainer {
 public:
  explicit TriggersContainer(std::string id) : id(std::move(id)) {}

  const std::string& Id() const { return id; }
  const std::vector<std::unique_ptr<T>>& Triggers() const { return triggers; }
  void AddTrigger(std::unique_ptr<T> trigger) {
    if (trigger) triggers.push_back(std::move(trigger));
  }

  bool IsStarter() const {
    return All([](const T& each) { return each.IsStarted(); });
  }
  bool TryStart() {
    return All([](T& each) { return each.TryStart(); });
  }
  bool CheckSuccess() const {
    return All([](const T& each) { return each.Check() == TriggerTaskResult::Success; });
  }
  bool OnEvent(const QuestEvent& event) {  // all of them hear it
    bool all = true;
    for (const auto& each : triggers) all &= each->OnEventTrigger(event);
    return all;
  }
  void ForceReset() {
    for (const auto& each : triggers) each->ForceReset();
  }

  engine::Json CreateSave(bool withShared) const {
    auto node = engine::Json::Object();
    for (const auto& each : triggers) {
      if (engine::Json own = each->CreateSave(withShared); !own.IsNothing())
        node.Set(each->Id(), std::move(own));
    }
    return node;
  }
  void LoadSave(const engine::Json& node) {
    for (const auto& each : triggers) {
      if (node[each->Id()].IsObject()) each->LoadSave(node[each->Id()]);
    }
  }

 private:
  template <class Ask>
  bool All(Ask ask) const {
    for (const auto& each : triggers) {
      if (!ask(*each)) return false;
    }
    return true;
  }

  std::string id;
  std::vector<std::unique_ptr<T>> triggers;
};

}  // namespace Tovaru::Game::Quests
