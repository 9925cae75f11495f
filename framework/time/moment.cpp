#include "framework/time/moment.h"

#include "framework/time/time_module.h"

using engine::Json;
using Tovaru::Chronometer::Moment;

namespace {

constexpr const char* kTotal = "total";

// The oldest have Unix seconds there, of a clock that may have run ahead. What they put into the future
// counts as now.
int64_t FromOlderSave(int64_t number) {
  constexpr int64_t kUnixTimes = 1'000'000'000;
  const auto& clock = engine::The<Tovaru::Chronometer::TimeModule>();
  if (number < kUnixTimes || clock.TotalTime() >= kUnixTimes) return number;
  return clock.TotalTime() + std::min<int64_t>(0, number - clock.ActualTime());
}

}  // namespace

void engine::Codec<Moment>::Read(const Json& json, Moment& moment, Reading&) {
  moment = json.IsObject() ? json[kTotal].AsLong(moment) : FromOlderSave(json.AsLong(moment));
}

Json engine::Codec<Moment>::Write(const Moment& moment) { return Json::Object({{kTotal, moment.totalTime}}); }
