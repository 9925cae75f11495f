#include "engine/paths/avoidance.h"

namespace engine::paths {

namespace {

constexpr float kSecondsToPart = 0.25f;  // in which two that overlap are to be apart again
constexpr float kParallel = 1e-5f;

Vec2 TurnRight(Vec2 v) { return {v.y, -v.x}; }

}  // namespace

void Avoidance::PassBy(const Body& other, float share, float secondsAhead) {
  if (count == halves.size()) return;
  const Vec2 between = other.position - self.position;
  const Vec2 approach = self.velocity - other.velocity;
  const float contact = self.radius + other.radius;
  const float distanceSquared = between.LengthSquared();
  const bool isApart = distanceSquared > contact * contact;

  // Approaches that collide in time form a cone with a round tip. `change` is the shortest way out of it.
  Vec2 direction, change;
  const float seconds = isApart ? secondsAhead : kSecondsToPart;
  const Vec2 fromTip = approach - between / seconds;
  const float along = Dot(fromTip, between);
  if (!isApart || (along < 0 && along * along > contact * contact * fromTip.LengthSquared())) {
    const float length = fromTip.Length();
    const Vec2 out = length > kParallel ? fromTip / length : Vec2{1, 0};
    direction = TurnRight(out);
    change = out * (contact / seconds - length);
  } else {
    const float side = std::sqrt(distanceSquared - contact * contact);
    const bool passesLeft = Cross(between, fromTip) > 0;
    direction = passesLeft
                    ? Vec2{between.x * side - between.y * contact, between.x * contact + between.y * side}
                    : -Vec2{between.x * side + between.y * contact, between.y * side - between.x * contact};
    direction = direction / distanceSquared;
    change = direction * Dot(approach, direction) - approach;
  }
  halves[count++] = {self.velocity + change * share, direction};
}

Vec2 Avoidance::Choose(Vec2 wanted, float maxSpeed) const {
  const std::span<const Half> all(halves.data(), count);
  Vec2 result;
  const size_t failed = ChooseWithin(all, Aim::NearestTo, wanted, maxSpeed, result);
  if (failed < count) ChooseLeastBad(all, failed, maxSpeed, result);
  return result;
}

// The best velocity on one line that the halves before it allow. False when there is none.
bool Avoidance::ChooseOnLine(std::span<const Half> halves, size_t line, Aim aim, Vec2 wanted, float maxSpeed,
                             Vec2& result) {
  const auto [point, direction] = halves[line];
  const float middle = Dot(point, direction);
  const float reach = middle * middle + maxSpeed * maxSpeed - point.LengthSquared();
  if (reach < 0) return false;
  float from = -middle - std::sqrt(reach), to = -middle + std::sqrt(reach);
  for (const Half& other : halves.first(line)) {
    const float turn = Cross(direction, other.direction);
    const float outside = Cross(other.direction, point - other.point);
    if (std::abs(turn) <= kParallel) {
      if (outside < 0) return false;
      continue;
    }
    const float crossing = outside / turn;
    if (turn >= 0)
      to = std::min(to, crossing);
    else
      from = std::max(from, crossing);
    if (from > to) return false;
  }
  const float best = aim == Aim::NearestTo        ? std::clamp(Dot(direction, wanted - point), from, to)
                     : Dot(direction, wanted) > 0 ? to
                                                  : from;
  result = point + direction * best;
  return true;
}

// Returns the first half that cannot be kept together with those before it, or the number of halves.
size_t Avoidance::ChooseWithin(std::span<const Half> halves, Aim aim, Vec2 wanted, float maxSpeed,
                               Vec2& result) {
  const float length = wanted.Length();
  result = aim == Aim::FurthestAlong || length > maxSpeed ? wanted.Normalized() * maxSpeed : wanted;
  for (size_t i = 0; i < halves.size(); ++i) {
    if (halves[i].Violation(result) <= 0) continue;
    const Vec2 before = result;
    if (!ChooseOnLine(halves, i, aim, wanted, maxSpeed, result)) {
      result = before;
      return i;
    }
  }
  return halves.size();
}

// In a throng no velocity pleases everybody: takes the one that goes least against anybody.
void Avoidance::ChooseLeastBad(std::span<const Half> halves, size_t failed, float maxSpeed, Vec2& result) {
  float worst = 0;
  for (size_t i = failed; i < halves.size(); ++i) {
    if (halves[i].Violation(result) <= worst) continue;
    std::array<Half, kMostOthers> equals;  // lines on which half i and an earlier one are violated equally
    size_t count = 0;
    for (const Half& other : halves.first(i)) {
      const float turn = Cross(halves[i].direction, other.direction);
      Vec2 point;
      if (std::abs(turn) <= kParallel) {
        if (Dot(halves[i].direction, other.direction) > 0) continue;
        point = (halves[i].point + other.point) * 0.5f;
      } else {
        point = halves[i].point +
                halves[i].direction * (Cross(other.direction, halves[i].point - other.point) / turn);
      }
      equals[count++] = {point, (other.direction - halves[i].direction).Normalized()};
    }
    const Vec2 before = result;
    const Vec2 inward = -TurnRight(halves[i].direction);
    if (ChooseWithin({equals.data(), count}, Aim::FurthestAlong, inward, maxSpeed, result) < count)
      result = before;
    worst = halves[i].Violation(result);
  }
}

}  // namespace engine::paths
