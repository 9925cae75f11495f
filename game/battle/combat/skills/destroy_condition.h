#pragma once
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Components {

// Decides when something that a skill has made has done its job: when all conditions hold, at once without
// any.
struct DestroyCondition {
  bool StartProcess(Entity invoker, Entity skill, World& world) const;
  std::shared_ptr<ConditionTasksContainer> tasks;
};

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

class DestroyConditionSystem final : public System {
 public:
  std::string_view Name() const override { return "DestroyConditionSystem"; }
  void Run() override;

 private:
  Filter<DestroyCondition, Skills> owners{Exclude<Components::Destroy>()};
  Filter<DestroyCondition, Invoker, Skill> skills{Exclude<Components::Destroy>()};
};

}  // namespace Tovaru::Game::Systems
