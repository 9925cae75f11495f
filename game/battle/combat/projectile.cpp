/*
 * Maps the circling directions to their names, lets an effect overwrite one part of a Rebound, and
 * registers ProjectileSpawnPosition as a one-frame component.
 */
#include "game/battle/combat/projectile.h"

#include "game/battle/combat/register.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

engine::NameTable<CircleMovingType> EnumNames(CircleMovingType) {
  return {{"Left", CircleMovingType::Left}, {"Right", CircleMovingType::Right}};
}

// The type held in data picks the field; data of another type changes nothing.
void Rebound::ApplyEffect(const EffectData& data) {
  if (const auto* chance = std::any_cast<Chance>(&data)) originChance = *chance;
  if (const auto* range = std::any_cast<Range>(&data)) originRange = *range;
  if (const auto* count = std::any_cast<int32_t>(&data)) originCount = *count;
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void RegisterProjectiles() {
  The<Systems::SystemTable>().AddOneFrame<Components::ProjectileSpawnPosition>("ProjectileSpawnPosition");
}

}  // namespace Tovaru::Game
