/*
 * Holds the rules that tie several fields of the battle configurations together, for ordinary
 * locations as well as the hard and hell modes. Each FindFaults makes its own WaveRules, runs its
 * checks through Expect and hands over the sentences gathered there. An empty list means that the
 * record passed.
 */
#include "engine/core/format.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/core/configs/hell_mode_config.h"

// What battles cannot be fought without. Files from a server are held to it when they are loaded.
namespace Tovaru::Game {
namespace {

constexpr int32_t kMostUnitsOfStep = 1000, kMostWaves = 10000;
constexpr float kLargestFactor = 100;

class WaveRules {
 public:
  // Notes a fault and goes on, so one pass reports all that fail. It doesn't guard the code after
  // it: later checks still run on the faulty record and must cope with it. The values are
  // evaluated even when the condition holds.
  template <class... Values>
  void Expect(bool isTrue, std::string_view sentence, const Values&... values) {
    if (!isTrue) faults.push_back(engine::Format(sentence, values...));
  }

  void CheckWave(const WaveData& wave) {
    CheckStats(wave.properties);
    Expect(!wave.steps.empty(), "a wave has no steps");
    for (const StepData& step : wave.steps) {
      Expect(step.units.size() >= StepData::kSlots, "a step has {0} \"units\", and needs {1}",
             step.units.size(), StepData::kSlots);
      for (const UnitsCount& each : step.units) {
        ExpectEnemy(each.type);
        Expect(each.count <= kMostUnitsOfStep, "no field holds {0} units", each.count);
      }
    }
  }

  void CheckStats(const std::vector<WaveProperty>& stats) {
    for (const WaveProperty& each : stats) {
      // The search gives the first entry with the key, so a later one with the same key finds
      // another address than its own. For health, damage, health only the third entry is reported.
      Expect(FindBy(stats, &WaveProperty::key, each.key) == &each, "{0} stands there twice", each.key.Text());
    }
  }

  void ExpectEnemy(ClassType type) {
    // A range check, so it relies on Meele and Boss being the ends of the enemy classes.
    Expect(type >= ClassType::Meele && type <= ClassType::Boss, "there is no unit of class {0}", type);
  }

  void CheckRandomLooks(const std::vector<RandomUnitSkins>& sets, int32_t rate) {
    // A rate of 0 never changes the looks, so only then may the sets be empty.
    Expect(rate == 0 || !sets.empty(), "\"random_units_skins\" has nothing to choose from");
  }

  std::vector<std::string> faults;
};

}  // namespace

std::vector<std::string> LocationData::FindFaults() const {
  WaveRules rules;
  rules.Expect(waves.size() >= 2, "it needs two waves at least");  // the last is known by being moved into
  for (const WaveData& wave : waves) rules.CheckWave(wave);
  rules.CheckRandomLooks(randomSkins, randomSkinsRate);
  // The list is a member, not a local variable, and would be copied without the move.
  return std::move(rules.faults);
}

std::vector<std::string> MapsDataConfig::FindFaults() const {
  WaveRules rules;
  rules.Expect(!spawnPatterns.empty(), "there are no \"spawn_patterns\"");
  for (int32_t pattern : spawnPatterns) {
    // With four patterns, 0 to 3 pass.
    rules.Expect(pattern >= 0 && pattern < kPatterns, "there is no spawn pattern {0}", pattern);
  }
  // The waves inside the locations are not looked at here; that is the part of
  // LocationData::FindFaults.
  rules.Expect(!locations.empty(), "there are no locations");
  return std::move(rules.faults);
}

std::vector<std::string> HardModeConfig::FindFaults() const {
  WaveRules rules;
  rules.Expect(!locations.empty(), "there are no locations");
  return std::move(rules.faults);
}

std::vector<std::string> HellModeConfig::FindFaults() const {
  WaveRules rules;
  rules.Expect(wavesToGenerate >= 3, "\"waves_to_generate\" gives fewer than two waves");
  rules.Expect(wavesToGenerate <= kMostWaves && unitsCount <= kMostUnitsOfStep,
               "its waves or units are too many");
  const auto expectFactor = [&](float factor) {
    // Both bounds are inclusive. A NaN fails the comparisons and is reported too.
    rules.Expect(factor >= 0 && factor <= kLargestFactor, "units cannot grow by {0}", factor);
  };
  expectFactor(hellWavesUnitsCountFactor);
  for (const auto& each : unitsCountStepFactors) expectFactor(each.factor);
  rules.CheckStats(baseStats);
  for (const UnitPropertyKey& key : {UnitPropertyKeys::health, UnitPropertyKeys::damage}) {
    // Either entry missing is enough for the fault: a base without a factor is refused just like a
    // factor without a base.
    rules.Expect(
        FindBy(baseStats, &WaveProperty::key, key) && FindBy(statsFactors, &WavePropertyFactors::key, key),
        "\"{0}\" needs a base and a factor", key.Text());
  }
  rules.Expect(stepTimeFactors.size() >= 2 && unitsCountStepFactors.size() >= 2,
               "the factors of steps need two entries each");

  // Bosses and plain fighters come without a factor of their own, and take the last two slots of a step.
  rules.Expect(unitsCountFactors.size() + 2 == StepData::kSlots, "\"units_count_factors\" needs 3 classes");
  auto expectAppearance = [&](ClassType type) {
    rules.ExpectEnemy(type);
    rules.Expect(FindBy(unitsAppearWaves, &UnitsAppearWave::type, type),
                 "\"units_appear_waves\" lacks class {0}", type);
  };
  for (const UnitCountFactor& each : unitsCountFactors) expectAppearance(each.type);
  // Bosses have no entry in unitsCountFactors, so the loop above doesn't reach them.
  expectAppearance(ClassType::Boss);
  rules.CheckRandomLooks(randomUnitSkins, randomSkinsRate);
  return std::move(rules.faults);
}

}  // namespace Tovaru::Game
