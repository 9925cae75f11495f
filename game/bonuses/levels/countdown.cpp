/*
 * Derives every answer from one optional end second and the time passed in, so starting and
 * loading just set that end.
 */
#include "game/bonuses/levels/countdown.h"

namespace Tovaru::Game::Blueprints {

void Countdown::Start(int64_t now, int32_t percentPassed) {
  // Multiplies before dividing to keep whole seconds: 3600 with 25 percent passed leaves 2700.
  end = now + total * (100 - std::clamp(percentPassed, 0, 100)) / 100;
}

int64_t Countdown::TimeLeft(int64_t now) const { return end ? std::clamp<int64_t>(*end - now, 0, total) : 0; }

float Countdown::Percent(int64_t now) const { return total > 0 ? float(TimeLeft(now)) / float(total) : 0; }

engine::Json Countdown::Save(int64_t now) const {
  // Only a percent above 0 tells that it was started, so one that is over keeps a trace.
  constexpr float kTrace = 1e-6f;
  return engine::Json::Object(
      {{"percent", end ? std::max(Percent(now), kTrace) : 0}, {"timeLeft", TimeLeft(now)}});
}

void Countdown::Load(const engine::Json& node, int64_t now, int64_t secondsAway) {
  Stop();
  if (!(node["percent"].AsFloat() > 0)) return;
  const int64_t saved = std::max<int64_t>(node["timeLeft"].AsLong(total), 0);
  // 600 saved and 300 away leave 300. Longer absences leave 0, still started, so its end gets
  // noticed.
  end = now + std::clamp<int64_t>(saved - std::max<int64_t>(secondsAway, 0), 0, total);
}

}  // namespace Tovaru::Game::Blueprints
