#pragma once

namespace Tovaru::Game {

struct ClansVersusConfig;
struct HubConfig;
struct ShopConfig;
struct SlotsConfig;
struct UpgradePropertiesConfig;

// Whether the game can be played at all with such a file. Those of waves say it with their FindFaults.
bool IsWithinLimits(const ClansVersusConfig& config);
bool IsWithinLimits(const HubConfig& config);
bool IsWithinLimits(const ShopConfig& config);
bool IsWithinLimits(const SlotsConfig& config);
bool IsWithinLimits(const UpgradePropertiesConfig& config);

}  // namespace Tovaru::Game
