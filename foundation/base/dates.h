#pragma once

namespace Tovaru::Utils {

// A length of time as a text of the localisation and its count: "PLURAL_DAYS" with 3.
struct TimedMessage {
  std::string key;
  int64_t valueCount = 0;

  friend bool operator==(const TimedMessage&, const TimedMessage&) = default;
};

// Lengths of time are in seconds, and a part of a second never shows. Moments are Unix seconds;
// engine/core/date.h has their calendar.
namespace DateUtils {

constexpr int64_t SecondsInHour = 3600;
constexpr int64_t SecondsInDay = 86400;
constexpr int64_t SecondsInWeek = 604800;
constexpr int64_t DaysInWeek = 7;
constexpr int64_t DaysInMonth = 30;
constexpr int64_t DaysInYear = 365;

int64_t GetDayStartTimestamp(int64_t timestamp);    // midnight, UTC
int64_t AddDays(int64_t timestamp, int64_t days);   // the midnight so many days later
int64_t GetDaysCount(int64_t first, int64_t next);  // whole days between them; below 0 when next is earlier

// Whole units, not wrapped: 90000 seconds are 25 hours.
int32_t SecondsToFullDays(double seconds);
int32_t SecondsToFullHours(double seconds);
int32_t SecondsToFullMinutes(double seconds);

// As a clock shows it. Hours go on above 24; SecondsToMMSS leaves them out.
std::string SecondsToHHMMSS(double seconds);
std::string SecondsToHHMM(double seconds);
std::string SecondsToMMSS(double seconds);
std::string BuildHHMMSS(double seconds);  // zeros when the time is over
std::string BuildMMSS(double seconds);

// From one day on they leave places for the letters of days and hours: "1{0} 01:01:01" and "1{0} 01{1}".
std::string BuildDDHHMMSSWithDaysPlaceholderFlexible(double seconds);
std::string BuildDDHHWithPlaceholderFlexible(double seconds);

// The largest unit that fits. Below a minute it is "JUST_NOW", or the seconds.
TimedMessage SecondsToTimedMessage(double seconds, bool withSeconds = false);
// Days at most, down to seconds: "for 3 days", "3 d".
TimedMessage SecondsToTimedMessageWithPrefix(double seconds);
TimedMessage SecondsToShortTimedMessage(double seconds);
// Always in this unit.
TimedMessage SecondsToHourTimedMessage(double seconds);
TimedMessage SecondsToSecondsTimedMessage(double seconds);

}  // namespace DateUtils

}  // namespace Tovaru::Utils
