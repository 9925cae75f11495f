#pragma once
#include "game/core/configs/battle_pass_triggers.h"

// The game's main file, known before all others: "main_config".
namespace Tovaru::Game {

struct BattlePassTypes {
  int32_t battlePassId = 0;
  TypeOfBattlePass type{};

  static void Fields(auto& self, auto& field) {
    field("battle_pass_id", self.battlePassId, {.required = true});
    field("type", self.type);
  }
};

struct CurrencyRate {
  int32_t locationIndex = 0;
  int32_t goldRate = 0;  // for a crystal

  static void Fields(auto& self, auto& field) {
    field("location_index", self.locationIndex, {.required = true});
    field("gold_rate", self.goldRate, {.required = true, .min = 0});
  }
};

struct CrystalsToGoldCoefficient {
  TypeOfCrystalsCoefficient type{};
  float coefficient = 0;

  static void Fields(auto& self, auto& field) {
    field("type", self.type, {.required = true});
    field("coef", self.coefficient, {.required = true, .min = 0});
  }
};

// Now and then an upgrade bought with gold opens an offer: several levels at once for crystals.
struct CrystalsPaidPropertyUpgrade {
  int32_t afterBattleCount = 0;  // battles between two offers
  float chance = 0;
  int32_t upgradeHardMin = 0;   // crystals, at least
  int32_t upgradeLevelMin = 0;  // levels
  int32_t upgradeLevelMax = 0;  // fewer than this
  int32_t duration = 0;         // battles

  static void Fields(auto& self, auto& field) {
    field("after_battle_count", self.afterBattleCount);
    field("chance", self.chance, {.min = 0, .max = 1});
    field("upgrade_hard_min", self.upgradeHardMin, {.required = true});
    field("upgrade_level_min", self.upgradeLevelMin, {.required = true});
    field("upgrade_level_max", self.upgradeLevelMax, {.required = true});
    field("duration", self.duration);
  }
};

// What the cards of a hero are worth who needs no more of them.
struct HeroOverCardsCoeff {
  RaritySlot rarity{};
  TypeOfCrystalsCoefficient coefficient{};
  int32_t value = 0;  // crystals for a card

  static void Fields(auto& self, auto& field) {
    field("rarity_id", self.rarity, {.required = true});
    field("coef", self.coefficient, {.required = true});
    field("value", self.value, {.required = true});
  }
};

struct MainConfig {
  std::string productName, version;  // labels only
  bool debugMode = false;            // promo codes can change it while the game runs
  int32_t battleBodyLiveTime = 0;    // milliseconds
  int32_t battleBodyCastleLiveTime = 0;
  std::vector<BPTriggerPtr> battlePassTriggers;
  std::vector<BattlePassTypes> battlePassTypes;
  std::vector<CurrencyRate> currencyRates;
  std::vector<CrystalsToGoldCoefficient> crystalsToGoldCoefficients;
  CrystalsPaidPropertyUpgrade crystalsPaidPropertyUpgrade;
  std::vector<HeroOverCardsCoeff> heroOverCardsCoeffs;

  // The gold that a crystal is worth at a location. One without a rate has that of the first; what the file
  // leaves out counts 1.
  float GoldPerCrystal(TypeOfCrystalsCoefficient type, int32_t locationIndex) const;

  static void Fields(auto& self, auto& field) {
    field("product", self.productName);
    field("version", self.version);
    field("debug", self.debugMode);
    field("battle_body_live_time", self.battleBodyLiveTime, {.min = 0});
    field("battle_body_castle_live_time", self.battleBodyCastleLiveTime, {.min = 0});
    field("battle_pass_triggers", self.battlePassTriggers);
    field("battle_pass_types", self.battlePassTypes);
    field("currency_rate", self.currencyRates, {.required = true});
    field("crystals_to_gold_coeffs", self.crystalsToGoldCoefficients, {.required = true});
    field("crystals_paid_property_upgrade", self.crystalsPaidPropertyUpgrade, {.required = true});
    field("hero_over_cards_coeffs", self.heroOverCardsCoeffs, {.required = true});
  }
};

}  // namespace Tovaru::Game
