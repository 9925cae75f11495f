/*
 * Fixes the exact texts that amounts, clocks and timed messages turn into, along with day
 * arithmetic and the reading of a colour. Several tests run through a table of inputs and expected
 * outputs, with cases chosen near the borders where a unit or the rounding changes.
 */
#include <gtest/gtest.h>

#include "engine/core/context.h"
#include "foundation/base/amounts.h"
#include "foundation/base/colors.h"
#include "foundation/base/dates.h"

namespace Tovaru::Utils {
namespace {

using namespace DateUtils;

TEST(AmountUtils, ShortensAmounts) {
  engine::Context context;
  // Halves round away from zero: 1125 is 1.125k and gives 1.13k, -0.25 gives -0.3. Rounding does
  // not move a number to the next unit, so 999'999 is 1000k and not 1M. Past the last suffix the
  // number itself grows.
  const std::pair<double, const char*> cases[] = {
      {0, "0"},        {999, "999"},      {2.5, "2.5"},       {1000, "1k"},     {1234, "1.23k"},
      {1125, "1.13k"}, {1.5e6, "1.5M"},   {999'999, "1000k"}, {-1500, "-1.5k"}, {-2.5, "-2.5"},
      {1e72, "1YYY"},  {5e75, "5000YYY"}, {-0.25, "-0.3"},
  };
  for (auto& [amount, text] : cases) EXPECT_EQ(AmountUtils::ToPrettyString(amount), text);
  // Here the amount is cut, not rounded: 1.9999 rounded to three decimals would be 2.
  EXPECT_EQ(AmountUtils::ToPrettyString(1999.9, true, "{0:0.###} {1}"), "1.999 k");
  EXPECT_EQ(AmountUtils::ToPrettyString(5.5, true), "5.5");
}

TEST(AmountUtils, TakesTheSuffixesOfTheLanguage) {
  engine::Context context;
  AmountUtils::SetupMultipliersFromString("|тыс|млн");
  AmountUtils::SetupMultipliersFromString("");
  EXPECT_EQ(AmountUtils::ToPrettyString(1500), "1.5тыс");
  // The list ends at millions, so larger amounts stay in them. With true as last argument the
  // suffix is G in spite of the list.
  EXPECT_EQ(AmountUtils::ToPrettyString(2e9), "2000млн");
  EXPECT_EQ(AmountUtils::ToPrettyString(2e9, false, "{0}{1}", true), "2G");
}

TEST(AmountUtils, BigNumbers) {
  const std::pair<double, const char*> cases[] = {{0.5, "0.50"},   {999, "999"},    {-1.5, "-2"},
                                                  {1000, "1.00K"}, {1500, "1.50K"}, {2e6, "2.00M"},
                                                  {3e9, "3.00B"},  {1e12, "1E12"}};
  for (auto& [amount, text] : cases) EXPECT_EQ(AmountUtils::ToBigNumberFormat(amount), text);
}

TEST(DateUtils, Clocks) {
  // One day, one hour, one minute and one second: without a field for days the hours run on to 25.
  EXPECT_EQ(SecondsToHHMMSS(90'061), "25:01:01");
  EXPECT_EQ(SecondsToHHMM(90'061.9), "25:01");
  // 3700 seconds are 1:01:40; the hour is dropped, not added to the minutes.
  EXPECT_EQ(SecondsToMMSS(3700), "01:40");
  EXPECT_EQ(BuildHHMMSS(-1), "00:00:00");
  EXPECT_EQ(BuildDDHHMMSSWithDaysPlaceholderFlexible(90'061), "1{0} 01:01:01");
  EXPECT_EQ(BuildDDHHMMSSWithDaysPlaceholderFlexible(3661), "01:01:01");
  EXPECT_EQ(BuildDDHHWithPlaceholderFlexible(90'061), "1{0} 01{1}");
}

TEST(DateUtils, MessagesNameTheLargestUnit) {
  const double day = SecondsInDay;
  // 365 days still count as months, 365 / 30 cut to 12, and 30 days still count as days.
  const std::pair<double, TimedMessage> cases[] = {
      {400 * day, {"PLURAL_YEARS", 1}},
      {365 * day, {"PLURAL_MONTH", 12}},
      {31 * day, {"PLURAL_MONTH", 1}},
      {30 * day, {"PLURAL_DAYS", 30}},
      {7200, {"PLURAL_HOURS", 2}},
      {60, {"PLURAL_MINUTES", 1}},
      {59, {"JUST_NOW", 0}},
  };
  for (auto& [seconds, message] : cases) EXPECT_EQ(SecondsToTimedMessage(seconds), message) << message.key;
  EXPECT_EQ(SecondsToTimedMessage(59.9, true), (TimedMessage{"PLURAL_SECONDS", 59}));
  EXPECT_EQ(SecondsToTimedMessageWithPrefix(400 * day), (TimedMessage{"FOR_PLURAL_DAYS", 400}));
  EXPECT_EQ(SecondsToShortTimedMessage(0), (TimedMessage{"SECONDS_SHORT", 0}));
}

TEST(DateUtils, DaysBeginAtMidnightAlsoBefore1970) {
  EXPECT_EQ(AddDays(86'400 + 5, 0), 86'400);
  // Second 86'405 lies in the day that starts at 86'400; two days earlier is -86'400.
  EXPECT_EQ(AddDays(86'400 + 5, -2), -86'400);
  // Days round down, not towards zero, which would give 0 here.
  EXPECT_EQ(GetDayStartTimestamp(-1), -86'400);
  EXPECT_EQ(GetDaysCount(0, 86'399), 0);
  EXPECT_EQ(GetDaysCount(86'400, 0), -1);
}

TEST(ColorUtils, ReadsBytes) {
  // Alpha is the lowest byte: 0x80 is 128.
  EXPECT_EQ(ColorUtils::FromHex(0xFF000080), (engine::Color{1, 0, 0, 128 / 255.0f}));
}

}  // namespace
}  // namespace Tovaru::Utils
