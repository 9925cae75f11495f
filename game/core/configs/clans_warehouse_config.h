#pragma once
#include "game/core/configs/rewards.h"

// What the members of a clan can ask each other for: "clans_warehouse_config".
namespace Tovaru::Game {

struct ResourcePack {
  int32_t id = 0;
  RewardPtr reward;  // its currency is what is given, its amount that of one request

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("resource", self.reward, {.required = true});
  }
};

struct ClansWarehouseConfig {
  std::vector<ResourcePack> resourcePacks;

  // What stands behind a clan's resource; none when it is unknown or no currency.
  const CurrencyReward* FindCurrency(int32_t id) const {
    const ResourcePack* pack = FindBy(resourcePacks, &ResourcePack::id, id);
    return pack ? dynamic_cast<const CurrencyReward*>(pack->reward.get()) : nullptr;
  }

  static void Fields(auto& self, auto& field) {
    field("resource_packs", self.resourcePacks, {.required = true});
  }
};

}  // namespace Tovaru::Game
