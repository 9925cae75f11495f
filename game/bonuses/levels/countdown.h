#pragma once
#include "engine/data/json.h"

namespace Tovaru::Game::Blueprints {

// The time of a research or a bonus, in whole seconds of the caller's clock. It is never ticked: all that it
// answers follows from the second at which it ends.
class Countdown {
 public:
  Countdown() = default;
  explicit Countdown(float seconds) : total(int64_t(std::clamp(seconds, 0.0f, kLongest))) {}

  void Start(int64_t now, int32_t percentPassed);
  void Stop() { end.reset(); }

  int64_t Total() const { return total; }
  bool IsStarted() const { return end.has_value(); }
  int64_t TimeLeft(int64_t now) const;  // from the total down to 0, which it also is before the start
  float Percent(int64_t now) const;     // the same as a fraction

  engine::Json Save(int64_t now) const;
  void Load(const engine::Json& node, int64_t now, int64_t secondsAway);

 private:
  static constexpr float kLongest = 1e12f;
  int64_t total = 0;
  std::optional<int64_t> end;
};

}  // namespace Tovaru::Game::Blueprints
