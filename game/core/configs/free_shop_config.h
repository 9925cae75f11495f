#pragma once
#include "game/core/configs/rewards.h"

namespace Tovaru::Game {

struct FreeShopItemConfig {
  std::string id;  // its own within its list
  RewardPtr award;
  float weights = 0;  // how often it is drawn, against the others of its list

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("award", self.award, {.required = true});
    field("weights", self.weights, {.required = true, .min = 0});
  }
};

// What the shop gives away: the member "free_shop_items" of "shop_config".
struct FreeShopConfig {
  int64_t timeReset = 0;                     // seconds until what was taken can come again
  std::vector<FreeShopItemConfig> adsItems;  // for watching an ad
  std::vector<FreeShopItemConfig> items;
  std::vector<FreeShopItemConfig> subItems;

  static void Fields(auto& self, auto& field) {
    field("time_reset", self.timeReset, {.required = true, .min = 0});
    field("ads_items", self.adsItems);
    field("items", self.items);
    field("sub_items", self.subItems);
  }
};

}  // namespace Tovaru::Game
