/*
 * Checks the rules of the wave panel and the hops of the reward bubbles. The functions are called
 * directly with small hand-made values, so no scene or running battle is needed. Most cases sit in
 * tables whose failure messages tell which row went wrong.
 */
#include <gtest/gtest.h>

#include "game/battle/ui/field/tap_rewards.h"
#include "game/battle/ui/screen/wave_rules.h"

namespace Tovaru::Game {

namespace {

TEST(WaveRulesTest, TheStripTurnsItsPagesAndEndsAtTheLastWave) {
  const struct {
    int32_t waves, index, first;
  } cases[] = {{5, 4, 1},  {7, 6, 1},  {10, 6, 1},  {10, 7, 4},  {10, 9, 4},
               {14, 7, 8}, {20, 7, 8}, {20, 13, 8}, {20, 14, 14}};
  for (const auto& each : cases) {
    // Each answer feeds the next call, so the waves are replayed from 0 as in a battle. For index
    // 14 of 20 the first marker goes from 1 to 8 at index 7, and to 14 at index 14, since 15 would
    // run past the last wave.
    int32_t first = 1;
    for (int32_t wave = 0; wave <= each.index; ++wave) first = FirstWaveMarker(first, wave, each.waves);
    EXPECT_EQ(first, each.first) << each.index << " of " << each.waves;
  }
}

TEST(WaveRulesTest, ProgressWeighsTheStepsByTheirLength) {
  // The first step gives 10 and three quarters of the second give 15, which makes 25 of 60.
  EXPECT_FLOAT_EQ(WaveProgress({.steps = {{10}, {20}, {30}}}, 1, 0.25f), 25 / 60.0f);
  EXPECT_EQ(WaveProgress({.steps = {{0}}}, 0, 0.5f), 0);
}

TEST(WaveRulesTest, AMarkerShowsTheBestThatThePlayerCanStillGet) {
  using enum WaveRewardKind;
  // The default amount of 1 is well above the least amount that earns a mark; the 0.005 in the
  // last row is below it.
  const auto money = [](CurrencyType type, double amount = 1) -> RewardPtr {
    return std::make_shared<CurrencyReward>(type, amount);
  };
  const RewardPtr keys = money(CurrencyType::Keys), crystals = money(CurrencyType::Hard);
  const RewardPtr chest = std::make_shared<ChestReward>(ChestTier::Tier1);
  const RewardPtr points = std::make_shared<BattlePassExperienceReward>(5, TypeOfBattlePass::Base);
  // The rows come in contrasts: the same rewards under other rules give another mark. Keys and
  // crystals make a pack at the front, but elsewhere the keys drop out and the crystals stand
  // alone.
  const struct {
    WaveData wave;
    WaveRewardRules rules;
    WaveRewardKind mark;
  } cases[] = {
      {{.rewards = {crystals}, .saveRewards = {chest}}, {.isFirstPass = true}, Chest},
      {{.rewards = {crystals}, .saveRewards = {chest}}, {}, CurrencyHard},
      {{.rewards = {keys, crystals}}, {.isAtFront = true}, CurrencyPack},
      {{.rewards = {keys, crystals}}, {}, CurrencyHard},
      {{.rewards = {keys}}, {.isAtFront = true, .isKeysStorageFull = true}, None},
      {{.rewards = {points, keys}}, {.isAtFront = true}, CurrencyKeys},
      {{.rewards = {points}}, {.isAtFront = true}, BattlePassExp},
      {{.rewards = {points}}, {}, None},
      {{.rewards = {money(CurrencyType::Soft), crystals}}, {}, CurrencyHard},
      {{.rewards = {money(CurrencyType::Soft), points}}, {.isAtFront = true}, BattlePassExp},
      {{.rewards = {money(CurrencyType::Battle), money(CurrencyType::Soft2, 0.005), crystals}},
       {},
       CurrencyHard},
  };
  // The distance from the start of the table is the index of the failing row.
  for (const auto& each : cases) EXPECT_EQ(MarkOfWave(each.wave, each.rules), each.mark) << &each - cases;
}

// Each row holds the distance to the magnet and where the first two hops land. At 1200 and 5000
// both hops land right on the magnet.
TEST(BubbleTest, ItHopsTowardsTheMagnetAndNeverPastIt) {
  const float cases[][3] = {{1000, 800, 880}, {100, 0.1f, 0.15f}, {1200, 1200, 1200}, {5000, 5000, 5000}};
  for (const auto& [distance, first, second] : cases) {
    const auto hops = HopsTowards({}, {distance, 0});
    EXPECT_NEAR(hops[0].x, first, 0.01) << distance;
    EXPECT_NEAR(hops[1].x, second, 0.01) << distance;
  }
}

}  // namespace

}  // namespace Tovaru::Game
