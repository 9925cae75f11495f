#pragma once
#include "foundation/base/di.h"
#include "game/api/battle.h"

namespace Tovaru::Game::Components {

// The ground of the location that is shown. Systems and tasks hold one as a member.
class Ground {
 public:
  std::optional<engine::paths::Spot> FindSpot(Vec3 point) const;  // the nearest one; none without any ground
  Vec3 Snap(Vec3 point) const;  // to where one can walk; the point itself without any ground

  // A walkable place in a ring, its radius drawn evenly; the angle too, unless it is given, in radians.
  Vec2 DrawPoint(Vec2 center, float minRadius, float maxRadius) const;
  Vec2 DrawPoint(Vec2 center, float minRadius, float maxRadius, float angle) const;

 private:
  Vec2 At(Vec2 center, float radius, float angle) const;
  LazyInject<ILocationsController> locations;
};

}  // namespace Tovaru::Game::Components
