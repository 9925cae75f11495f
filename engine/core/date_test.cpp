/*
 * Checks the date functions against fixed moments, mostly with a WallClock set three hours east of
 * UTC. The zone test leaves the clock unset instead, so that the offsets come from the system and
 * follow the TZ variable.
 */
#include "engine/core/date.h"

#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/context.h"

namespace engine {
namespace {

TEST(Date, GoesBetweenCalendarAndSeconds) {
  Context context;
  The<WallClock>().Set(0, 3 * 3600);
  const int64_t moment = 1714558830;  // 2024-05-01 10:20:30 UTC
  EXPECT_EQ(ToText(UtcDate(moment), kSortableDate), "2024-05-01T10:20:30");
  EXPECT_EQ(ToText(LocalDate(moment), "HH:mm:ss MM.dd 'at' h, yy"), "13:20:30 05.01 at 1, 24");
  EXPECT_EQ(UnixSecondsOfLocal(LocalDate(moment)), moment);
  EXPECT_EQ(UtcDate(-1), (Date{1969, 12, 31, 23, 59, 59}));
  EXPECT_EQ(DayOfWeek(UtcDate(moment)), 3);
  EXPECT_EQ(DayOfYear({2024, 12, 31}), 366);
}

// The zones stand there as rules, so that they need no files of the system.
TEST(Date, FollowsThePlayersZoneItsSummerTimeAndHisJourneys) {
  // In these rules the sign counts westwards: EST5 is five hours behind UTC, <+14>-14 fourteen
  // ahead. M3.5.0 is the last Sunday of March. Lord Howe moves its clocks by only half an hour.
  constexpr const char *kBerlin = "CET-1CEST,M3.5.0,M10.5.0/3", *kNewYork = "EST5EDT,M3.2.0,M11.1.0",
                       *kLordHowe = "<+1030>-10:30<+11>-11,M10.1.0,M4.1.0", *kKiritimati = "<+14>-14";
  struct Case {
    const char* zone;
    int64_t moment;
    const char* local;
  } cases[] = {
      {kBerlin, 1'806'195'599, "2027-03-28T01:59:59"},   {kBerlin, 1'806'195'600, "2027-03-28T03:00:00"},
      {kLordHowe, 1'806'764'399, "2027-04-04T01:59:59"}, {kLordHowe, 1'806'764'400, "2027-04-04T01:30:00"},
      {kNewYork, 1'798'777'800, "2026-12-31T23:30:00"},  {kKiritimati, 1'798'777'800, "2027-01-01T18:30:00"},
      {kNewYork, 2'147'483'648, "2038-01-18T22:14:08"},
  };
  Context context;
  const char* own = std::getenv("TZ");
  // A copy, because setenv may overwrite the text that getenv points to.
  const std::optional<std::string> before = own ? std::optional<std::string>(own) : std::nullopt;
  for (const auto& [zone, moment, local] : cases) {
    setenv("TZ", zone, 1);
    EXPECT_EQ(ToText(LocalDate(moment), kSortableDate), local) << zone;
    // Compares the shown time, not the seconds: when clocks go back, 01:30:00 on Lord Howe occurs
    // twice, and either moment is a right answer.
    EXPECT_EQ(ToText(LocalDate(UnixSecondsOfLocal(LocalDate(moment))), kSortableDate), local) << zone;
  }
  // The environment belongs to the whole process, so later tests need the old zone back.
  before ? setenv("TZ", before->c_str(), 1) : unsetenv("TZ");
}

TEST(Date, ParsesWhatPeopleAndServersWrite) {
  Context context;
  The<WallClock>().Set(0, 3 * 3600);
  // The first five are the same moment. A date alone means local midnight, here 21:00 UTC of the
  // day before.
  const std::pair<const char*, std::optional<int64_t>> cases[] = {
      {"2024-05-01T10:20:30Z", 1714558830},
      {"2024-05-01 10:20:30Z", 1714558830},
      {" 2024-05-01 13:20:30 ", 1714558830},
      {"2024-05-01T12:20:30.250+02:00", 1714558830},
      {"05/01/2024 13:20:30", 1714558830},
      {"2024-05-01", 1714510800},
      {"2024-02-30", std::nullopt},
      {"2024-05-257", std::nullopt},
      {"2024-05-01 25:00", std::nullopt},
      {"2024-05-01 10:20 soon", std::nullopt},
      {"", std::nullopt},
  };
  for (const auto& [text, seconds] : cases) EXPECT_EQ(ParseDate(text), seconds) << text;
}

}  // namespace
}  // namespace engine
