/*
 * Looks up a rarity's share of the weights and a tier's rewards or chest, with 0 or an empty
 * result when nothing fits.
 */
#include "game/core/configs/chests_config.h"

namespace Tovaru::Game {

float ChestData::ShareOf(const RarityDescription& rarity, int32_t whole) const {
  int64_t sum = 0;
  for (const RarityDescription& each : rarities) sum += each.weight;
  // Multiplies in 64 bits before dividing. With weights 1 and 3 and a whole of 100, the shares are
  // 25 and 75.
  return sum > 0 ? float(int64_t(rarity.weight) * whole) / float(sum) : 0;
}

std::span<const RewardPtr> ChestsConfig::GetRandomRewards(ChestTier tier) const {
  const auto* container = FindBy(randomRewards, &ChestProbabilityRewardContainer::tier, tier);
  return container ? std::span(container->rewards) : std::span<const RewardPtr>();
}

std::string ChestsConfig::GetLocationChest(int32_t location, ChestTier tier) const {
  const auto* here = FindBy(locationChests, &LocationChests::idLocation, location);
  const auto* chest = here ? FindBy(here->chests, &ChestLocationData::tier, tier) : nullptr;
  return chest ? chest->idChest : "";
}

}  // namespace Tovaru::Game
