/*
 * Snaps points to the nearest spot on the pathfinder's ground, and draws random ones around a
 * center.
 */
#include "game/battle/combat/movement/ground.h"

#include "engine/core/random.h"

namespace Tovaru::Game::Components {

std::optional<engine::paths::Spot> Ground::FindSpot(Vec3 point) const {
  if (!locations) return std::nullopt;
  return locations->GetPathfinder().Ground().Nearest(point.Flat());
}

Vec3 Ground::Snap(Vec3 point) const {
  const auto spot = FindSpot(point);
  // Without locations or a spot the point comes back unchanged, so callers cannot tell that it was
  // not snapped.
  return spot ? Vec3(spot->point) : point;
}

Vec2 Ground::DrawPoint(Vec2 center, float minRadius, float maxRadius) const {
  auto& random = The<engine::Random>();
  // The radius is drawn evenly, not the area, so points lie denser towards the center.
  const float radius = random.Range(minRadius, maxRadius);
  return At(center, radius, random.Range(0.0f, 2 * engine::kPi));
}

Vec2 Ground::DrawPoint(Vec2 center, float minRadius, float maxRadius, float angle) const {
  return At(center, The<engine::Random>().Range(minRadius, maxRadius), angle);
}

Vec2 Ground::At(Vec2 center, float radius, float angle) const {
  // Snapping comes last and may move the point, so the result can lie outside the radii asked for.
  return Snap(center + Vec2{std::cos(angle), std::sin(angle)} * radius).Flat();
}

}  // namespace Tovaru::Game::Components
