#pragma once
#include <typeindex>

#include "game/battle/ecs/entities.h"
#include "game/battle/ecs/tasks.h"

namespace Tovaru::Game::Components {

// A temporary change of a target. One task object serves all effects that its skill makes, so what an effect
// has to give back is kept with the target or the effect's entity, never in the task.
class EffectTask : public Task {
 public:
  using Kind = EffectTask;
  virtual bool Apply(Entity target, Entity invoker, Entity skill, Entity effect, World& world) = 0;
  virtual void Revoke(Entity target, Entity invoker, Entity skill, Entity effect, World& world) = 0;
};
using EffectTasksContainer = TasksContainer<EffectTask>;

enum class SkillEffectType : int32_t { Common = 0, Buff = 1, Debuff = 2 };
engine::NameTable<SkillEffectType> EnumNames(SkillEffectType);

// ---- On an effect's entity ----

// The wish for an effect, which lasts for a time or until it is used.
struct CreateEffectsContainer {
  std::shared_ptr<EffectTasksContainer> effectTasks;
  Entity target, invoker, skill;
  bool isSingleUse = false;
  bool isScalableTime = false;
  float duration = 0;  // seconds; 0 for as long as the target lives
};
// The same once it is on.
struct EffectsContainer {
  std::shared_ptr<EffectTasksContainer> tasks;
  Entity target, invoker, skill;
};

// The wish for an effect that ends when all its conditions hold, and the same once it is on.
struct CreateEffectsContainerWithCancelCondition {
  std::shared_ptr<EffectTasksContainer> effectTasks;
  std::shared_ptr<ConditionTasksContainer> conditions;
  Entity target, invoker, skill;
};
struct EffectContainerWithCancelCondition {
  std::shared_ptr<EffectTasksContainer> tasks;
  std::shared_ptr<ConditionTasksContainer> conditions;
  Entity target, invoker, skill;
};

struct BuffTag {};
struct DebuffTag {};
struct SingleUseEffectTag {};
struct UsedEffectTag {};
struct DispelEffectTag {};  // to be ended
struct AuraBuffTag {};      // lasts while its invoker and its target live

// ---- On a target ----

struct BuffImmunityTag {};    // effects that help do not reach it
struct DebuffImmunityTag {};  // effects that harm do not reach it

// The effects that are on it. Entities of effects that ended in another way may still be listed: pass over
// them.
struct ActiveEffects {
  void AddEffect(Entity effect);  // only those that have an EffectsContainer
  template <class TStat>
  void AddEffect(Entity effect) {
    AddEffect(typeid(TStat), effect);
  }
  void RemoveEffect(Entity effect);

  // The first single-use effect on this stat has been used.
  template <class TStat>
  void MarkAsUsed() {
    MarkAsUsed(typeid(TStat));
  }

  std::vector<Entity> effects;  // the oldest first

 private:
  void AddEffect(std::type_index stat, Entity effect);
  void MarkAsUsed(std::type_index stat);
  std::vector<std::pair<std::type_index, Entity>> byStat;
};

// Holds a tag on an entity for as long as somebody who is there wants it.
struct ActiveEffectSources {
  template <class TTag>
  void AddEffectSource(Entity source, Entity target) {
    sources.emplace_back(typeid(TTag), source);
    UpdateTag<TTag>(target);
  }
  template <class TTag>
  void RevokeEffectSource(Entity source, Entity target) {
    auto at = std::find(sources.begin(), sources.end(), std::pair(std::type_index(typeid(TTag)), source));
    if (at != sources.end()) sources.erase(at);
    UpdateTag<TTag>(target);
  }

 private:
  template <class TTag>
  void UpdateTag(Entity target) const {
    auto wants = [](const auto& each) { return each.first == typeid(TTag) && each.second.IsAlive(); };
    if (std::any_of(sources.begin(), sources.end(), wants)) {
      target.Add<TTag>();
    } else {
      target.Remove<TTag>();
    }
  }
  std::vector<std::pair<std::type_index, Entity>> sources;
};

// ---- What single effects leave on their target ----

struct CrossbowmanBuffTag {};
struct EngineerBuffTag {};
struct VikingBuffTag {};
struct GeneralBuffTag {};
struct SlowMovementSpeedTag {};
struct ShieldUiTag {};
struct IceBlock {};  // takes no damage

struct ReturnDamageBuff {
  float percentReturn = 0;  // the share of a hit that goes back to the attacker
};
struct ReduceTimeSpawnBuff {
  float percentReduce = 0;  // a fraction
};
// Shortens the time for which it can be silenced.
struct MuteResist {
  float percent = 0;  // the share of a mute's time that it is spared
  static void Fields(auto& self, auto& field) { field("percent", self.percent, {.min = 0, .max = 1}); }
};

}  // namespace Tovaru::Game::Components
