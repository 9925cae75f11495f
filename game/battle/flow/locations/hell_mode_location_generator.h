#pragma once
#include "game/core/configs/hell_mode_config.h"

namespace Tovaru::Game {

// Works out the waves of hell mode from its rules.
class HellModeLocationGenerator {
 public:
  explicit HellModeLocationGenerator(const HellModeConfig& config) : config(config) {}

  LocationData GenerateLocation() const;

 private:
  // Waves count from 1 here.
  std::vector<WaveProperty> StatsWith(float health) const;
  std::vector<UnitsCount> ShareOut(int32_t units, int32_t wave) const;
  bool HasAppeared(ClassType type, int32_t wave) const;
  float FactorOf(const UnitPropertyKey& key) const;

  const HellModeConfig& config;
};

}  // namespace Tovaru::Game
