/*
 * Turns wishes for effects into running effects and ends those that are over. A system takes the
 * wish off an entity, StartEffect puts the running container in its place and applies the tasks,
 * and a second loop looks for effects to end. Ending goes through EndEffect, which swaps the
 * container for Destroy, so an effect is not revoked twice. Effects with AuraBuffTag are started
 * here like the others, but their end is left to DestroyAuraEffectSystem.
 */
#include "game/battle/combat/effects/declare.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game::Systems {
namespace {

// Takes back what the first tasks of an effect have done, once, and ends it.
template <class TContainer>
void EndEffect(Entity effect, World& world, size_t taskCount = SIZE_MAX) {
  // A copy, because the next line removes the component while its tasks and its target are still
  // needed.
  const TContainer of = effect.Get<TContainer>();
  effect.Remove<TContainer>().template Add<Components::Destroy>();  // also when a task fails below
  if (of.target.IsAlive()) {
    // When StartEffect stopped early, taskCount is the number of tasks it tried. If the second of
    // three refuses, tasks 0 and 1 are revoked and task 2 is not. The one that refused is among
    // them, so Revoke has to cope with an Apply that returned false.
    for (size_t i = 0; i < std::min(taskCount, of.tasks->Count()); ++i)
      of.tasks->Item(i).Revoke(of.target, of.invoker, of.skill, effect, world);
    of.tasks->Reset(of.invoker, of.skill, world);
    of.target.template Get<ActiveEffects>().RemoveEffect(effect);
  }
}

template <class TContainer>
void StartEffect(Entity effect, World& world, TContainer of) {
  // The container goes on first: EndEffect reads it, and ActiveEffects lists an effect only if it
  // has an EffectsContainer. One with a cancel condition has the other container and so is not
  // listed.
  effect.Replace(of);
  if (!of.target.IsAlive()) return EndEffect<TContainer>(effect, world);
  of.tasks->Reset(of.invoker, of.skill, world);
  of.target.template Get<ActiveEffects>().AddEffect(effect);
  size_t applied = 0;
  bool isOn = true;
  while (isOn && applied < of.tasks->Count())
    isOn = of.tasks->Item(applied++).Apply(of.target, of.invoker, of.skill, effect, world);
  // A task can also refuse the whole effect, by marking its entity.
  if (!isOn || effect.Has<Components::Destroy>()) EndEffect<TContainer>(effect, world, applied);
}

// Asks IsAlive first, so the other two questions are put only to an entity that still exists.
bool IsGone(Entity entity) {
  return !entity.IsAlive() || IsDead(entity) || entity.Has<Components::Destroy>();
}

class EffectsSystem final : public System {
 public:
  std::string_view Name() const override { return "EffectsSystem"; }
  void Run() override {
    for (Entity effect : wishes) {
      const CreateEffectsContainer wish = effect.Get<CreateEffectsContainer>();
      effect.Remove<CreateEffectsContainer>();
      // A single-use effect gets no timer even if its wish names a duration. One that is neither
      // single-use nor timed has no timer either, and runs until its target is gone or it is
      // dispelled.
      if (wish.isSingleUse) {
        effect.Add<SingleUseEffectTag>();
      } else if (wish.duration > 0) {
        effect.Get<Timer>().Init(wish.duration, wish.duration, wish.isScalableTime, false);
      }
      const EffectsContainer of{wish.effectTasks, wish.target, wish.invoker, wish.skill};
      TryForSkill(of.skill, [&] { StartEffect(effect, *world, of); });
    }
    for (auto effect : running) {
      const EffectsContainer& of = effect.Get<EffectsContainer>();
      if (!IsOver(effect, of.target)) continue;
      TryForSkill(of.skill, [&] { EndEffect<EffectsContainer>(effect, *world); });
    }
  }

