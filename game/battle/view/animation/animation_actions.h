#pragma once
#include "game/battle/view/animation/animation_events.h"

namespace Tovaru::Game::Components {

// Waits for an event of the animation that it stands in, and runs its actions then. With a count it waits for
// as many, "shot-0", "shot-1" and so on. In start-end mode "shot-start" runs the actions and "shot-end"
// cancels them.
class AnimationEventActionTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("eventKey", self.eventKey, {.required = true});
    field("startEndMode", self.startEndMode);
    field("count", self.count, {.min = 0});
    field("actionsOnEvent", self.actionsOnEvent, {.key = ""});
  }
  void OnCreated(const OverridesContainer& overrides) {
    actions = ActionTasksContainer(actionsOnEvent, overrides);
  }
  void SetAnimationData(AnimationType type, bool isSubAnimation);

  bool Execute(Entity invoker, Entity skill, World& world) override;
  void Cancel(Entity invoker, Entity skill, World& world) override;
  void Reset(Entity invoker, Entity skill, World& world) override;

  std::vector<std::string> EventKeys() const;  // all for which it waits
  const TaskList<ActionTask>& ActionsOnEvent() const { return actionsOnEvent; }

 private:
  using EventTasks = std::vector<std::shared_ptr<EventTask>>;
  std::vector<std::string> KeysOf(std::string_view moment) const;
  void Subscribe(Entity invoker);
  void Unsubscribe(Entity invoker);
  template <class Action>
  static void Update(EventTasks& tasks, Entity invoker, Action action);

  std::string eventKey;
  bool startEndMode = false;
  int32_t count = 1;
  TaskList<ActionTask> actionsOnEvent;

  ActionTasksContainer actions;
  AnimationType aniKey = AnimationType::None;
  bool subAnimation = false;
  bool subscribed = false;
  EventTasks startTasks, endTasks;
};

// Plays an animation on the invoker, and is done when all its events have come.
class PlayAnimationTask final : public ActionTask, public IPlaysAnimation {
 public:
  static void Fields(auto& self, auto& field) {
    field("aniType", self.aniKey);
    field("loop", self.loop);
    field("loopTime", self.loopTime, {.min = 0});
    field("repeatCount", self.repeatCount, {.min = 0});
    field("timeScale", self.timeScale);
    field("subAnimation", self.subAnimation);
    field("forceAnimation", self.forceAnimation);
    field("ignoreLastLoopTrack", self.ignoreLastLoopTrack);
    field("animationEvents", self.animationEvents, {.key = ""});
  }
  void OnCreated(const OverridesContainer& overrides);
  AnimationType AniKey() const override { return aniKey; }

  bool Execute(Entity invoker, Entity skill, World& world) override;
  void Cancel(Entity invoker, Entity skill, World& world) override;
  void Reset(Entity invoker, Entity skill, World& world) override;

  const std::vector<std::shared_ptr<AnimationEventActionTask>>& Events() const { return events; }

 private:
  int32_t CalcRepeatCount(const IUnitViewController& view) const;

  AnimationType aniKey = AnimationType::None;
  bool loop = false;   // is repeated for about loopTime
  float loopTime = 0;  // seconds
  int32_t repeatCount = 1;
  float timeScale = -1;
  bool subAnimation = false;
  bool forceAnimation = true;
  bool ignoreLastLoopTrack = false;
  TaskList<ActionTask> animationEvents;

  std::vector<std::shared_ptr<AnimationEventActionTask>> events;
  bool animationStarted = false;
};

}  // namespace Tovaru::Game::Components
