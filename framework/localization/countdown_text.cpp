/*
 * Writes a remaining time in the form that fits its size: days and hours, then BuildHHMMSS, then
 * BuildMMSS.
 */
#include "framework/localization/countdown_text.h"

#include "engine/core/numbers.h"
#include "foundation/base/dates.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::GameCore {

std::string CountdownText(double seconds) {
  using namespace Utils::DateUtils;
  const auto whole = engine::Saturate<int64_t>(seconds);
  // For example, 97200 seconds give 1 day and, from the remaining 10800, 3 hours.
  if (whole >= SecondsInDay)
    return Localize("TIMER_DAYS_HOURS", {whole / SecondsInDay, whole % SecondsInDay / SecondsInHour});
  if (whole >= SecondsInHour) return BuildHHMMSS(double(whole));
  return whole >= 1 ? BuildMMSS(double(whole)) : "";
}

}  // namespace Tovaru::GameCore
