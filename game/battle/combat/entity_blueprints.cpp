/*
 * Tells whether all destroy conditions hold, stopping at the first that fails; an empty list
 * counts as fulfilled.
 */
#include "game/battle/combat/entity_blueprints.h"

namespace Tovaru::Game::Components {

bool DestroyCondition::StartProcess(Entity invoker, Entity skill, World& world) const {
  const auto running = tasks;
  return std::all_of(running->begin(), running->end(),
                     [&](const auto& condition) { return condition->Check(invoker, skill, world); });
}

}  // namespace Tovaru::Game::Components
