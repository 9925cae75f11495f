#pragma once
#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/units/identity.h"

// For units whose way depends on the castle.
namespace Tovaru::Game::Components {

// Where the first main castle stands. Who has found it remembers it, also when it is gone.
class CastlePlace {
 public:
  std::optional<Vec2> Find(World& world);

 private:
  std::optional<Vec2> found;
};

// Real time, at every speed of the battle. Only in a pause it stands still.
class PausableTime {
 public:
  float Delta() const { return time->ScaledDeltaTime() > 0 ? time->DeltaTime() : 0; }

 private:
  LazyInject<ITimeManager> time;
};

}  // namespace Tovaru::Game::Components
