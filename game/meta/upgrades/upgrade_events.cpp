/*
 * Posts upgrades into the battle world, each on a fresh entity; without a game controller the
 * entity is empty, and PostUpgradeEvent returns it with nothing added.
 */
#include "game/meta/upgrades/upgrade_events.h"

#include "foundation/base/di.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

Entity PostBattleEntity() {
  auto* game = FindThe<Systems::IGameController>();
  return game ? CreateEntity(game->GetWorld(), EntityType::Battle) : Entity();
}

Entity PostUpgradeEvent(const UnitPropertyKey& key, float value) {
  const Entity event = PostBattleEntity();
  if (event.IsAlive()) event.Add<PlayerTag>().Replace(UpgradeEvent{key, value});
  return event;
}

}  // namespace Tovaru::Game::Components
