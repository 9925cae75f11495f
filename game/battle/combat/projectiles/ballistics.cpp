/*
 * Works out how a shot must leave to reach a point, how long it flies, and where to aim at a
 * moving target. Leading a target repeats the same two steps: find the flight time to the present
 * guess, then move the guess by the target's velocity over that time. Failures travel as NaN
 * angles or zero vectors, which the calling functions test for. The functions keep no state.
 */
#include "game/battle/combat/projectiles/ballistics.h"

namespace Tovaru::Game::Components::BallisticUtils {

namespace {

constexpr Vec3 kUp{0, 1, 0};

// Distances along the ground leave out the height, which the arc formulas treat apart.
Vec3 Sideways(Vec3 way) { return {way.x, 0, way.z}; }
float DistanceSideways(Vec3 from, Vec3 to) { return Sideways(to - from).Length(); }

Vec3 Launch(Vec3 direction, float degrees, float speed) {
  const float angle = degrees * engine::kDegrees;
  return (direction * std::cos(angle) + kUp * std::sin(angle)) * speed;
}

// The Use values return their own arc even when it is NaN; the Prefer values then fall back on the
// other one.
float Choose(BallisticArcHeight arc, float high, float low) {
  if (arc == BallisticArcHeight::UseLow) return low;
  if (arc == BallisticArcHeight::PreferHigh) return std::isnan(high) ? low : high;
  if (arc == BallisticArcHeight::PreferLow) return std::isnan(low) ? high : low;
  return high;
}

}  // namespace

Vec3 CalculateLinearFireVector(Vec3 from, Vec3 to, float speed) {
  return (to - from).Normalized() * std::max(speed, kMinSpeed);
}

float CalculateLinearFlightTime(Vec3 from, Vec3 to, float speed, float acceleration) {
  const float way = Distance(from, to);
  const float start = std::max(speed, kMinSpeed);
  // The end speed follows from v² = u² + 2as, and the time is the way over the mean speed. From
  // speed 4 with acceleration 1 over 10 units it ends at 6 and takes 20 / 10 = 2 seconds. The
  // clamp keeps strong braking from giving the root of a negative number.
  const float end = std::sqrt(std::max(start * start + 2 * acceleration * way, 0.0f));
  return 2 * way / (end + start);
}

Vec3 CalculateLinearLeadingTargetPoint(int32_t passes, Vec3 from, Vec3 to, Vec3 velocity, float speed,
                                       float acceleration) {
  Vec3 point = to;
  // A target 10 away that flees at 1 from a shot of speed 10 is aimed at 11 after one pass and at
  // 11.1 after two. Without passes the point stays at the target.
  for (int32_t i = 0; i < passes; ++i)
    point = to + velocity * CalculateLinearFlightTime(from, point, speed, acceleration);
  return point;
}

Vec3 CalculateBallisticFireVectorFromAngle(Vec3 from, Vec3 to, float angle, float gravity) {
  const float sine = std::sin(angle * engine::kDegrees);
  const float cosine = std::cos(angle * engine::kDegrees);
  const float way = DistanceSideways(from, to);
  const float reach = 2 * way * sine + 2 * (from.y - to.y) * cosine;
  // Below 90 degrees, reach is positive when the line of fire passes above the target. The negated
  // test also catches NaN, and way is a divisor below.
  if (!(reach > 0) || way == 0) return {};
  const float speed = std::sqrt(gravity) * way * std::sqrt(1 / cosine) / std::sqrt(reach);
  return Launch(Sideways(to - from) / way, angle, speed);
}

Vec3 CalculateBallisticFireVectorFromVelocity(BallisticArcHeight arc, Vec3 from, Vec3 to, float speed,
                                              float gravity) {
  const float angle = CalculateBallisticFireAngle(from, to, speed, arc, gravity);
  if (std::isnan(angle)) return {};
  const float way = DistanceSideways(from, to);
  // Straight up or down there is no level direction to divide out, so a fixed one stands in.
  return Launch(way > 0 ? Sideways(to - from) / way : Vec3{0, 0, 1}, angle, speed);
}

float CalculateBallisticFireAngle(Vec3 from, Vec3 to, float speed, BallisticArcHeight arc, float gravity) {
  const float way = DistanceSideways(from, to);
  const float rise = to.y - from.y;
  // The formulas below divide by way, so a target straight above or below is answered here.
  if (way < 8 * std::numeric_limits<float>::denorm_min()) {
    const bool isHigh = arc == BallisticArcHeight::UseHigh || arc == BallisticArcHeight::PreferHigh;
    if (isHigh || rise > 0) return 90;
    if (rise < 0) return -90;
  }
  const float power = speed * speed;
  // The root is NaN when the speed is too low, and that passes through to the caller. With speed
  // 10, gravity 10 and a level target 10 away it is 0, and both arcs meet at 45 degrees.
  const float root = std::sqrt(power * power - gravity * (gravity * way * way + 2 * rise * power));
  const float high = std::atan((power + root) / (gravity * way));
  const float low = std::atan((power - root) / (gravity * way));
  return Choose(arc, high, low) / engine::kDegrees;
}

float CalculateBallisticFlightTime(Vec3 from, Vec3 to, float speed, float angle, float gravity) {
  const float rising = speed * std::sin(angle * engine::kDegrees);
  // The shot passes the target's height twice, rising and falling. With a rise of 10, gravity 10
  // and a target 3.2 higher that is at 0.4 and 1.6 seconds; the one whose level travel ends nearer
  // the target counts.
  const float root = std::sqrt(2 * gravity * (from.y - to.y) + rising * rising);
  const float first = (rising - root) / gravity;
  const float second = (rising + root) / gravity;
  if (!(first > 0)) return second;
  const float way = DistanceSideways(from, to);
  const float pace = speed * std::cos(angle * engine::kDegrees);
  return std::abs(pace * first - way) < std::abs(pace * second - way) ? first : second;
}

Vec3 CalculateBallisticLeadingTargetPointWithSpeed(BallisticArcHeight arc, int32_t passes, Vec3 from, Vec3 to,
                                                   Vec3 velocity, float speed, float gravity) {
  Vec3 point = to;
  // A single pass does not lead at all; an unreachable guess gives up and returns the target's own
  // place.
  for (int32_t i = 0; passes > 1 && i < passes; ++i) {
    const float angle = CalculateBallisticFireAngle(from, point, speed, arc, gravity);
    const float time = CalculateBallisticFlightTime(from, point, speed, angle, gravity);
    if (std::isnan(angle) || std::isnan(time)) return to;
    point = to + velocity * time;
  }
  return point;
}

Vec3 CalculateBallisticLeadingTargetPointWithAngle(int32_t passes, Vec3 from, Vec3 to, Vec3 velocity,
                                                   float angle, float gravity) {
  Vec3 point = to;
  for (int32_t i = 0; passes > 1 && i < passes; ++i) {
    // Here the angle is fixed, so each pass solves for the speed instead.
    const float speed = CalculateBallisticFireVectorFromAngle(from, point, angle, gravity).Length();
    const float time = CalculateBallisticFlightTime(from, point, speed, angle, gravity);
    if (std::isnan(speed) || std::isnan(time)) return to;
    point = to + velocity * time;
  }
  return point;
}

Vec2 GetRadiusPoint(Vec2 center, float radius, float radians) {
  return center + Vec2{std::cos(radians), std::sin(radians)} * radius;
}

Vec2 GetRadiusMovePoint(Vec2 center, Vec2 point, float radius, float degrees) {
  // Both angles are added in degrees before the conversion. From (2, 0) around the origin, radius
  // 2 and 90 degrees give (0, 2).
  return GetRadiusPoint(center, radius, (degrees + GetVectorsAngle(center, point)) * engine::kDegrees);
}

float GetVectorsAngle(Vec2 center, Vec2 point) {
  const Vec2 way = point - center;
  const float length = way.Length();
  if (length < 1e-15f) return 0;
  // Rounding can push the quotient just past 1, where acos is NaN. acos covers 0 to 180, so the
  // sign comes from y.
  const float angle = std::acos(std::clamp(way.x / length, -1.0f, 1.0f)) / engine::kDegrees;
  return way.y < 0 ? -angle : angle;
}

}  // namespace Tovaru::Game::Components::BallisticUtils
