#pragma once
#include "game/core/configs/rewards.h"

// What the systems around the hub are tuned with: "hub_config".
namespace Tovaru::Game {

struct ConditionsConfig {
  int32_t battleSpeedLocationIndex = 0;  // passing it brings the button for the battle's speed

  static void Fields(auto& self, auto& field) {
    field("battle_speed_location_index", self.battleSpeedLocationIndex, {.min = 0});
  }
};

struct LevelData {
  float softTickSizeTime = 1;  // seconds
  float softTickSize = 2;      // gold, before the location's factor and the bonuses

  static void Fields(auto& self, auto& field) {
    field("softTickSizeTime", self.softTickSizeTime, {.min = 0});
    field("softTickSize", self.softTickSize, {.min = 0});
  }
};

struct MiningConfig {
  LevelData levelData;

  static void Fields(auto& self, auto& field) { field("level_data", self.levelData); }
};

struct CurrenciesConfig {
  std::vector<RewardPtr> startCurrencies;        // of a new player
  std::vector<RewardPtr> startBattleCurrencies;  // of each battle

  // The first entry of that currency counts; 0 without one.
  double GetStartCurrency(CurrencyType type) const { return Amount(startCurrencies, type); }
  double GetStartBattleCurrency(CurrencyType type) const { return Amount(startBattleCurrencies, type); }

  static void Fields(auto& self, auto& field) {
    field("start_currency", self.startCurrencies, {.required = true});
    field("start_battle_currency", self.startBattleCurrencies, {.required = true});
  }

 private:
  static double Amount(const std::vector<RewardPtr>& entries, CurrencyType type) {
    for (const RewardPtr& each : entries) {
      const auto* reward = dynamic_cast<const CurrencyReward*>(each.get());
      if (reward && reward->currency == type) return reward->amount;
    }
    return 0;
  }
};

// The price of ending a laboratory's work early, counted in steps of time.
struct LabsConfig {
  float timeSkip = 0;  // seconds
  float priceSkip = 0;
  CurrencyType currencyType{};

  static void Fields(auto& self, auto& field) {
    field("time_skip", self.timeSkip, {.required = true});
    field("price_skip", self.priceSkip, {.required = true});
    field("currency_Type", self.currencyType, {.required = true});
  }
};

struct DailyRewardsConfig {
  int32_t openLocation = 0;  // to be passed first
  int32_t seasonRepeatId = 0;

  static void Fields(auto& self, auto& field) {
    field("open_location", self.openLocation);
    field("season_repeat_id", self.seasonRepeatId);
  }
};

// Kept with the rest of the file, without any effect: keys that are won are never capped.
struct KeysStorageConfig {
  int32_t timeCountdown = 0;
  int32_t maxKeys = 0;
  int32_t adsTimeCountdown = 0;
  int32_t adsReward = 0;
  int32_t resetPrice = 0;

  static void Fields(auto& self, auto& field) {
    field("time_countdown", self.timeCountdown);
    field("max_keys", self.maxKeys);
    field("ads_time_countdown", self.adsTimeCountdown);
    field("ads_reward", self.adsReward);
    field("reset_price", self.resetPrice);
  }
};

// Fills with a share of the keys that battles bring, and is sold when it is full.
struct KeysBoxConfig {
  int32_t timeCountdown = 0;  // seconds that a full box stays
  int32_t maxKeys = 0;
  int32_t price = 0;        // crystals
  double rewardFactor = 0;  // a fraction

  static void Fields(auto& self, auto& field) {
    field("time_countdown", self.timeCountdown, {.min = 0});
    // One without room is always full, and its last chance would never leave the screen.
    field("max_keys", self.maxKeys, {.required = true, .min = 1});
    field("price", self.price, {.required = true, .min = 0});
    field("reward_factor", self.rewardFactor, {.required = true, .min = 0});
  }
};

struct HubConfig {
  ConditionsConfig conditions;
  MiningConfig mining;
  CurrenciesConfig currencies;
  LabsConfig labs;
  DailyRewardsConfig daily;
  KeysStorageConfig keysStorage;
  KeysBoxConfig keysBox;

  static void Fields(auto& self, auto& field) {
    field("conditions", self.conditions, {.required = true});
    field("mining", self.mining, {.required = true});
    field("currencies", self.currencies, {.required = true});
    field("labs", self.labs, {.required = true});
    field("daily_rewards", self.daily, {.required = true});
    field("keys_storage", self.keysStorage, {.required = true});
    field("keys_box", self.keysBox, {.required = true});
  }
};

}  // namespace Tovaru::Game
