/*
 * Drives an entity's current level by tags, in a cycle: triggers are created once, then checked
 * until all succeed, then the rewards run, and when they are done the entity waits for its
 * triggers again. `LevelTriggerSystem` opens and closes the cycle, `LevelActivateSystem` starts
 * the run and `LevelExecutionSystem` carries it on. They pass nothing to one another but tags and
 * the state inside the container.
 */
#pragma once
#include "game/battle/combat/skills/skill.h"
#include "game/battle/ecs/teardown.h"

// From triggers to rewards, the same for bonuses and laboratories. A level without triggers runs its rewards
// every second frame, so a reward must bear being run again.
namespace Tovaru::Game::Systems {

template <class TContainer, class TOpenTag, class TLevel, class TCreatedTag>
class LevelTriggerSystem : public System {
 public:
  void Run() override {
    for (Entity owner : fresh) {
      const TContainer* container = AtItsLevel(owner);
      if (!container) continue;
      container->CreateActivationTriggers(owner);
      owner.Add<TCreatedTag>();
    }
    for (Entity owner : waiting) {
      const TContainer* container = AtItsLevel(owner);
      if (container && container->StartActivationTriggersProcess(owner)) owner.Add<ReadyToActivateTag>();
    }
    for (Entity owner : toReset) ResetTriggers(owner);
    for (Entity owner : ready) {
      if (!owner.Get<TContainer>().IsCompleted()) continue;
      // Without both tags the owner is back in `waiting`. Its triggers are reset, not created
      // again, as `TCreatedTag` stays.
      ResetTriggers(owner);
      owner.Remove<ExecutingTag>();
    }
  }

 private:
  static TContainer* AtItsLevel(Entity owner) {  // none without a level
    auto& container = owner.Get<TContainer>();
    const int32_t level = owner.Get<TLevel>().currentLevel;
    // The owner keeps its tags and is looked at again in the next run, so its triggers are created
    // once it has a level.
    if (!container.HasModel() || level < 0) return nullptr;
    container.PreTriggers(level);
    return &container;
  }
  static void ResetTriggers(Entity owner) {
    auto& container = owner.Get<TContainer>();
    container.ResetActivationTriggers(owner);
    // Clears the completed state too. Left set, it could end the next activation before a reward
    // had run.
    container.PreExecute(owner);
    owner.Remove<ReadyToActivateTag>();
  }

  Filter<TContainer, TOpenTag, TLevel> fresh{Exclude<TCreatedTag>()};
  Filter<TContainer, TOpenTag, TLevel, TCreatedTag> waiting{Exclude<ReadyToActivateTag>()};
  Filter<TContainer, ResetTriggersTag> toReset;
  Filter<TContainer, ReadyToActivateTag> ready;
};

template <class TContainer, class TLevel, class... Without>
class LevelActivateSystem : public System {
 public:
  void Run() override {
    for (Entity owner : ready) {
      auto& container = owner.Get<TContainer>();
      if (!container.HasModel()) continue;
      container.PreExecute(owner);
      owner.Add<ExecutingTag>();
    }
  }

 private:
  Filter<TContainer, TLevel, ReadyToActivateTag> ready{Exclude<ExecutingTag, Without...>()};
};

template <class TContainer, class... Without>
class LevelExecutionSystem : public System {
 public:
  void Run() override {
    for (Entity owner : executing) {
      auto& container = owner.Get<TContainer>();
      if (container.HasModel()) {
        // Stops at a reward that is not done and takes it up again in the next run, so
        // `ExecutingTag` stays until `LevelTriggerSystem` sees the level completed.
        container.StartActionProcess(owner);
      } else {
        owner.Remove<ExecutingTag>().Add<CancelExecutingTag>();
      }
    }
  }

 private:
  Filter<TContainer, ExecutingTag> executing{Exclude<Without...>()};
};

}  // namespace Tovaru::Game::Systems
