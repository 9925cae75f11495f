#pragma once
#include "game/battle/combat/damage.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Systems {

// Carries out the requests of this frame, and leaves records of who changed whose health.
class ChangeHealthSystem final : public System {
 public:
  std::string_view Name() const override { return "ChangeHealthSystem"; }
  void Run() override;

 private:
  void Change(Entity invoker, const ChangeHealthData& entry) const;
  Filter<Invoker, CreateChangeHealth> requests{Exclude<Components::Destroy, DeadTag>()};
};

}  // namespace Tovaru::Game::Systems
