#pragma once

namespace Tovaru::Game {

namespace Components {
struct HitImpact {     // on a unit that flashes
  float progress = 0;  // 0 is all red, 1 is over
};
}  // namespace Components

void DeclareHitImpact();

}  // namespace Tovaru::Game
