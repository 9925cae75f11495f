#include "game/meta/view_config/time_texts.h"

#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "foundation/base/dates.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Game {

std::string CountdownText(double seconds) {
  using namespace Utils::DateUtils;
  const auto whole = engine::Saturate<int64_t>(seconds);
  if (whole >= SecondsInDay)
    return GameCore::Localize("TIMER_DAYS_HOURS",
                              {whole / SecondsInDay, whole % SecondsInDay / SecondsInHour});
  if (whole >= SecondsInHour) return BuildHHMMSS(double(whole));
  return whole >= 1 ? BuildMMSS(double(whole)) : "";
}

std::string DurationText(int64_t seconds) {
  using Utils::DateUtils::SecondsInDay;
  constexpr std::pair<int64_t, const char*> kUnits[]{{SecondsInDay, "TQGC_DAY_SHORT"},
                                                     {3600, "HUB_WORKSHOP_LAB_HOURS"},
                                                     {60, "HUB_WORKSHOP_LAB_MINUTES"},
                                                     {1, "HUB_WORKSHOP_LAB_SECONDS"}};
  for (const auto& [length, key] : kUnits) {
    if (seconds < length) continue;
    const std::string rest = length == SecondsInDay ? DurationText(seconds % length) : "";
    return engine::Format("{0} {1}{2}{3}", seconds / length, GameCore::Localize(key), rest.empty() ? "" : " ",
                          rest);
  }
  return {};
}

}  // namespace Tovaru::Game
