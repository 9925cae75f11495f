#pragma once
#include "game/api/keys.h"
#include "game/core/configs/common.h"

// What enemies drop, what the double speed costs, and how the rewarding dog comes: "battle_reward_config".
namespace Tovaru::Game {

// Lies where an enemy has died, until it is tapped or its time is over.
struct TapChanceData {
  CurrencyType type{};
  float chance = 0;    // a fraction, for every enemy
  float value = 0;     // the amount
  float liveTime = 0;  // seconds

  static void Fields(auto& self, auto& field) {
    field("currency_type", self.type, {.required = true});
    field("chance", self.chance, {.required = true, .min = 0, .max = 1});
    field("value", self.value, {.required = true});
    field("live_time", self.liveTime, {.required = true, .min = 0});
  }
};

// A property with the least and the most levels that it may be given at once.
struct IntervalPropertyData {
  UnitPropertyKey propertyKey;
  float startValue = 0;
  float endValue = 0;

  static void Fields(auto& self, auto& field) {
    field("propertyKey", self.propertyKey, {.required = true});
    field("startValue", self.startValue, {.required = true, .min = 0});
    field("endValue", self.endValue, {.required = true, .min = 0});
  }
};

struct DogMopsData {
  std::string unitId;
  // Without these lists, battles go by those in the dog's own files.
  std::optional<std::vector<int32_t>> locations;  // where it comes
  std::optional<std::vector<int32_t>> waves;
  int32_t chance = 0;  // per cent; above 100 it always comes
  int32_t count = 0;
  float castleHealthThreshold = 0;   // a fraction: it mends only what is worse off
  float castleHealthAddChance = 0;   // a fraction
  float castleHealthAddPercent = 0;  // of the castle's full health, as a fraction
  std::optional<std::vector<IntervalPropertyData>> upgradesFree;
  std::optional<std::vector<IntervalPropertyData>> upgradesAds;

  static void Fields(auto& self, auto& field) {
    field("unit_id", self.unitId, {.required = true});
    field("locations", self.locations);
    field("waves", self.waves);
    field("chance", self.chance);
    field("count", self.count);
    field("castle_health_threashold", self.castleHealthThreshold, {.min = 0, .max = 1});
    field("caslte_health_add_chance", self.castleHealthAddChance, {.min = 0, .max = 1});
    field("caslte_health_add_percent", self.castleHealthAddPercent, {.min = 0, .max = 1});
    field("upgrades_free", self.upgradesFree);
    field("upgrades_ads", self.upgradesAds);
  }
};

struct BattleRewardConfig {
  std::vector<TapChanceData> tapChances;
  std::vector<CurrencyType> endBattleAds;  // nobody reads it
  bool useSpeedX2Timer = false;            // the double speed is sold as time, else it is free
  std::vector<double> speedX2Cost;         // crystals for each package of time; 0 for watching an ad
  double baseSpeedX2Cost = 0;              // nobody reads it
  std::vector<int64_t> speedX2Time;        // seconds in each package
  std::string x2TutorialBlockId;           // the episode that shows the double speed
  std::optional<DogMopsData> dogMops;

  static void Fields(auto& self, auto& field) {
    field("tap_chances", self.tapChances, {.required = true});
    field("end_battle_ads", self.endBattleAds);
    field("use_speed_x2_time", self.useSpeedX2Timer);
    field("speed_x2_cost", self.speedX2Cost, {.required = true});
    field("base_speed_x2_cost", self.baseSpeedX2Cost);
    field("speed_x2_time", self.speedX2Time, {.required = true});
    field("x2_tutorial_block_id", self.x2TutorialBlockId);
    field("dog_mops", self.dogMops);
  }
};

}  // namespace Tovaru::Game
