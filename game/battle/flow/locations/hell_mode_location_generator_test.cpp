/*
 * Checks the generator against one small set of rules, which each test takes from Rules() and the
 * later two bend to their case. Expectations go by position, so the order of the lists in Rules()
 * matters, as does the order in which ShareOut gives its counts.
 */
#include "game/battle/flow/locations/hell_mode_location_generator.h"

#include <gmock/gmock.h>

namespace Tovaru::Game {
namespace {

using enum ClassType;
using testing::ElementsAre;

HellModeConfig Rules() {
  HellModeConfig config;
  config.wavesToGenerate = 7;
  config.baseStats = {{"health", "", 100}, {"damage", "", 1}, {"moveSpeed", "", 2}};
  config.statsFactors = {{"health", "", 10}, {"damage", "", 4}};
  config.unitsCount = 10;
  config.unitsCountStepFactors = {{1, 2.2f}, {2, 0.5f}};
  config.hellWavesRate = 3;
  config.hellWavesUnitsCountFactor = 1.1f;
  config.stepTime = 20;
  config.stepTimeFactors = {{1, 1.5f}, {2, 0.5f}};
  config.unitsCountFactors = {{Fast, 0.3f}, {Tank, 0.2f}, {Ranger, 0.7f}};
  config.unitsAppearWaves = {{Fast, 1}, {Tank, 2}, {Ranger, 4}, {Boss, 3}};
  config.unitsToBossCounter = 3;
  return config;
}

// Drops the classes; what remains is in the order Fast, Tank, Ranger, Boss, Meele.
std::vector<int32_t> CountsOf(const StepData& step) {
  std::vector<int32_t> counts;
  for (const UnitsCount& each : step.units) counts.push_back(each.count);
  return counts;
}

TEST(HellModeLocation, GrowsFromWaveToWave) {
  const HellModeConfig config = Rules();
  const LocationData location = HellModeLocationGenerator(config).GenerateLocation();
  EXPECT_THAT(location.FindFaults(), testing::IsEmpty());
  ASSERT_EQ(location.waves.size(), 6u);
  const WaveData& third = location.waves[2];
  EXPECT_EQ(third.properties[0].value, 150);
  EXPECT_EQ(third.properties[1].value, 37.5f);
  EXPECT_EQ(third.properties[2].value, 2);
  // 20 + 1.5 + 1.5, as the first wave adds nothing.
  EXPECT_EQ(third.steps[0].duration, 23);
  EXPECT_EQ(third.steps[1].duration, 11.5f);
  EXPECT_THAT(CountsOf(third.steps[0]), ElementsAre(4, 2, 0, 3, 1));
  // 8 units: 2 are fast, 1 of the remaining 6 is a tank, and 5 are left for 1 boss worth 3 and 2
  // fighters.
  EXPECT_THAT(CountsOf(third.steps[1]), ElementsAre(2, 1, 0, 1, 2));
}

TEST(HellModeLocation, SharesAreNotLostToRoundingNorToZeroes) {
  HellModeConfig config = Rules();
  // In float 0.7 times 10 rounds to 7; reckoned in double the same 0.7f would fall just short and
  // floor to 6.
  config.unitsCountFactors[0].factor = 0.7f;
  config.unitsAppearWaves.back().appearWave = 1;
  config.unitsToBossCounter = 0;
  config.statsFactors[1].valueFactor = 0;
  // With -1 each wave is due for a reward, so it is the empty list alone that keeps one from being
  // given.
  config.saveRewardsThreshold = -1;
  const WaveData first = HellModeLocationGenerator(config).GenerateLocation().waves[0];
  EXPECT_THAT(CountsOf(first.steps[0]), ElementsAre(7, 0, 0, 0, 3));
  EXPECT_EQ(first.properties[1].value, 100);
  EXPECT_TRUE(first.saveRewards.empty());
}

TEST(HellModeLocation, FirstTimeRewardsTakeTurns) {
  HellModeConfig config = Rules();
  const RewardPtr a = std::make_shared<CurrencyReward>(), b = std::make_shared<ChestReward>();
  config.rewards = {a};
  config.rewardsThreshold = -1;
  config.saveRewards = {a, b};
  config.saveRewardsThreshold = 2;
  std::vector<RewardPtr> given;
  const LocationData location = HellModeLocationGenerator(config).GenerateLocation();
  for (const WaveData& wave : location.waves) {
    EXPECT_EQ(wave.rewards, config.rewards);
    given.push_back(wave.saveRewards.empty() ? nullptr : wave.saveRewards[0]);
  }
  // Waves 2, 4 and 6 are due; the turn moves on only when one is given.
  EXPECT_THAT(given, ElementsAre(nullptr, a, nullptr, b, nullptr, a));
}

}  // namespace
}  // namespace Tovaru::Game
