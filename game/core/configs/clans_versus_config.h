#pragma once
#include "game/core/configs/wave_config.h"

// The map that clans fight over: "clans_versus_config".
namespace Tovaru::Game {

struct VersusPointData {
  bool isBossPoint = false;
  std::string type;          // how the map shows it
  double restrictValue = 0;  // the number in the text that says who may attack
  LocationData location;

  static void Fields(auto& self, auto& field) {
    field("is_boss_point", self.isBossPoint);
    field("point_type", self.type, {.required = true});
    field("restrict_value", self.restrictValue);
    field("location", self.location, {.required = true});
  }
};

struct VersusTimeEvent {
  int32_t battleDelayTimer = 0;          // seconds that a point rests after a battle was won there
  int32_t repeatCounter = 0;             // more tries of a request that fails
  std::vector<double> timeEnergyPrices;  // crystals for the first refill, the second...; the last one stays

  static void Fields(auto& self, auto& field) {
    field("battle_delay_timer", self.battleDelayTimer, {.min = 0});
    field("repeat_counter", self.repeatCounter, {.min = 0, .max = 10});
    field("time_energy_prices", self.timeEnergyPrices, {.required = true});
  }
};

struct VersusEventChest {
  int32_t clanPlace = 0;  // whom it is for
  std::string chestViewId;
  std::vector<RewardPtr> rewards;

  static void Fields(auto& self, auto& field) {
    field("clan_place", self.clanPlace, {.required = true, .min = 1});
    field("chest_view_id", self.chestViewId);
    field("rewards", self.rewards, {.required = true});
  }
};

struct ClansVersusConfig {
  int32_t openClansId = 0;              // the location to be passed before there are clans
  std::vector<VersusPointData> points;  // each has its position, counted from 1, for an id
  VersusTimeEvent versusTime;
  std::vector<VersusEventChest> chests;

  static void Fields(auto& self, auto& field) {
    field("open_clans_location_index", self.openClansId);
    field("points", self.points, {.required = true});
    field("versus_time", self.versusTime, {.required = true});
    field("chests", self.chests, {.required = true});
  }
};

}  // namespace Tovaru::Game
