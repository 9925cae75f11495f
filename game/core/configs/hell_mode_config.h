#pragma once
#include "game/core/configs/wave_config.h"

// Waves without end, made by rule, and the table of those who went furthest: "hell_mode_config".
namespace Tovaru::Game {

struct FakePlayer {
  std::string name;
  std::string icon;
  int32_t wave = 0;   // the furthest
  int32_t place = 0;  // given by the table of leaders

  static void Fields(auto& self, auto& field) {
    field("name", self.name, {.required = true});
    field("icon", self.icon);
    field("wave", self.wave, {.required = true, .min = 0});
    field("Place", self.place);
  }
};

struct WavePropertyFactors {
  UnitPropertyKey key;
  std::string type;  // nobody reads it
  float valueFactor = 0;

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true});
    field("type", self.type);
    field("value_factor", self.valueFactor, {.required = true});
  }
};

struct UnitsAppearWave {
  ClassType type{};
  int32_t appearWave = 0;  // counted from 1

  static void Fields(auto& self, auto& field) {
    field("id", self.type, {.required = true});
    field("appear_wave", self.appearWave, {.required = true});
  }
};

// Lists of these are read by position: the first is added from wave to wave, the second makes the wave's
// second step from its first.
struct StepFactor {
  int32_t stepId = 0;
  float factor = 0;

  static void Fields(auto& self, auto& field) {
    field("step_id", self.stepId);
    field("factor", self.factor, {.required = true});
  }
};

struct UnitCountFactor {
  ClassType type{};
  float factor = 0;  // of the units that are still to be placed

  static void Fields(auto& self, auto& field) {
    field("id", self.type, {.required = true});
    field("factor", self.factor, {.required = true, .min = 0, .max = 1});
  }
};

struct HellModeConfig {
  std::vector<std::string> FindFaults() const;  // that no battle could be fought with

  int32_t openLocation = 0;
  int32_t wavesToGenerate = 0;  // one less than this

  int32_t maxEnergy = 0;           // a battle takes one
  float energyRegenRate = 0;       // seconds
  float energyByAdsRegenRate = 0;  // seconds between two refills for an ad
  float energyHardPrice = 0;       // crystals for a refill
  int32_t energyRealShopId = 0;    // the shop's item that refills

  std::string locationViewId;
  float rewardFactor = 0;
  int32_t rewardsThreshold = 0;  // every so many waves
  std::vector<RewardPtr> rewards;
  int32_t saveRewardsThreshold = 0;  // every so many waves one of the next list, in turn
  std::vector<RewardPtr> saveRewards;
  std::vector<RandomUnitSkins> randomUnitSkins;
  int32_t randomSkinsRate = 0;

  std::vector<WaveProperty> baseStats;
  std::vector<WavePropertyFactors> statsFactors;
  int32_t hellWavesRate = 0;  // every so many waves more units come
  float hellWavesUnitsCountFactor = 0;
  float stepTime = 0;  // seconds
  std::vector<StepFactor> stepTimeFactors;
  std::vector<UnitsAppearWave> unitsAppearWaves;
  int32_t unitsCount = 0;
  std::vector<StepFactor> unitsCountStepFactors;
  std::vector<UnitCountFactor> unitsCountFactors;
  int32_t unitsToBossCounter = 0;  // a boss comes in place of so many units

  std::vector<FakePlayer> fakePlayers;
  int32_t fakeMinPlace = 0;

  static void Fields(auto& self, auto& field) {
    field("hellmode_open_location", self.openLocation);
    field("waves_to_generate", self.wavesToGenerate, {.required = true});
    field("max_energy", self.maxEnergy, {.required = true, .min = 0});
    field("energy_regen_rate", self.energyRegenRate, {.min = 0});
    field("energy_by_ads_regen_rate", self.energyByAdsRegenRate, {.min = 0});
    field("energy_hard_price", self.energyHardPrice, {.required = true, .min = 0});
    field("energy_real_shop_id", self.energyRealShopId);
    field("location_view_id", self.locationViewId, {.required = true});
    field("reward_factor", self.rewardFactor, {.required = true, .min = 0});
    field("rewards_threshold", self.rewardsThreshold, {.min = -1});
    field("rewards", self.rewards);
    field("save_rewards_threshold", self.saveRewardsThreshold, {.min = -1});
    field("save_rewards", self.saveRewards);
    field("random_units_skins", self.randomUnitSkins, {.required = true});
    field("random_skins_rate", self.randomSkinsRate, {.min = -1});
    field("base_stats", self.baseStats, {.required = true});
    field("stats_factors", self.statsFactors, {.required = true});
    field("hell_waves_rate", self.hellWavesRate, {.min = -1});
    field("hell_waves_units_count_factor", self.hellWavesUnitsCountFactor, {.min = 0});
    field("step_time", self.stepTime, {.required = true, .min = 0});
    field("step_time_factors", self.stepTimeFactors, {.required = true});
    field("units_appear_waves", self.unitsAppearWaves, {.required = true});
    field("units_count", self.unitsCount, {.required = true, .min = 0});
    field("units_count_step_factors", self.unitsCountStepFactors, {.required = true});
    field("units_count_factors", self.unitsCountFactors, {.required = true});
    field("units_to_boss_counter", self.unitsToBossCounter, {.min = 0});
    field("fake_players", self.fakePlayers);
    field("fake_min_place", self.fakeMinPlace);
  }
};

}  // namespace Tovaru::Game
