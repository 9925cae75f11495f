/*
 * Plays the part of a unit's view with numbers alone. An animation is a type, a clock that Advance
 * moves on and a repeat count, while walking, stopping and heading are left to the agent.
 */
#include "game/battle/view/headless_unit.h"

#include "game/battle/combat/units/identity.h"

namespace Tovaru::Game {

void HeadlessUnit::Advance(float seconds) {
  animationTime += seconds * speed;
  // A finished attack goes back to idle by itself; another animation stays until the next
  // PlayAnimation.
  if (animation == AnimationType::Attack && HasPlayed())
    PlayAnimation(AnimationType::Idle, 1, 1, false, true, true);
}

void HeadlessUnit::PlayAnimation(AnimationType type, int32_t repeats, float timeScale, bool, bool, bool) {
  animation = type;
  animationTime = 0;
  // Zero or negative repeats count as one, and a time scale that is not above zero as 1, so the
  // clock cannot stand still or run back.
  repeatCount = std::max(repeats, 1);
  speed = timeScale > 0 ? timeScale : 1;
}

void HeadlessUnit::SetMoveState(bool canMove) {
  agent.canMove = canMove;
  if (!canMove) agent.Teleport(agent.Position());
}

void HeadlessUnit::SetTargetPosition(std::optional<Vec3> point) {
  // No point means its own position, so the unit has nowhere left to go. A destination that has
  // not really changed is not given to the agent again.
  const Vec2 destination = point ? point->Flat() : agent.Position();
  if (Distance(destination, agent.Destination()) >= 1e-5f) agent.GoTo(destination);
}

void HeadlessUnit::Place(Vec3 position) {
  if (agent.canMove) {
    agent.Place(position.Flat());
  } else {
    agent.Teleport(position.Flat());
  }
}

void HeadlessUnit::SetDeathState(bool isDead) {
  // Death goes one way: false does not give back speed, avoidance or layer.
  if (!isDead) return;
  SetMoveState(false);
  agent.speed = 0;
  agent.avoids = 0;
  agent.layer = 0;
}

float HeadlessUnit::Rotation() const {
  const Vec2 facing = Facing();
  // Zero is along +y and the angle grows counterclockwise: facing (1, 0) gives atan2(-1, 0), which
  // is -90 degrees.
  return std::atan2(-facing.x, facing.y) / engine::kDegrees;
}

Vec2 HeadlessUnit::Facing() const {
  // Only a unit that stands still turns to its target. One that moves, has no target with a
  // position, or stands right on it keeps the agent's heading.
  const auto* place = target && !agent.canMove ? target->TryGet<Components::Position>() : nullptr;
  const Vec2 way = place ? (place->value.Flat() - agent.Position()).Normalized() : Vec2();
  return way == Vec2() ? agent.Heading() : way;
}

}  // namespace Tovaru::Game
