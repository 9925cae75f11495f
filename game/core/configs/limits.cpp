/*
 * Checks loaded configs against bounds, one overload for each config type, and answers only yes or
 * no.
 */
#include "game/core/configs/limits.h"

#include "game/core/configs/all_configs.h"

namespace Tovaru::Game {

namespace {

// These bounds are inclusive: 10 repeats pass, 11 do not.
constexpr int32_t kMostRepeats = 10, kMostInPack = 100, kMostHeroSlots = 100;

// The check for emptiness is needed because all_of is true for an empty list.
bool CanBeShown(const UpgradePropertyData& property) {
  return !property.levels.empty() && std::ranges::all_of(property.levels, [](const auto& level) {
    return level.formatType >= FormatType::None && level.formatType <= FormatType::Multiplier;
  });
}

}  // namespace

bool IsWithinLimits(const ClansVersusConfig& config) {
  return config.versusTime.repeatCounter <= kMostRepeats;
}

// A box without room is always full, and its last chance would never leave the screen.
bool IsWithinLimits(const HubConfig& config) { return config.keysBox.maxKeys > 0; }

// One item with too large a pack rejects the whole shop; an empty shop passes.
bool IsWithinLimits(const ShopConfig& config) {
  return std::ranges::all_of(config.shopItems,
                             [](const auto& item) { return item.ratioPack <= kMostInPack; });
}

bool IsWithinLimits(const SlotsConfig& config) { return config.countSlots <= kMostHeroSlots; }

// Health and damage must both be there, and each property must have levels of a known format.
bool IsWithinLimits(const UpgradePropertiesConfig& config) {
  return config.GetProperty(UnitPropertyKeys::health) && config.GetProperty(UnitPropertyKeys::damage) &&
         std::ranges::all_of(config.properties, CanBeShown);
}

}  // namespace Tovaru::Game
