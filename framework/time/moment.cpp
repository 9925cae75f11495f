#include "framework/time/moment.h"

#include "framework/time/time_module.h"

using Tovaru::Chronometer::Moment;

void engine::Codec<Moment>::Read(const Json& json, Moment& moment, Reading& reading) {
  constexpr int64_t kUnixTimes = 1'000'000'000;  // no game has been played for thirty years
  Codec<int64_t>::Read(json, moment.totalTime, reading);
  moment = std::max<int64_t>(moment, -kUnixTimes);  // so that it can be subtracted
  if (moment < kUnixTimes) return;
  const auto& clock = The<Tovaru::Chronometer::TimeModule>();
  moment = clock.TotalTime() + std::min<int64_t>(0, moment - clock.ActualTime());
}
