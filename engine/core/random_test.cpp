/*
 * Checks with fixed seeds that draws stay in their bounds, repeat with the same seed and follow
 * their weights, so that the counts come out the same in each run.
 */
#include "engine/core/random.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Random, KeepsToItsBoundsAndRepeatsWithItsSeed) {
  Random random(7), same(7);
  std::vector<int> seen(3);
  for (int i = 0; i < 1000; ++i) {
    const int32_t drawn = random.Range(4, 7);
    ASSERT_TRUE(drawn >= 4 && drawn < 7);
    ASSERT_EQ(drawn, same.Range(4, 7));
    ++seen[size_t(drawn - 4)];
  }
  // A fair share of 1000 draws among three values is about 333.
  for (int count : seen) EXPECT_GT(count, 250);
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_FALSE(random.Chance(0));
  EXPECT_TRUE(random.Chance(1));
}

TEST(Random, NeverDrawsWhatHasNoWeight) {
  Random random(1);
  const std::vector<float> weights{0, 1, 0, 3, -2, 0};
  int heavy = 0;
  for (int i = 0; i < 4000; ++i) {
    const size_t drawn = *random.Weighted(weights);
    ASSERT_TRUE(drawn == 1 || drawn == 3);
    heavy += drawn == 3;
  }
  // Index 3 holds 3 of the total weight of 4, as the negative weight counts for nothing: 3000 of
  // 4000 draws.
  EXPECT_NEAR(heavy, 3000, 150);
  EXPECT_EQ(random.Weighted(std::vector<float>{0, 0}), std::nullopt);
}

}  // namespace
}  // namespace engine
