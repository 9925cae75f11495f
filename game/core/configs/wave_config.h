#pragma once
#include "game/api/class_type.h"
#include "game/api/keys.h"
#include "game/core/configs/rewards.h"

// The places that are fought for and the waves of enemies that come there: "wave_config".
namespace Tovaru::Game {

using Components::ClassType;

// For what comes "every so many waves": with the multiples of the rate; with -1 always, with 0 never.
inline bool IsEvery(int32_t rate, int32_t waveNumber) {
  return rate == -1 || (rate != 0 && waveNumber % rate == 0);
}

struct WaveProperty {
  UnitPropertyKey key;
  std::string type;  // nobody reads it
  float value = 0;

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true});
    field("type", self.type);
    field("value", self.value, {.required = true, .min = 0});
  }
};

struct UnitsCount {
  ClassType type{};
  int32_t count = 0;

  static void Fields(auto& self, auto& field) {
    field("id", self.type, {.required = true});
    field("count", self.count, {.required = true, .min = 0});
  }
};

struct StepData {
  static constexpr size_t kSlots = 5;  // so many of its units count

  float duration = 0;  // seconds until the next step
  std::vector<UnitsCount> units;

  static void Fields(auto& self, auto& field) {
    field("time", self.duration, {.required = true, .min = 0});
    field("units", self.units, {.required = true});
  }
};

struct WaveData {
  std::vector<WaveProperty> properties;  // what every enemy of the wave gets
  std::vector<StepData> steps;
  std::vector<RewardPtr> rewards;      // each time it is beaten
  std::vector<RewardPtr> saveRewards;  // only the first time

  static void Fields(auto& self, auto& field) {
    field("stats", self.properties, {.required = true});
    field("steps", self.steps, {.required = true});
    field("rewards", self.rewards);
    field("save_rewards", self.saveRewards);
  }
};

struct UnitSkin {
  ClassType type{};
  std::string viewId;

  static void Fields(auto& self, auto& field) {
    field("id", self.type, {.required = true});
    field("view_id", self.viewId, {.required = true});
  }
};

struct RandomUnitSkins {
  int32_t id = 0;
  std::vector<UnitSkin> skins;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("skins", self.skins, {.required = true});
  }
};

struct WaveChest {
  ChestTier chestTier{};

  static void Fields(auto& self, auto& field) { field("chest_tire", self.chestTier, {.required = true}); }
};

// Also made while the game runs, for the waves that never end.
struct LocationData {
  std::vector<std::string> FindFaults() const;  // that no battle could be fought with

  std::string id;  // its name's parameter
  std::string viewId;
  float maxMineCapacity = 0;
  float rewardFactor = 0;
  std::optional<WaveChest> chestReward;  // once
  std::vector<UnitSkin> skins;
  std::vector<RandomUnitSkins> randomSkins;
  int32_t randomSkinsRate = 0;  // enemies change their looks after every so many waves; -1 each, 0 never
  std::vector<WaveData> waves;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("view_id", self.viewId, {.required = true});
    field("max_mine_capacity", self.maxMineCapacity, {.min = 0});
    field("reward_factor", self.rewardFactor, {.required = true, .min = 0});
    field("awards_chest", self.chestReward);
    field("units_skins", self.skins);
    field("random_units_skins", self.randomSkins);
    field("random_skins_rate", self.randomSkinsRate, {.min = -1});
    field("waves", self.waves, {.required = true});
  }
};

struct MapsDataConfig {
  static constexpr int32_t kPatterns = 4;

  std::vector<std::string> FindFaults() const;  // that no battle could be fought with

  float unitSpawnDuration = 0;          // nobody reads it: the patterns alone say when units come
  std::vector<int32_t> spawnPatterns;   // one is drawn for each step
  std::vector<LocationData> locations;  // in the order in which they are played

  static void Fields(auto& self, auto& field) {
    field("unit_spawn_duration", self.unitSpawnDuration, {.required = true, .min = 0, .max = 1});
    field("spawn_patterns", self.spawnPatterns, {.required = true});
    field("locations", self.locations, {.required = true});
  }
};

}  // namespace Tovaru::Game
