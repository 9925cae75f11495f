#pragma once
#include <numeric>

#include "game/battle/combat/stats/stats.h"

// Distances on the battle plane, which is x and y.
namespace Tovaru::Game::Components::PositionUtils {

inline float QuadDistanceBetweenTwoPoints(Vec3 a, Vec3 b) { return (a - b).Flat().LengthSquared(); }
inline bool InRange(Vec2 start, Vec2 target, float range) {
  return (start - target).LengthSquared() < range * range;
}
inline bool InRange(float startX, float targetX, float range) { return std::abs(startX - targetX) < range; }
inline float QuadDistanceBetweenTwoPoints(Vec2 a, Vec2 b, Vec2& delta) {
  return (delta = a - b).LengthSquared();
}
inline float DistanceBetweenTwoPoints(Vec2 a, Vec2 b) { return (a - b).Length(); }
inline float DistanceBetweenTwoPoints(Vec2 a, Vec2 b, Vec2& delta) { return (delta = a - b).Length(); }
inline Vec2 CalcDirection(Vec3 a, Vec3 b) { return (a - b).Flat().Normalized(); }  // from b to a
inline Vec2 GetNormalizedMidPosition(std::span<const Vec2> points) {
  return (std::accumulate(points.begin(), points.end(), Vec2()) / 2).Normalized();
}

// The range with what the target's AddRangePercent adds for this skill.
Range GetUpgradeRange(const Range& range, Entity skill, Entity target);

}  // namespace Tovaru::Game::Components::PositionUtils
