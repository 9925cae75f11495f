#pragma once
#include "engine/core/geometry.h"

namespace engine::paths {

struct Body {
  Vec2 position;
  Vec2 velocity;
  float radius = 0;
};

// How one walker gets past the others: each of them forbids half of all velocities, those that would end in a
// collision within the time looked ahead. Taken is the allowed velocity nearest to the wanted one.
class Avoidance {
 public:
  static constexpr size_t kMostOthers = 10;

  explicit Avoidance(const Body& self) : self(self) {}

  // `share` is how much of the way around it the walker makes itself: 1 when the other stands like a rock.
  void PassBy(const Body& other, float share, float secondsAhead);
  Vec2 Choose(Vec2 wanted, float maxSpeed) const;

 private:
  // Allows what lies to the left of a line.
  struct Half {
    Vec2 point;
    Vec2 direction;
    float Violation(Vec2 velocity) const { return Cross(velocity - point, direction); }
  };
  enum class Aim : int32_t { NearestTo, FurthestAlong };

  static bool ChooseOnLine(std::span<const Half> halves, size_t line, Aim aim, Vec2 wanted, float maxSpeed,
                           Vec2& result);
  static size_t ChooseWithin(std::span<const Half> halves, Aim aim, Vec2 wanted, float maxSpeed,
                             Vec2& result);
  static void ChooseLeastBad(std::span<const Half> halves, size_t failed, float maxSpeed, Vec2& result);

  Body self;
  std::array<Half, kMostOthers> halves;
  size_t count = 0;
};

}  // namespace engine::paths
