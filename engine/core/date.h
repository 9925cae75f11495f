#pragma once

namespace engine {

// A day and a time of day as a calendar and a clock show them.
//
//   Date today = LocalDate(The<WallClock>().UnixSeconds());
//   ToText(today, "HH:mm:ss MM.dd");
struct Date {
  int32_t year = 1970, month = 1, day = 1;
  int32_t hour = 0, minute = 0, second = 0;

  friend auto operator<=>(const Date&, const Date&) = default;
};

Date UtcDate(int64_t unixSeconds);
Date LocalDate(int64_t unixSeconds);  // in the zone of the WallClock
int64_t UnixSecondsOfUtc(const Date& date);
int64_t UnixSecondsOfLocal(const Date& date);

// Whether so many seconds have passed since a moment that was written down. One in the future is of a clock
// that ran ahead: nobody knows how long ago that was, so it counts as long enough.
bool HasPassed(int64_t seconds, int64_t since);

int32_t DayOfWeek(const Date& date);  // 0 is Sunday
int32_t DayOfYear(const Date& date);  // from 1

// yyyy yy, MM M, dd d, HH H, hh h, mm m, ss s; 'quoted' and all other characters stand for themselves.
std::string ToText(const Date& date, std::string_view pattern);
constexpr std::string_view kSortableDate = "yyyy-MM-ddTHH:mm:ss";

// A moment in Unix seconds, from "2024-05-01", "2024-05-01 10:20", "2024-05-01T10:20:30.5+03:00" or
// "05/01/2024 10:20:30". Without Z or an offset it is local time.
std::optional<int64_t> ParseDate(std::string_view text);

}  // namespace engine
