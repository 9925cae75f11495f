/*
 * Pins down what the text helpers promise for letter case outside ASCII, limits counted in UTF-16
 * units, broken bytes and pieces. The tests share no state, so each can run alone.
 */
#include "engine/core/text.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Text, LetterCaseWorksBeyondAscii) {
  EXPECT_EQ(ToUpper("élan и straße ǆ"), "ÉLAN И STRAẞE Ǆ");
  EXPECT_EQ(ToLower("ЩИТ İ"), "щит i");
  EXPECT_EQ(ToUpperFirst("«щит» для VIP"), "«Щит» для VIP");
  EXPECT_EQ(ToTitle("don't STOP\u00a0the щит-НОСЕЦ"), "Don't Stop\u00a0The Щит-Носец");
  EXPECT_TRUE(EqualsIgnoringCase("Ünal ЩИТ", "üNAL щит"));
  EXPECT_LT(CompareIgnoringCase("abc", "ABD"), 0);
  EXPECT_GT(CompareIgnoringCase("abcd", "ABC"), 0);
}

TEST(Text, LimitsCountUtf16UnitsAndNeverSplitALetter) {
  const std::string_view text = "aщ🏰b";
  EXPECT_EQ(Utf16Length(text), 5u);
  // The tower takes units 3 and 4; a limit of 3 would halve it, so it goes entirely.
  EXPECT_EQ(CutToUtf16(text, 3), "aщ");
  EXPECT_EQ(CutToUtf16(text, 4), "aщ🏰");
  EXPECT_EQ(CutToUtf16(text, 99), text);
  // The family is one letter of 2+1+2+1+2 = 8 units, so with the a it needs 9.
  EXPECT_EQ(CutToUtf16("a👨‍👩‍👧", 8), "a");  // not two of the family
  EXPECT_EQ(CutToUtf16("🇫🇷🇩🇪", 6), "🇫🇷");
}

TEST(Text, BrokenBytesAreCarriedAlong) {
  const std::string_view broken = "a\xff\xe2\x82z";
  std::u32string read;
  for (const auto& each : Characters(broken)) read += each.character;
  EXPECT_EQ(read, U"a\uFFFD\uFFFD\uFFFDz");
  EXPECT_EQ(ToUpper(broken), "A\xff\xe2\x82Z");
  std::string out;
  // Half of a surrogate pair has no UTF-8 form of its own.
  AppendCharacter(out, 0xD800);
  EXPECT_EQ(out, "\uFFFD");
}

TEST(Text, Pieces) {
  EXPECT_EQ(Trim(" \t\u3000 a b \u00a0\n"), "a b");
  EXPECT_EQ(Trim(" \n"), "");
  EXPECT_EQ(Split("a,,b,", ","), (std::vector<std::string>{"a", "", "b", ""}));
  EXPECT_EQ(Join(Split("a::b", "::"), "+"), "a+b");
  // Matching runs from the left and uses up the first two letters, which leaves one.
  EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
  EXPECT_EQ(Replace("abc", "", "x"), "abc");
}

}  // namespace
}  // namespace engine
