/*
 * Asks, each time the system runs, the conditions of whatever carries a DestroyCondition, and
 * marks it with Destroy once they hold. Owners with Skills are asked together with their base
 * skill, skills together with their invoker.
 */
#include "game/battle/combat/skills/destroy_condition.h"

#include "game/battle/combat/skills/declare.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

bool DestroyCondition::StartProcess(Entity invoker, Entity skill, World& world) const {
  // The copied pointer keeps the container alive if a condition replaces the component during the
  // walk.
  const auto running = tasks;
  return !running || std::all_of(running->begin(), running->end(), [&](const auto& condition) {
    return condition->Check(invoker, skill, world);
  });
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

void DestroyConditionSystem::Run() {
  for (auto owner : owners) {
    const Entity skill = owner.Get<Skills>().BaseSkill();
    // A condition that throws leaves its owner unmarked, so it is asked again next time.
    TryForSkill(skill, [&] {
      if (owner.Get<DestroyCondition>().StartProcess(owner, skill, *world)) owner.Add<Components::Destroy>();
    });
  }
  for (auto skill : skills) {
    const Entity invoker = skill.Get<Invoker>().entity;
    TryForSkill(skill, [&] {
      if (skill.Get<DestroyCondition>().StartProcess(invoker, skill, *world))
        skill.Add<Components::Destroy>();
    });
  }
}

}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareDestroyCondition() {
  The<Systems::SystemTable>().Add<Systems::DestroyConditionSystem>("DestroyConditionSystem");
}

}  // namespace Tovaru::Game
