/*
 * Builds a whole location out of a HellModeConfig. GenerateLocation carries health, unit count and
 * step time from wave to wave, rounds the units only when a wave is made, and has StatsWith and
 * ShareOut turn them into stats and counts per class. The generator holds a reference to the
 * config, which must outlive it.
 */
#include "game/battle/flow/locations/hell_mode_location_generator.h"

namespace Tovaru::Game {

// All of it is reckoned in float, as the files were tuned: 0.7 of 10 units are 7.
LocationData HellModeLocationGenerator::GenerateLocation() const {
  LocationData location;
  location.viewId = config.locationViewId;
  location.rewardFactor = config.rewardFactor;
  location.randomSkins = config.randomUnitSkins;
  location.randomSkinsRate = config.randomSkinsRate;

  const WaveProperty* baseHealth = FindBy(config.baseStats, &WaveProperty::key, UnitPropertyKeys::health);
  float health = baseHealth ? baseHealth->value : 0;
  float total = float(config.unitsCount);
  float time = config.stepTime;
  size_t nextSaveReward = 0;
  // Stops one short of wavesToGenerate: 7 gives the waves 1 to 6.
  for (int32_t number = 1; number < config.wavesToGenerate; ++number) {
    if (number > 1) {
      // The growth itself grows with the number: from 100 with a factor of 10, wave 3 has 100 + 20
      // + 30 = 150.
      health += FactorOf(UnitPropertyKeys::health) * float(number);
      total += config.unitsCountStepFactors.at(0).factor;
      time += config.stepTimeFactors.at(0).factor;
    }
    const bool isHell = IsEvery(config.hellWavesRate, number);
    const float first = std::ceil(isHell ? total * config.hellWavesUnitsCountFactor : total);
    // Taken from the rounded first step: 14.4 units in a hell wave with a factor of 1.1 are 15.84,
    // so 16, and half of that is 8.
    const float second = std::ceil(config.unitsCountStepFactors.at(1).factor * first);

    WaveData& wave = location.waves.emplace_back();
    wave.properties = StatsWith(health);
    wave.steps = {{time, ShareOut(int32_t(first), number)},
                  {time * config.stepTimeFactors.at(1).factor, ShareOut(int32_t(second), number)}};
    if (IsEvery(config.rewardsThreshold, number)) wave.rewards = config.rewards;
    if (IsEvery(config.saveRewardsThreshold, number) && !config.saveRewards.empty())
      wave.saveRewards = {config.saveRewards[nextSaveReward++ % config.saveRewards.size()]};
  }
  return location;
}

std::vector<WaveProperty> HellModeLocationGenerator::StatsWith(float health) const {
  const float divisor = FactorOf(UnitPropertyKeys::damage);
  std::vector<WaveProperty> stats = config.baseStats;
  for (WaveProperty& stat : stats) {
    if (stat.key == UnitPropertyKeys::health) stat.value = health;
    // A factor that is zero or missing would divide by zero, so damage then equals health.
    if (stat.key == UnitPropertyKeys::damage) stat.value = divisor == 0 ? health : health / divisor;
  }
  return stats;
}

// Each class takes its share of what those before it have left; plain fighters are the rest.
std::vector<UnitsCount> HellModeLocationGenerator::ShareOut(int32_t units, int32_t wave) const {
  // 16 units in wave 3 with shares of 0.3 and 0.2: 4 go to the first, 2 of the remaining 12 to the
  // second. Of the 10 left, at 3 units to a boss, 3 bosses stand for 9 and 1 fighter remains.
  std::vector<UnitsCount> counts;
  for (const UnitCountFactor& share : config.unitsCountFactors) {
    const int32_t count =
        HasAppeared(share.type, wave) ? int32_t(std::floor(share.factor * float(units))) : 0;
    counts.push_back({share.type, count});
    units -= count;
  }
  const bool hasBosses = config.unitsToBossCounter > 0 && HasAppeared(ClassType::Boss, wave);
  const int32_t bosses = hasBosses ? units / config.unitsToBossCounter : 0;
  counts.push_back({ClassType::Boss, bosses});
  counts.push_back({ClassType::Meele, units - bosses * config.unitsToBossCounter});
  return counts;
}

bool HellModeLocationGenerator::HasAppeared(ClassType type, int32_t wave) const {
  const UnitsAppearWave* first = FindBy(config.unitsAppearWaves, &UnitsAppearWave::type, type);
  return first && wave >= first->appearWave;
}

float HellModeLocationGenerator::FactorOf(const UnitPropertyKey& key) const {
  const WavePropertyFactors* factor = FindBy(config.statsFactors, &WavePropertyFactors::key, key);
  return factor ? factor->valueFactor : 0;
}

}  // namespace Tovaru::Game
