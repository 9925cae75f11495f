/*
 * Converts between Unix seconds and calendar fields, writes dates by a pattern and reads them from
 * text. Everything local goes through UTC: the WallClock's offset is added on the way to a Date
 * and subtracted on the way back. The parser works on a view that each Take function shortens by
 * what it has read, so what is left at the end decides whether the text was a date.
 */
#include "engine/core/date.h"

#include <chrono>

#include "engine/core/clock.h"
#include "engine/core/context.h"
#include "engine/core/format.h"
#include "engine/core/text.h"

namespace engine {

namespace {

using namespace std::chrono;

// The years 1 to 9999: beyond them a date means nothing, and arithmetic would overflow.
int64_t InCalendar(int64_t unixSeconds) {
  return std::clamp<int64_t>(unixSeconds, -62'135'596'800, 253'402'300'799);
}

// Counts from January 1st, so a day past the end of its month runs on into the next: 2024-02-30 is
// day 61, which is March 1st. The month itself has to be 1 to 12.
sys_days DayOf(const Date& date) { return sys_days(year(date.year) / 1 / 1) + days(DayOfYear(date) - 1); }

// Reads so many digits, at least one; none when others than digits stand there.
std::optional<int32_t> TakeNumber(std::string_view& text, size_t most) {
  size_t size = 0;
  int32_t value = 0;
  // Digits beyond the limit stay in the text, where the caller trips over them: the day of
  // "2024-05-257" is read as 25, and the 7 left over makes ParseDate refuse it.
  for (; size < std::min(most, text.size()) && text[size] >= '0' && text[size] <= '9'; ++size) {
    value = value * 10 + (text[size] - '0');
  }
  if (size == 0) return std::nullopt;
  text.remove_prefix(size);
  return value;
}

bool Take(std::string_view& text, char expected) {
  if (!text.starts_with(expected)) return false;
  text.remove_prefix(1);
  return true;
}

bool TakeDay(std::string_view& text, Date& date) {
  const auto first = TakeNumber(text, 4);
  const char separator = text.empty() ? 0 : text[0];
  if (!first || (separator != '-' && separator != '/')) return false;
  text.remove_prefix(1);
  const auto second = TakeNumber(text, 2);
  if (!second || !Take(text, separator)) return false;
  // No month or day exceeds 31, so a larger first number is the year; otherwise the order is
  // month, day, year.
  const bool yearFirst = *first > 31;
  const auto third = TakeNumber(text, yearFirst ? 2 : 4);
  if (!third) return false;
  date.year = yearFirst ? *first : *third;
  date.month = yearFirst ? *second : *first;
  date.day = yearFirst ? *third : *second;
  // Refuses a short year at the end, as in "05/01/24", and days that the month does not have, such
  // as February 30th.
  return date.year > 31 && (year(date.year) / date.month / date.day).ok();
}

bool TakeTime(std::string_view& text, Date& date) {
  const auto hour = TakeNumber(text, 2);
  if (!hour || !Take(text, ':')) return false;
  const auto minute = TakeNumber(text, 2);
  if (!minute) return false;
  date.hour = *hour;
  date.minute = *minute;
  if (Take(text, ':')) {
    const auto second = TakeNumber(text, 2);
    if (!second) return false;
    date.second = *second;
    if (Take(text, '.')) {
      // The fraction is dropped, not rounded. When digits fill the rest, the search finds nothing
      // and the minimum takes the whole text.
      text.remove_prefix(std::min(text.find_first_not_of("0123456789"), text.size()));
    }
  }
  return date.hour < 24 && date.minute < 60 && date.second < 60;
}

}  // namespace

Date UtcDate(int64_t unixSeconds) {
  const sys_seconds moment{seconds(InCalendar(unixSeconds))};
  // Rounds down, not towards zero, so that the time of day is never negative: -1 is 23:59:59 on
  // the last day of 1969.
  const sys_days today = floor<days>(moment);
  const year_month_day day(today);
  const hh_mm_ss time(moment - today);
  return {int(day.year()),           int(unsigned(day.month())),  int(unsigned(day.day())),
          int(time.hours().count()), int(time.minutes().count()), int(time.seconds().count())};
}

Date LocalDate(int64_t unixSeconds) {
  unixSeconds = InCalendar(unixSeconds);
  // The offset can push a moment at either edge out of the calendar again; UtcDate clamps it once
  // more.
  return UtcDate(unixSeconds + The<WallClock>().ZoneOffsetSeconds(unixSeconds));
}

int64_t UnixSecondsOfUtc(const Date& date) {
  return DayOf(date).time_since_epoch() / seconds(1) + date.hour * 3600 + date.minute * 60 + date.second;
}

int64_t UnixSecondsOfLocal(const Date& date) {
  // Berlin, 2027-03-28 01:59:59, a second before summer time: read as UTC, it lies after the
  // change and gets two hours. The guess is then 23:59:59 UTC the day before, where one hour
  // holds, and the result is 00:59:59 UTC.
  const int64_t asUtc = UnixSecondsOfUtc(date);
  // The offset of that very moment counts, which may differ from the one found first when clocks change
  // nearby.
  const int64_t guess = asUtc - The<WallClock>().ZoneOffsetSeconds(asUtc);
  return asUtc - The<WallClock>().ZoneOffsetSeconds(guess);
}

bool HasPassed(int64_t seconds, int64_t since) {
  const int64_t now = The<WallClock>().UnixSeconds();
  return since > now || now - since >= seconds;
}

int32_t DayOfWeek(const Date& date) { return int32_t(weekday(DayOf(date)).c_encoding()); }

int32_t DayOfYear(const Date& date) {
  const sys_days first = year(date.year) / 1 / 1;
  const sys_days day = year(date.year) / date.month / 1;
  return int32_t((day - first).count()) + date.day;
}

std::string ToText(const Date& date, std::string_view pattern) {
  std::string out;
  for (size_t i = 0; i < pattern.size();) {
    const char c = pattern[i];
    const size_t end = std::min(pattern.find_first_not_of(c, i), pattern.size());
    const std::string_view zeros = end - i > 1 ? "00" : "0";
    if (c == '\'') {
      // Without a closing quote, the rest of the pattern is copied as text.
      const size_t close = std::min(pattern.find('\'', i + 1), pattern.size());
      out += pattern.substr(i + 1, close - i - 1);
      i = close + 1;
      continue;
    }
    switch (c) {
      case 'y':
        // Three or more letters give the year four places; "yy" turns 2005 into 05 and "y" into 5.
        out += end - i > 2 ? ToText(date.year, "0000") : ToText(date.year % 100, zeros);
        break;
      case 'M':
        out += ToText(date.month, zeros);
        break;
      case 'd':
        out += ToText(date.day, zeros);
        break;
      case 'H':
        out += ToText(date.hour, zeros);
        break;
      case 'h':
        // Hour 0 becomes 12, 12 stays and 13 becomes 1.
        out += ToText((date.hour + 11) % 12 + 1, zeros);
        break;
      case 'm':
        out += ToText(date.minute, zeros);
        break;
      case 's':
        out += ToText(date.second, zeros);
        break;
      default:
        out += pattern.substr(i, end - i);
    }
    i = end;
  }
  return out;
}

std::optional<int64_t> ParseDate(std::string_view text) {
  text = Trim(text);
  Date date;
  if (!TakeDay(text, date)) return std::nullopt;
  // Once a T or a blank has been taken, a time has to follow.
  if ((Take(text, 'T') || Take(text, ' ')) && !TakeTime(text, date)) return std::nullopt;
  text = Trim(text);
  if (text.empty()) return UnixSecondsOfLocal(date);
  if (text == "Z") return UnixSecondsOfUtc(date);
  // East is positive, so the offset is subtracted: 12:20:30+02:00 is 10:20:30 UTC. The colon and
  // the minutes may be missing, as in +0200 or +02.
  const int sign = Take(text, '+') ? 1 : Take(text, '-') ? -1 : 0;
  const auto hours = TakeNumber(text, 2);
  Take(text, ':');
  const auto minutes = TakeNumber(text, 2);
  // Text without a sign, such as "soon", gets this far and is refused here.
  if (!sign || !hours || !text.empty()) return std::nullopt;
  return UnixSecondsOfUtc(date) - sign * (*hours * 3600 + minutes.value_or(0) * 60);
}

}  // namespace engine
