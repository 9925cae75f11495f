#pragma once
#include "game/core/configs/common.h"

// The heroes that fight beside the castle: "heroes_config".
namespace Tovaru::Game {

struct HeroData {
  int32_t id = 0;            // chests name heroes by it
  std::string key;           // everything else does; it is also the id of the hero's unit
  std::string heroName;      // shown when the unit has no title
  bool isAvailable = false;  // takes part in the game
  RaritySlot rarity{};
  bool isTemporaryHero = false;  // comes only for a while, as a reward

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("key", self.key, {.required = true});
    field("name", self.heroName);
    field("isAvailable", self.isAvailable);
    field("rarity", self.rarity);
    field("is_temporary_hero", self.isTemporaryHero);
  }
};

struct HeroesConfig {
  int32_t spawnTime = 0;  // seconds until a fallen hero is back
  std::vector<HeroData> heroes;

  const HeroData* GetHero(int32_t id) const { return FindBy(heroes, &HeroData::id, id); }
  const HeroData* GetHero(const std::string& key) const { return FindBy(heroes, &HeroData::key, key); }

  static void Fields(auto& self, auto& field) {
    field("spawn_time", self.spawnTime, {.min = 0});
    field("heroes", self.heroes, {.required = true});
  }
};

}  // namespace Tovaru::Game
