/*
 * Ties a time scale to an entity through a separate binding entity.
 */
#include "game/battle/combat/time_scale.h"

#include "game/battle/combat/register.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Components {

// The binding keeps a pointer to timeScale, so that object must outlive it.
void BindTimeScale(Entity entity, const ITimeScale& timeScale, World& world) {
  Entity binding = CreateEntity(world, EntityType::Battle).Replace(TimeScaleBindData{&timeScale, entity});
  entity.Get<RelatedEntities>().Add(binding);
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void RegisterTimeScale() {}

}  // namespace Tovaru::Game
