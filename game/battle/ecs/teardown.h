#pragma once
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Components {

// Who wants an entity gone adds this. It and all that is related to it are destroyed at the end of the frame.
struct Destroy {};

// The entities that must not outlive this one: a unit's skills, a skill's timers.
struct RelatedEntities {
  void Add(Entity entity);     // once
  void Remove(Entity entity);  // and forgets those that are gone
  std::vector<Entity> entities;
};

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

// Marks what is related to an entity that goes, and what is related to that.
class RelatedEntitiesSystem final : public System {
 public:
  std::string_view Name() const override { return "RelatedEntitiesSystem"; }
  void Run() override;

 private:
  Filter<RelatedEntities, Destroy> owners;
};

class DestroySystem final : public System {
 public:
  std::string_view Name() const override { return "DestroySystem"; }
  void Run() override;

 private:
  Filter<Destroy> marked;
};

}  // namespace Tovaru::Game::Systems
