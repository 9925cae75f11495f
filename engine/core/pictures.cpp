#include "engine/core/pictures.h"

#include "engine/core/clock.h"
#include "engine/core/context.h"

namespace engine {

void Pictures::Begin(float seconds) {
  constexpr float kTolerance = 1 / 3.0f;  // no screen is quite punctual
  constexpr float kMost = 8;              // or a device that cannot keep up would fall ever further behind
  const bool isHitch = seconds > Clock::kLongestFrame;  // most of it is passed over
  const float wanted = usualDelta > 0 && !isHitch ? seconds * The<Clock>().TimeScale() / usualDelta : 1;
  frames = left = int(std::clamp(std::ceil(wanted - kTolerance), 1.0f, kMost));
  length = seconds / float(frames);
}

float Pictures::TakeFrame() {
  --left;
  return length;
}

}  // namespace engine
