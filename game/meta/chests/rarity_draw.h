#pragma once
#include "game/core/configs/chests_config.h"
#include "game/core/configs/heroes_config.h"

namespace Tovaru::Game {

// Chooses the rarities of one chest's slots for any rarity, one after the other.
class RarityDraw {
 public:
  explicit RarityDraw(const ChestData& chest);

  // The highest rarity whose own share is above the roll (0 to 1), or else the lowest that is left. None when
  // all are used up.
  std::optional<RaritySlot> Next(float roll, std::span<const HeroData* const> candidates);

 private:
  struct RarityData {
    RaritySlot rarity;
    float share;
    int32_t picksLeft;  // below 0: any number
  };
  std::vector<RarityData> left;  // the highest first
};

}  // namespace Tovaru::Game
