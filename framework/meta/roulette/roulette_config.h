#pragma once
#include "engine/data/fields.h"
#include "framework/core/roulette.h"

template <>
struct engine::Codec<Tovaru::GameCore::Features::Roulette::RouletteReward> {
  static void Read(const Json& json, Tovaru::GameCore::Features::Roulette::RouletteReward& value,
                   Reading& reading);
  static Json Write(const Tovaru::GameCore::Features::Roulette::RouletteReward& value);
};

// What the roulette is tuned with: "roulette_defaults.json".
namespace Tovaru::GameCore::Features::Roulette {

struct SpinPriceConfig {
  int32_t BeforeSpin = 0;  // it holds while fewer spins were paid for
  int32_t Price = 0;

  static void Fields(auto& self, auto& field) {
    field("before_spin", self.BeforeSpin, {.required = true});
    field("price", self.Price, {.required = true, .min = 0});
  }
};

// For games that turn tickets into money when a season ends.
struct ConversionConfig {
  float GoldFactor = 0, AdditionalGoldFactor = 0;
  int32_t Crystals = 0;
  float TicketsCount = 0;

  static void Fields(auto& self, auto& field) {
    field("gold_factor", self.GoldFactor);
    field("additional_gold_factor", self.AdditionalGoldFactor);
    field("crystals", self.Crystals);
    field("tickets_count", self.TicketsCount);
  }
};

// One slot.
struct RouletteRewardsConfig {
  int32_t Id = 0;
  int32_t TakenCount = 0;  // how often it can be won
  std::optional<RouletteReward> MainReward, AlternativeReward;

  static void Fields(auto& self, auto& field) {
    field("id", self.Id, {.required = true});
    field("taken_count", self.TakenCount, {.required = true, .min = 0});
    field("main_reward", self.MainReward);
    field("alternative_reward", self.AlternativeReward);
  }
};

// One season. Times are seconds.
struct RouletteElementConfig {
  int32_t Id = 0;
  int32_t Duration = 0, RechargeTime = 0;
  int32_t SlotRange = 1;      // how many slots, from where it is stopped, may win
  int32_t TimeSpin = 0;       // until it stops by itself
  float SpeedChangeSlot = 0;  // from one slot to the next
  std::vector<RouletteRewardsConfig> Rewards;

  static void Fields(auto& self, auto& field) {
    field("id", self.Id, {.required = true});
    field("duration", self.Duration);
    field("recharge_time", self.RechargeTime);
    field("slot_range", self.SlotRange, {.min = 1});
    field("time_spin", self.TimeSpin, {.min = 0});
    field("speed_change_slot", self.SpeedChangeSlot, {.min = 0});
    field("rewards", self.Rewards);
  }
};

struct ProbabilityElementConfig {
  int32_t Rarity = 0;
  float Probability = 0;  // the weight of each slot of that rarity

  static void Fields(auto& self, auto& field) {
    field("rarity", self.Rarity);
    field("probability", self.Probability, {.required = true, .min = 0});
  }
};

struct RouletteConfig {
  std::vector<SpinPriceConfig> SpinPriceConfigs;
  ConversionConfig Conversion;
  std::vector<RouletteElementConfig> ElementConfigs;
  std::vector<ProbabilityElementConfig> ProbabilityConfigs;
  int64_t RecoveryAdsTime = 0;
  int32_t AmountSpinForAds = 0;

  std::vector<std::string> FindFaults() const;
  const RouletteElementConfig* FindSeason(int32_t id) const;  // or none
  float WeightOf(int32_t rarity) const;                       // 0 without an entry

  static void Fields(auto& self, auto& field) {
    field("ticket_roll_price", self.SpinPriceConfigs, {.required = true});
    field("convertation", self.Conversion);
    field("roulette_list", self.ElementConfigs);
    field("probabilities", self.ProbabilityConfigs);
    field("recovery_ads_time", self.RecoveryAdsTime, {.required = true, .min = 0});
    field("amount_spin_for_ads", self.AmountSpinForAds, {.required = true, .min = 0});
  }
};

}  // namespace Tovaru::GameCore::Features::Roulette
