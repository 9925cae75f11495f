#include "engine/core/clock.h"

#include <chrono>
#include <ctime>

namespace engine {

void Clock::BeginFrame(float seconds) {
  ++frame;
  wholeDelta = std::max(seconds, 0.0f);
  unscaledDelta = std::clamp(seconds, 1e-5f, kLongestFrame);
  delta = unscaledDelta * timeScale;
  unscaledTime += unscaledDelta;
  time += delta;
  fixedDue += delta;
}

int Clock::TakeFixedSteps() {
  // A hair more than the sum, or rounding would now and then delay a step by a frame.
  int steps = int((fixedDue + 1e-6) / kFixedStep);
  fixedDue -= steps * double(kFixedStep);
  return steps;
}

int64_t WallClock::UnixMilliseconds() const {
  if (const int64_t set = unix; set != kDevice) return set;
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int32_t WallClock::ZoneOffsetSeconds(int64_t unixSeconds) const {
  if (zone) return *zone;
  std::time_t moment = unixSeconds;
  std::tm local{};
  tzset();  // the player may have travelled since the last time
  localtime_r(&moment, &local);
  return int32_t(local.tm_gmtoff);
}

double WallClock::BootSeconds() const {
  if (boot) return *boot;
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

void WallClock::Set(int64_t unixMilliseconds, int32_t zoneOffsetSeconds) {
  unix = unixMilliseconds;
  zone = zoneOffsetSeconds;
}

void WallClock::Advance(double seconds) {
  if (unix != kDevice) unix += int64_t(std::llround(seconds * 1000));
  if (boot) *boot += seconds;
}

}  // namespace engine
