/*
 * Creates entities tagged by lifetime and names them for the log.
 */
#include "game/battle/ecs/entities.h"

#include "engine/core/format.h"

namespace Tovaru::Game::Components {

Entity CreateEntity(World& world, EntityType type) {
  Entity entity = world.Create();
  if (type == EntityType::Battle) entity.Add<BattleEntity>();
  if (type == EntityType::Const) entity.Add<ConstEntity>();
  return entity;
}

std::string ShortEntityName(Entity entity) {
  // The order matters: id and generation are asked only of an entity that is neither null nor
  // gone.
  if (entity == Entity()) return "Entity-Null";
  if (!entity.IsAlive()) return "Entity-NonAlive";
  return engine::Format("Entity-{0}:{1}", entity.Id(), entity.Generation());
}

}  // namespace Tovaru::Game::Components
