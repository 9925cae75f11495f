/*
 * Pins down what formatting, rounding, saturating and parsing give at their edges. The first two
 * tests walk tables of values and expected texts, the first with a pattern and the second without,
 * so a new case is one more row. The later ones cover widths, stray braces and the number helpers.
 */
#include "engine/core/format.h"

#include <gtest/gtest.h>

#include "engine/core/numbers.h"

namespace engine {
namespace {

// The double nearest 0.285 and the float nearest 1.005 lie just below those decimals and still
// must round up, so rounding has to start from the short decimal digits, not from the exact binary
// value. A minus goes when only zero is left: -0.004 gives 0.
TEST(Format, WritesNumbersByPattern) {
  const struct {
    FormatValue value;
    const char* pattern;
    const char* text;
  } cases[] = {
      {1.125, "0.##", "1.13"},
      {1.0, "0.##", "1"},
      {-0.004, "0.##", "0"},
      {0.285, "0.00", "0.29"},
      {999.999, "0.##", "1000"},
      {2.5, "0.0", "2.5"},
      {7.0, "0.", "7"},
      {0.5, "#.#", ".5"},
      {0.0, "#.#", ""},
      {12.34, "#.#", "12.3"},
      {7, "00", "07"},
      {-7, "D3", "-007"},
      {1234, "d", "1234"},
      {0.5, "F", "0.50"},
      {1.005f, "F2", "1.01"},
      {2, "F3", "2.000"},
      {1234567.5, "N0", "1,234,568"},
      {-123, "N0", "-123"},
      {12, "+#;-#;0", "+12"},
      {-12, "+#;-#;0", "-12"},
      {0.2, "+#;-#;0", "0"},
      {1e12, "0.##E00", "1E12"},
      {1.2345e15, "0.##E00", "1.23E15"},
      {0.0123, "0.##E+00", "1.23E-02"},
      {0.256, "0.#%", "25.6%"},
      {1234567, "#,0,", "1,235"},
      {5, "'no.' 0", "no. 5"},
      {-1.5, "0", "-2"},
      {1e20, "0", "100000000000000000000"},
      {INT64_MIN, "0", "-9223372036854775808"},
      {3.25, "Q", "3.25"},
      {"text", "D2", "text"},
      {true, "0", "True"},
  };
  for (const auto& each : cases) EXPECT_EQ(ToText(each.value, each.pattern), each.text) << each.pattern;
}

TEST(Format, ShowsOnlyDigitsThatMeanSomething) {
  const std::pair<FormatValue, const char*> cases[] = {
      {0.15f * 100, "15"},
      {0.1 + 0.2, "0.3"},
      {1.0f / 3, "0.3333333"},
      {1.0 / 3, "0.333333333333333"},
      {1e15, "1E+15"},
      {123456789012345.0, "123456789012345"},
      {1.5e-5, "1.5E-05"},
      {-0.0001, "-0.0001"},
      {-0.0, "0"},
      {12345678.0f, "1.234568E+07"},
      {UINT64_MAX, "18446744073709551615"},
      {false, "False"},
      {std::nan(""), "NaN"},
      {-INFINITY, "-Infinity"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(ToText(value), text);
}

TEST(Format, FillsUpToAWidth) {
  // The é takes two bytes in UTF-8 but counts as one character, so a width of 3 adds two blanks.
  EXPECT_EQ(Format("{0,4}|{0,-4}|{1,6:0.00}|{0,1}|{2,3}|{2,-3}|", 12, 1.5, "é"),
            "  12|12  |  1.50|12|  é|é  |");
  EXPECT_EQ(Format("{0,}{0,x}", 1), "{0,}{0,x}");
  // An extreme width gives 100 characters, not two billion blanks.
  EXPECT_EQ(Format("{0,-2147483648}", 1).size(), 100u);
}

TEST(Format, NeverFailsOnAStrayBrace) {
  EXPECT_EQ(Format("{0}{{0}} {1:00}:{2:D2}", 3, 4, 5), "3{0} 04:05");
  EXPECT_EQ(Format("{0} {1} {x} {", "a"), "a {1} {x} {");
  EXPECT_EQ(Format("}{0}} {0:} {-1} {}", 1.5), "}1.5} 1.5 {-1} {}");
  // An inserted text is not read as a pattern again, so its own {0} survives.
  EXPECT_EQ(Format("{0} }}{{", std::string("{0}")), "{0} }{");
}

TEST(Numbers, RoundingSaysItsKind) {
  EXPECT_EQ(RoundHalfEven(2.5), 2);
  EXPECT_EQ(RoundHalfEven(0.125, 2), 0.12);
  EXPECT_EQ(RoundAwayFromZero(-2.5), -3);
  EXPECT_EQ(RoundAwayFromZero(0.125, 2), 0.13);
  EXPECT_EQ(RoundHalfEven(1e300, 2), 1e300);
  // Saturating drops the fraction towards zero, holds at the type's limits and turns NaN into 0.
  EXPECT_EQ(Saturate<int32_t>(-2.9), -2);
  EXPECT_EQ(Saturate<int32_t>(3e9f), INT32_MAX);
  EXPECT_EQ(Saturate<int64_t>(9.3e18), INT64_MAX);
  EXPECT_EQ(Saturate<int32_t>(NAN), 0);
  EXPECT_EQ(Saturate<uint8_t>(-5), 0);
}

TEST(Numbers, OnlyAWholeNumberParses) {
  EXPECT_EQ(ParseNumber<int32_t>(" +12\n"), 12);
  EXPECT_EQ(ParseNumber<double>("1.5e3"), 1500);
  // 2147483648 is one above the largest int32_t: parsing refuses it, where Saturate would hold at
  // the limit.
  for (const char* text : {"", "+", "+-1", "12a", "1,5", "1.5", "2147483648"})
    EXPECT_FALSE(ParseNumber<int32_t>(text)) << text;
  for (const char* text : {"nan", "inf", "1e999", "1,5"}) EXPECT_FALSE(ParseNumber<double>(text)) << text;
}

}  // namespace
}  // namespace engine
