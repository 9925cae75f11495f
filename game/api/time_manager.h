#pragma once
#include "engine/core/event.h"

namespace Tovaru::Game {

// The time of the game. It ticks right before the entity world runs, so all systems of a frame read the same
// values.
class ITimeManager {
 public:
  virtual ~ITimeManager() = default;
  virtual float DeltaTime() const = 0;        // real seconds of this frame
  virtual float ScaledDeltaTime() const = 0;  // the same at the battle's speed; 0 while it is paused
  virtual float TimeScale() const = 0;        // exactly 0 while the battle is paused

  virtual int64_t OfflineTime() const = 0;  // seconds that the player was away before this run

  virtual const engine::Event<float>& OnTick() const = 0;     // the real seconds of a frame or a pause
  virtual const engine::Event<>& OnSecondPassed() const = 0;  // of scaled time; at most one a frame
  // A real second outside of battles; the first one comes as soon as the player is back from one. Rules that
  // go on by themselves there, whichever page he looks at, follow it.
  virtual const engine::Event<>& OnHubSecond() const = 0;

  virtual void SetTimeScaleOffset(float offset, bool isScaledByTimeScale) = 0;

  // Raised on the second tick after a change of speed, when the frame's times follow it. With the real
  // seconds.
  virtual const engine::Event<float>& OnTimeScaleChangedAsync() const = 0;
};

}  // namespace Tovaru::Game
