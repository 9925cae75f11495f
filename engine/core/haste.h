#pragma once
#include "engine/core/clock.h"
#include "engine/core/context.h"

namespace engine {

// Asked for in each frame in which a loading screen hides everything, and only the work behind it counts.
// Such a frame does not wait for its time to come, and few of them are drawn.
class Haste {
 public:
  void Ask() { frame = The<Clock>().Frame(); }
  bool IsAsked() const { return frame == The<Clock>().Frame(); }

 private:
  int64_t frame = -1;
};

}  // namespace engine
