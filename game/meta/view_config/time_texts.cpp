/*
 * Writes a number of seconds as short localized text, where DurationText adds minutes to the hours
 * that RoughTimeText leaves alone.
 */
#include "game/meta/view_config/time_texts.h"

#include "foundation/base/dates.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Game {

std::string RoughTimeText(int64_t seconds) {
  using namespace Utils::DateUtils;
  if (seconds <= 0) return {};
  const Utils::TimedMessage largest = SecondsToShortTimedMessage(double(seconds));
  const std::string text = GameCore::Localize(largest.key, {largest.valueCount});
  const int64_t rest = seconds % SecondsInDay;
  // For 93600 seconds the first part is "1 d" and the rest, 7200, adds "2 h". The rest is under a
  // day, so the recursion goes one level deep.
  return seconds < SecondsInDay || rest == 0 ? text : text + " " + RoughTimeText(rest);
}

std::string DurationText(int64_t seconds) {
  using namespace Utils::DateUtils;
  const std::string text = RoughTimeText(seconds);
  if (seconds < SecondsInHour || seconds >= SecondsInDay) return text;
  // Whole minutes past the hour: 5430 leaves 1830, cut to 1800, so "30 min" is added. 3630 leaves
  // nothing, and the text stays "1 h".
  const std::string minutes = RoughTimeText(seconds % SecondsInHour / 60 * 60);
  return minutes.empty() ? text : text + " " + minutes;
}

}  // namespace Tovaru::Game
