#pragma once
#include "game/api/names.h"

namespace Tovaru::Game::Components {

// Tells whether an entity outlives the battle.
enum class EntityType : int32_t { Const = 0, Battle = 1 };
struct ConstEntity {};   // bonuses, laboratories and what belongs to them
struct BattleEntity {};  // units, skills, projectiles, effects: gone when the battle is cleared

struct DeadTag {};  // its health ran out; it stays until its body is removed

Entity CreateEntity(World& world, EntityType type);

inline bool IsDead(Entity entity) { return entity.Has<DeadTag>(); }

// Gives one entity the component of another, if that has it.
template <class T>
void CopyIfAny(Entity from, Entity to) {
  if (const T* value = from.TryGet<T>()) to.Replace(T(*value));
}

// For the log: "Entity-12:3", "Entity-Null" or "Entity-NonAlive".
std::string ShortEntityName(Entity entity);

}  // namespace Tovaru::Game::Components
