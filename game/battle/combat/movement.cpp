/*
 * Runs the tasks of a move, keeps a push's length in step with its end point, and registers
 * movement components.
 */
#include "game/battle/combat/movement.h"

#include "game/battle/combat/register.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

void Move::StartProcess(Entity invoker, Entity skill, World& world) const {
  if (!tasks) return;
  const auto running = tasks;
  // Reset comes before the first task runs. After that, the first task to return false ends the
  // move for this call.
  running->Reset(invoker, skill, world);
  for (const auto& task : *running) {
    if (!task->Execute(invoker, skill, world)) return;
  }
}

void Pushed::SetEndPoint(Vec3 point) {
  endPoint = point;
  // Needs startPoint to be set already, as it is dereferenced here.
  distance = Distance(*startPoint, point);
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void RegisterMovement() {
  using namespace Components;
  The<Systems::SystemTable>().AddOneFrame<SkillMovePosition>("SkillMovePosition");
  AddTag<StopMoveTag>("CannotMove");
}

}  // namespace Tovaru::Game
