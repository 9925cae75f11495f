#pragma once
#include "engine/core/event.h"
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Components {

// What of an entity can leave the battle's speed and go by real time.
class ITimeScale {
 public:
  virtual ~ITimeScale() = default;
  virtual void ApplyTimeScaleOffset(Entity entity, float offset, float deltaTimeRatioByX1) const = 0;
  virtual void ResetTimeScale(Entity entity, float offset, float deltaTimeRatioByX1) const = 0;
};

// On an entity of its own, which belongs to the entity that it acts on.
struct TimeScaleBindData {
  const ITimeScale* timeScale = nullptr;
  Entity entityApply;
};
void BindTimeScale(Entity entity, const ITimeScale& timeScale, World& world);

// On units that can leave the battle's speed.
struct TimeScaleModificator {
  Entity unit;  // goes with all that belongs to it; nobody when only its animations do
};

// The unit's animations run by real time, by this much faster.
struct TimeScaleOffset {
  float offsetPercent = 0;       // a fraction
  float deltaTimeRatioByX1 = 0;  // the battle's speed when it was put on
};

// By how much an entity's animation advances, in a frame of the battle that is this long.
float GetAnimationStep(Entity entity, float scaledSeconds);

// Follows the battle's speed for as long as the offset is on.
struct TimeScaleSwitchListener {
  engine::Subscription subscription;
};

}  // namespace Tovaru::Game::Components
