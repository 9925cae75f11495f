#include "game/battle/view/headless_unit.h"

namespace Tovaru::Game {

void HeadlessUnit::Advance(float seconds) {
  animationTime += seconds * speed;
  if (animation == AnimationType::Attack && HasPlayed())
    PlayAnimation(AnimationType::Idle, 1, 1, false, true, true);
}

void HeadlessUnit::PlayAnimation(AnimationType type, int32_t repeats, float timeScale, bool, bool, bool) {
  animation = type;
  animationTime = 0;
  repeatCount = std::max(repeats, 1);
  speed = timeScale > 0 ? timeScale : 1;
}

void HeadlessUnit::SetMoveState(bool canMove) {
  agent.canMove = canMove;
  if (!canMove) agent.Teleport(agent.Position());
}

void HeadlessUnit::SetTargetPosition(std::optional<Vec3> point) {
  const Vec2 destination = point ? point->Flat() : agent.Position();
  if (Distance(destination, agent.Destination()) >= 1e-5f) agent.GoTo(destination);
}

void HeadlessUnit::SetDeathState(bool isDead) {
  if (!isDead) return;
  SetMoveState(false);
  agent.speed = 0;
  agent.avoids = 0;
  agent.layer = 0;
}

float HeadlessUnit::Rotation() const {
  const Vec2 heading = agent.Heading();
  return std::atan2(-heading.x, heading.y) / engine::kDegrees;
}

}  // namespace Tovaru::Game
