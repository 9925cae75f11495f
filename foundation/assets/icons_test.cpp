/*
 * Pins down the profile format of icons, and which fallback applies to each kind of unusable
 * input.
 */
#include "foundation/assets/icons.h"

#include <gtest/gtest.h>

using namespace engine;

namespace Tovaru::GameCore {
namespace {

TEST(IconsTest, ReadsWhatProfilesHold) {
  for (auto& [text, id] : std::vector<std::pair<std::string, int32_t>>{{R"({"t":0,"id":5})", 5},
                                                                       {R"({"id":3})", 3},
                                                                       {R"({"t":1,"id":3})", 0},
                                                                       {"", -1},
                                                                       {"null", -1},
                                                                       {"{", -1}}) {
    // Type 1 gives 0, the first picture, whereas empty, null or broken text gives the fallback's
    // -1.
    EXPECT_EQ(ParseIcon(text, kDefaultIcon).id, id) << text;
  }
  EXPECT_EQ(Write(Icon{4}).Write(), R"({"t":0,"id":4})");
  // The codec passes no fallback, so nothing reads as 0 here, not as -1.
  EXPECT_EQ(Read<Icon>(Json()).id, 0);
}

}  // namespace
}  // namespace Tovaru::GameCore
