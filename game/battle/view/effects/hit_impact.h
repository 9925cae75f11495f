#pragma once
#include "engine/core/geometry.h"

namespace Tovaru::Game {

namespace Components {
struct HitImpact {     // on a unit that flashes
  float progress = 0;  // 0 is all red, 1 is over
  engine::Vec2 away;   // the direction in which it recoils, or zero
};
}  // namespace Components

void DeclareHitImpact();

}  // namespace Tovaru::Game
