#pragma once

namespace engine {

// The time of frames. Deltas are fixed when a frame begins, so a new time scale counts from the next one.
class Clock {
 public:
  static constexpr float kFixedStep = 0.02f;
  static constexpr float kLongestFrame = 1.0f / 3.0f;  // after a hitch the game goes on from where it was

  float Delta() const { return delta; }                  // scaled seconds of this frame
  float UnscaledDelta() const { return unscaledDelta; }  // never 0
  float WholeDelta() const { return wholeDelta; }        // what really passed, hitches included
  double Time() const { return time; }                   // scaled seconds since the start
  double UnscaledTime() const { return unscaledTime; }
  int64_t Frame() const { return frame; }

  float TimeScale() const { return timeScale; }
  void SetTimeScale(float scale) { timeScale = std::max(0.0f, scale); }

  // The loop's own side: begins a frame, and says how many fixed steps are due in it.
  void BeginFrame(float seconds);
  int TakeFixedSteps();

 private:
  float timeScale = 1;
  float delta = 0;
  float unscaledDelta = kFixedStep;
  float wholeDelta = kFixedStep;
  double time = 0;
  double unscaledTime = 0;
  double fixedDue = 0;
  int64_t frame = 0;
};

// The time of the world outside. Tests set it; then it stands still until it is moved.
class WallClock {
 public:
  int64_t UnixSeconds() const { return UnixMilliseconds() / 1000; }
  int64_t UnixMilliseconds() const;
  // East of Greenwich is positive; summer time counts as it stands at that moment.
  int32_t ZoneOffsetSeconds(int64_t unixSeconds) const;
  int32_t ZoneOffsetSeconds() const { return ZoneOffsetSeconds(UnixSeconds()); }
  double BootSeconds() const;  // since the device started, its sleep included

  void Set(int64_t unixMilliseconds, int32_t zoneOffsetSeconds = 0);
  void SetBoot(double seconds) { boot = seconds; }
  void Advance(double seconds);  // moves what has been set

 private:
  static constexpr int64_t kDevice = std::numeric_limits<int64_t>::min();
  std::atomic<int64_t> unix{kDevice};  // the local servers read it on their own threads
  std::optional<int32_t> zone;
  std::optional<double> boot;
};

}  // namespace engine