 private:
  // One reason is enough. A used effect ends here, not at the moment of its use, so it still
  // counts until this system runs again.
  static bool IsOver(Entity effect, Entity target) {
    const auto* timer = effect.TryGet<Timer>();
    return !target.IsAlive() || IsDead(target) || (timer && timer->IsCompleted()) ||
           (effect.Has<UsedEffectTag>() && effect.Has<SingleUseEffectTag>()) || effect.Has<DispelEffectTag>();
  }
  Filter<CreateEffectsContainer> wishes;
  // Effects that have ended keep Destroy until their entity goes, so they are left out.
  Filter<EffectsContainer> running{Exclude<Components::Destroy, AuraBuffTag>()};
};

class EffectsWithConditionSystem final : public System {
 public:
  std::string_view Name() const override { return "EffectsWithConditionSystem"; }
  void Run() override {
    for (Entity effect : wishes) {
      const auto wish = effect.Get<CreateEffectsContainerWithCancelCondition>();
      effect.Remove<CreateEffectsContainerWithCancelCondition>();
      TryForSkill(wish.skill, [&] {
        // The conditions are set up for this invoker and skill before the effect starts, since the
        // loop below may ask them soon after.
        wish.conditions->Reset(wish.invoker, wish.skill, *world);
        StartEffect(effect, *world,
                    EffectContainerWithCancelCondition{wish.effectTasks, wish.conditions, wish.target,
                                                       wish.invoker, wish.skill});
      });
    }
    for (Entity effect : running) {
      TryForSkill(effect.Get<EffectContainerWithCancelCondition>().skill, [&] {
        if (IsOver(effect)) EndEffect<EffectContainerWithCancelCondition>(effect, *world);
      });
    }
  }

 private:
  // When all conditions hold together. They are asked about the target.
  bool IsOver(Entity effect) const {
    const auto of = effect.Get<EffectContainerWithCancelCondition>();
    if (!of.target.IsAlive() || IsDead(of.target) || effect.Has<DispelEffectTag>()) return true;
    // std::all_of is true for an empty list, so an effect without conditions ends at its first
    // check.
    return std::all_of(of.conditions->begin(), of.conditions->end(),
                       [&](const auto& condition) { return condition->Check(of.target, of.skill, *world); });
  }
  Filter<CreateEffectsContainerWithCancelCondition> wishes;
  Filter<EffectContainerWithCancelCondition> running{Exclude<Components::Destroy, AuraBuffTag>()};
};

// Auras end with the one who casts them, with their target, and with the battle. It runs just before the
// marked entities go, so that what auras changed outside of the battle is always taken back.
class DestroyAuraEffectSystem final : public System {
 public:
  std::string_view Name() const override { return "DestroyAuraEffectSystem"; }
  void Run() override {
    EndThoseOver(auras);
    EndThoseOver(aurasBelowConditions);
  }

 private:
  template <class TContainer>
  void EndThoseOver(Filter<TContainer, AuraBuffTag>& filter) {
    for (Entity effect : filter) {
      const TContainer& of = effect.Get<TContainer>();
      // An aura that something else marked with Destroy still has its container, which means its
      // tasks were not revoked yet; hence Destroy is a reason to end it here and not to skip it.
      // The skill is handed over as a copy, because EndEffect removes the container that it is
      // read from.
      if (effect.Has<Components::Destroy>() || IsGone(of.invoker) || IsGone(of.target))
        TryForSkill(Entity(of.skill), [&] { EndEffect<TContainer>(effect, *world); });
    }
  }
  Filter<EffectsContainer, AuraBuffTag> auras;
  Filter<EffectContainerWithCancelCondition, AuraBuffTag> aurasBelowConditions;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareEffectSystems() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<EffectsSystem>("EffectsSystem");
  systems.Add<EffectsWithConditionSystem>("EffectsWithConditionSystem");
  systems.Add<DestroyAuraEffectSystem>("DestroyAuraEffectSystem");
}

}  // namespace Tovaru::Game
