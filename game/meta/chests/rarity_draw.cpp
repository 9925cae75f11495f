/*
 * Keeps a chest's rarities, highest first, and uses up their picks as the slots are drawn.
 */
#include "game/meta/chests/rarity_draw.h"

namespace Tovaru::Game {

RarityDraw::RarityDraw(const ChestData& chest) {
  for (const RarityDescription& each : chest.rarities) {
    left.push_back({each.rarity, chest.ShareOf(each), each.maxCount});
  }
  std::stable_sort(left.begin(), left.end(), [](auto& a, auto& b) { return a.rarity > b.rarity; });
}

std::optional<RaritySlot> RarityDraw::Next(float roll, std::span<const HeroData* const> candidates) {
  if (left.empty()) return std::nullopt;
  auto isLowest = [this](const auto& each) { return each.rarity == left.back().rarity; };
  // With no hero of the lowest rarity, it cannot serve as the fallback below.
  if (std::none_of(candidates.begin(), candidates.end(), [&](auto* hero) { return isLowest(*hero); })) {
    left.erase(std::find_if(left.begin(), left.end(), isLowest));
    if (left.empty()) return std::nullopt;
  }
  // Shares are not summed: with 0.1, 0.3 and 0.6, a roll of 0.2 takes the second and 0.9 the last.
  RarityData& drawn = *std::find_if(left.begin(), left.end(),
                                    [&](auto& each) { return roll < each.share || isLowest(each); });
  // Copied first, since the erasing below can invalidate the reference.
  const RaritySlot rarity = drawn.rarity;
  if (drawn.picksLeft > 0) --drawn.picksLeft;
  std::erase_if(left, [](const RarityData& each) { return each.picksLeft == 0; });
  return rarity;
}

}  // namespace Tovaru::Game
