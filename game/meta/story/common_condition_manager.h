#pragma once
#include "game/core/configs/hub_config.h"
#include "game/core/configs/shop_config.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

// What the player's progress has opened that belongs to no single feature.
class ICommonConditionManager {
 public:
  virtual ~ICommonConditionManager() = default;
  virtual bool IsVisibleSpeedButton() const = 0;  // of the battle

  // Parts of the shop: its blocks ask, and so does the badge of its tab.
  virtual bool HasChests() const = 0;
  virtual bool HasDailyRewards() const = 0;
  virtual bool HasRoulette() const = 0;
  virtual bool HasStatus() const = 0;
};

class CommonConditionManager final : public ICommonConditionManager {
 public:
  CommonConditionManager(const HubConfig& hub, const ShopConfig& shop, const StorylineState& storyline)
      : hub(hub), shop(shop), storyline(storyline) {}

  bool IsVisibleSpeedButton() const override { return HasPassed(hub.conditions.battleSpeedLocationIndex); }
  bool HasChests() const override { return HasPassed(0); }
  bool HasDailyRewards() const override { return HasPassed(hub.daily.openLocation); }
  bool HasRoulette() const override { return HasPassed(shop.rouletteLocation); }
  bool HasStatus() const override { return storyline.GetNextLocation() >= kFirstLocationWithStatus; }

 private:
  static constexpr int32_t kFirstLocationWithStatus = 2;
  bool HasPassed(int32_t location) const { return storyline.LastPassedLocation() >= location; }

  const HubConfig& hub;
  const ShopConfig& shop;
  const StorylineState& storyline;
};

}  // namespace Tovaru::Game
