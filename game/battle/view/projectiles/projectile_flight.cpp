/*
 * Works out a projectile's flight anew in each UpdatePosition: it reads where the target is and
 * how fast it moves, chooses an arc or a straight line, and places the projectile on it by its
 * age. Either way leaves its result in velocity and maxAge, and the position follows from those
 * and the start, not from the last position. Speed, launch angle and start therefore have to be
 * set before the update.
 */
#include "game/battle/view/projectiles/projectile_flight.h"

#include "game/battle/combat/projectiles/ballistics.h"
#include "game/battle/combat/units/view.h"

namespace Tovaru::Game {

using namespace Components::BallisticUtils;
using Components::BallisticArcHeight;

namespace {
constexpr int32_t kPasses = 2;  // in which the aim is led to where the target will be
}

void ProjectileFlight::SetTarget(Entity next) {
  target = next;
  hasTarget = true;
  // Once true it stays so, even if a later target is not alive.
  isEntityTarget |= target.IsAlive();
  if (const auto* unit = target.TryGet<Components::UnitController>()) {
    targetMove = unit->move;
    targetView = unit->view;
  }
  LookAtTarget();
}

// Who has gone is still shot at where it was last; its view may be somebody else's by now.
void ProjectileFlight::LookAtTarget() {
  if (!target.IsAlive()) return;
  if (targetView) aim = targetView->HitPosition();
  if (targetMove) targetVelocity = targetMove->Velocity();
}

void ProjectileFlight::UpdatePosition() {
  const float seconds = time->ScaledDeltaTime();
  LookAtTarget();
  const Vec3 step = targetVelocity * seconds;
  const bool isArc = launchAngle != 0 && FlyInArc(step);
  if (!isArc) FlyStraight(step);
  age += seconds * speedMod;
  const float flown = std::min(age, maxAge);
  pull = isArc ? Vec3{0, -kGravity, 0} : velocity.Normalized() * acceleration;
  // With velocity 10 and pull 4 along one axis, 2 seconds give 10 * 2 + 4 * 2 = 28. Past maxAge
  // the time flown no longer grows.
  position = start + velocity * flown + pull * (flown * flown / 2);
}

void ProjectileFlight::FlyStraight(Vec3 step) {
  const Vec3 point = CalculateLinearLeadingTargetPoint(kPasses, start, aim, step, speed, acceleration);
  maxAge = CalculateLinearFlightTime(start, point, speed, acceleration);
  velocity = CalculateLinearFireVector(start, point, speed);
}

bool ProjectileFlight::FlyInArc(Vec3 step) {
  Vec3 point = CalculateBallisticLeadingTargetPointWithAngle(kPasses, start, aim, step, launchAngle);
  velocity = CalculateBallisticFireVectorFromAngle(start, point, launchAngle);
  // A zero vector means no shot at the given angle; the low arc at the set speed is tried next.
  if (velocity != Vec3()) {
    maxAge = CalculateBallisticFlightTime(start, point, velocity.Length(), launchAngle);
    return true;
  }
  constexpr auto kArc = BallisticArcHeight::UseLow;
  point = CalculateBallisticLeadingTargetPointWithSpeed(kArc, kPasses, start, aim, step, speed);
  velocity = CalculateBallisticFireVectorFromVelocity(kArc, start, point, speed);
  const float angle = CalculateBallisticFireAngle(start, point, speed, kArc);
  maxAge = CalculateBallisticFlightTime(start, point, speed, angle);
  return velocity != Vec3() && !std::isnan(maxAge);
}

void ProjectileFlight::SetPositionWithAge(Vec3 point, float progress) {
  // On a way of length 1 the age is the progress itself: 0.25 is a quarter, 1 is reached.
  maxAge = 1;
  age = progress;
  position = point;
}

}  // namespace Tovaru::Game
