/*
 * Turns lengths of time into clock texts or into localisation keys with a count, and moves
 * timestamps to midnight. Each length first becomes a Span of whole seconds, from which the
 * functions take either totals or the parts that a clock shows.
 */
#include "foundation/base/dates.h"

#include "engine/core/format.h"
#include "engine/core/numbers.h"

using engine::Format;

namespace Tovaru::Utils {

namespace {

// The fields are computed from those above them, so their order matters. 90061 seconds give 1501
// minutes, 25 hours and 1 day, and each of the three parts is 1.
struct Span {
  explicit Span(double time) : seconds(engine::Saturate<int64_t>(time)) {}

  int64_t seconds;
  int64_t minutes = seconds / 60;
  int64_t hours = minutes / 60;
  int64_t days = hours / 24;
  int64_t secondsPart = seconds % 60;
  int64_t minutesPart = minutes % 60;
  int64_t hoursPart = hours % 24;
};

std::string DayClock(const Span& span) {
  return Format("{0:00}:{1:00}:{2:00}", span.hoursPart, span.minutesPart, span.secondsPart);
}

TimedMessage LargestUnit(const Span& span, const char* days, const char* hours, const char* minutes,
                         const char* seconds) {
  // Zero and negative lengths pass all three checks and come out as seconds.
  if (span.days > 0) return {days, span.days};
  if (span.hours > 0) return {hours, span.hours};
  if (span.minutes > 0) return {minutes, span.minutes};
  return {seconds, span.seconds};
}

}  // namespace

int64_t DateUtils::GetDayStartTimestamp(int64_t timestamp) { return AddDays(timestamp, 0); }

int64_t DateUtils::AddDays(int64_t timestamp, int64_t days) {
  // The remainder of a negative number is negative in C++, hence the second one. For -1 it gives
  // 86399, and the day starts at -86400.
  const int64_t sinceMidnight = (timestamp % SecondsInDay + SecondsInDay) % SecondsInDay;
  return timestamp - sinceMidnight + days * SecondsInDay;
}

// Counts full 24 hours, not midnights passed: from 86399 to 86401 is 0 days.
int64_t DateUtils::GetDaysCount(int64_t first, int64_t next) { return (next - first) / SecondsInDay; }

int32_t DateUtils::SecondsToFullDays(double seconds) { return engine::Saturate<int32_t>(Span(seconds).days); }
int32_t DateUtils::SecondsToFullHours(double seconds) {
  return engine::Saturate<int32_t>(Span(seconds).hours);
}
int32_t DateUtils::SecondsToFullMinutes(double seconds) {
  return engine::Saturate<int32_t>(Span(seconds).minutes);
}

std::string DateUtils::SecondsToHHMMSS(double seconds) {
  const Span span(seconds);
  // Takes the total of hours, so 90061 seconds read 25:01:01.
  return Format("{0:D2}:{1:D2}:{2:D2}", span.hours, span.minutesPart, span.secondsPart);
}

std::string DateUtils::SecondsToHHMM(double seconds) {
  const Span span(seconds);
  return Format("{0:D2}:{1:D2}", span.hours, span.minutesPart);
}

std::string DateUtils::SecondsToMMSS(double seconds) {
  const Span span(seconds);
  // Takes the wrapped minutes: 3661 seconds read 01:01.
  return Format("{0:D2}:{1:D2}", span.minutesPart, span.secondsPart);
}

std::string DateUtils::BuildHHMMSS(double seconds) { return SecondsToHHMMSS(std::max(0.0, seconds)); }
std::string DateUtils::BuildMMSS(double seconds) { return SecondsToMMSS(std::max(0.0, seconds)); }

std::string DateUtils::BuildDDHHMMSSWithDaysPlaceholderFlexible(double seconds) {
  const Span span(seconds);
  // Doubled braces come out as single ones, which leaves a {0} in the text for a later Format to
  // fill.
  return span.days > 0 ? Format("{0}{{0}} {1}", span.days, DayClock(span)) : DayClock(span);
}

std::string DateUtils::BuildDDHHWithPlaceholderFlexible(double seconds) {
  const Span span(seconds);
  return span.days > 0 ? Format("{0}{{0}} {1:00}{{1}}", span.days, span.hoursPart) : DayClock(span);
}

TimedMessage DateUtils::SecondsToTimedMessage(double seconds, bool withSeconds) {
  const Span span(seconds);
  // The limits are exclusive: 365 days are still 12 months and 366 are one year, just as 30 days
  // stay days and 31 are one month.
  if (span.days > DaysInYear) return {"PLURAL_YEARS", span.days / DaysInYear};
  if (span.days > DaysInMonth) return {"PLURAL_MONTH", span.days / DaysInMonth};
  // Negative lengths count as just now too.
  if (span.minutes <= 0 && !withSeconds) return {"JUST_NOW", 0};
  return LargestUnit(span, "PLURAL_DAYS", "PLURAL_HOURS", "PLURAL_MINUTES", "PLURAL_SECONDS");
}

TimedMessage DateUtils::SecondsToTimedMessageWithPrefix(double seconds) {
  return LargestUnit(Span(seconds), "FOR_PLURAL_DAYS", "FOR_PLURAL_HOURS", "FOR_PLURAL_MINUTES",
                     "FOR_PLURAL_SECONDS");
}

TimedMessage DateUtils::SecondsToShortTimedMessage(double seconds) {
  return LargestUnit(Span(seconds), "DAYS_SHORT", "HOURS_SHORT", "MINUTES_SHORT", "SECONDS_SHORT");
}

TimedMessage DateUtils::SecondsToHourTimedMessage(double seconds) {
  return {"PLURAL_HOURS", Span(seconds).hours};
}

TimedMessage DateUtils::SecondsToSecondsTimedMessage(double seconds) {
  return {"PLURAL_SECONDS", Span(seconds).seconds};
}

}  // namespace Tovaru::Utils
