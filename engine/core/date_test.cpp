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

TEST(Date, ParsesWhatPeopleAndServersWrite) {
  Context context;
  The<WallClock>().Set(0, 3 * 3600);
  const std::pair<const char*, std::optional<int64_t>> cases[] = {
      {"2024-05-01T10:20:30Z", 1714558830},
      {"2024-05-01 10:20:30Z", 1714558830},
      {" 2024-05-01 13:20:30 ", 1714558830},
      {"2024-05-01T12:20:30.250+02:00", 1714558830},
      {"05/01/2024 13:20:30", 1714558830},
      {"2024-05-01", 1714510800},
      {"2024-02-30", std::nullopt},
      {"2024-05-01 25:00", std::nullopt},
      {"2024-05-01 10:20 soon", std::nullopt},
      {"", std::nullopt},
  };
  for (const auto& [text, seconds] : cases) EXPECT_EQ(ParseDate(text), seconds) << text;
}

}  // namespace
}  // namespace engine
