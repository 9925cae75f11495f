#pragma once

namespace engine {

// Whether the screen may go dark while the player only watches. The window puts the desktop's own in this
// one's place.
class ScreenSleep {
 public:
  virtual ~ScreenSleep() = default;
  virtual void Prevent(bool /*on*/) {}
};

}  // namespace engine
