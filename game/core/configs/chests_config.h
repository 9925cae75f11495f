#pragma once
#include "game/core/configs/rewards.h"

// What chests hold and where they come from: "chests_config".
namespace Tovaru::Game {

// How the cards of one rarity come out of a chest.
struct RarityDescription {
  int32_t maxCount = 0;  // how many slots for any rarity it can fill; below 0 all of them
  RaritySlot rarity{};
  int32_t weight = 0;
  int32_t minCards = 0;
  int32_t maxCards = 0;  // fewer than this

  static void Fields(auto& self, auto& field) {
    field("max_count", self.maxCount, {.required = true});
    field("rarity", self.rarity, {.required = true});
    field("weight", self.weight, {.required = true, .min = 0});
    field("min_cards", self.minCards, {.required = true, .min = 0});
    field("max_cards", self.maxCards, {.required = true, .min = 0});
  }
};

struct DefaultCard {
  int32_t id = 0;  // of the hero
  int32_t count = 0;

  static void Fields(auto& self, auto& field) {
    field("id_card", self.id, {.required = true});
    field("count", self.count, {.required = true, .min = 0});
  }
};

struct ChestData {
  std::string id;
  int32_t timeOpen = 0;  // seconds until it can be opened
  ChestTier tier{};
  std::vector<RarityDescription> rarities;
  std::vector<RaritySlot> cardSlots;  // each gives cards of one hero
  std::vector<RewardPtr> rewards;
  std::vector<DefaultCard> defaultCards;  // come out every time

  // The part of all weights that a rarity has, out of `whole`; 0 when there are none.
  float ShareOf(const RarityDescription& rarity, int32_t whole = 1) const;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("time_open", self.timeOpen, {.min = 0});
    field("tier", self.tier, {.required = true});
    field("rare_description", self.rarities, {.required = true});
    field("card_slots", self.cardSlots, {.required = true});
    field("rewards", self.rewards);
    field("cards_by_default", self.defaultCards);
  }
};

// One of these CurrencyRandomRewards comes out of every chest of the tier.
struct ChestProbabilityRewardContainer {
  ChestTier tier{};
  std::vector<RewardPtr> rewards;

  static void Fields(auto& self, auto& field) {
    field("tier", self.tier, {.required = true});
    field("rewards", self.rewards, {.required = true});
  }
};

struct ChestLocationData {
  std::string idChest;
  ChestTier tier{};

  static void Fields(auto& self, auto& field) {
    field("id_chest", self.idChest, {.required = true});
    field("tier", self.tier, {.required = true});
  }
};

// Which chest a tier means while this is the last location passed (0 also before).
struct LocationChests {
  int32_t idLocation = 0;
  std::vector<ChestLocationData> chests;

  static void Fields(auto& self, auto& field) {
    field("id_location", self.idLocation, {.required = true});
    field("chests", self.chests, {.required = true});
  }
};

struct HeroAvailableLocation {
  int32_t idHero = 0;
  int32_t idLocation = 0;  // from here on chests won in battles can hold its cards

  static void Fields(auto& self, auto& field) {
    field("id_hero", self.idHero, {.required = true});
    field("id_location", self.idLocation, {.required = true});
  }
};

struct ChestsConfig {
  std::vector<ChestData> chests;
  std::vector<ChestProbabilityRewardContainer> randomRewards;
  std::vector<LocationChests> locationChests;
  std::vector<HeroAvailableLocation> heroAvailableLocations;

  const ChestData* GetChest(const std::string& id) const { return FindBy(chests, &ChestData::id, id); }
  std::span<const RewardPtr> GetRandomRewards(ChestTier tier) const;
  std::string GetLocationChest(int32_t location, ChestTier tier) const;  // "" when it has none

  static void Fields(auto& self, auto& field) {
    field("chests", self.chests, {.required = true});
    field("chest_random_rewards", self.randomRewards, {.required = true});
    field("location_chests", self.locationChests, {.required = true});
    field("hero_available", self.heroAvailableLocations, {.required = true});
  }
};

}  // namespace Tovaru::Game
