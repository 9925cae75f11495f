#pragma once
#include "game/core/configs/common.h"

// The slots from which heroes go into battle: "slots_config".
namespace Tovaru::Game {

struct SlotData {
  int32_t level = 0;     // a new slot has 1
  float attack = 0;      // per cent more for the hero in it
  float health = 0;      // the same
  float priceGold = 0;   // of raising the slot to this level for good
  float priceMetal = 0;  // of raising it for so many times during one battle

  static void Fields(auto& self, auto& field) {
    field("lvl", self.level, {.required = true, .min = 1});
    field("attack", self.attack, {.required = true, .min = 0});
    field("hp", self.health, {.required = true, .min = 0});
    field("price_gold", self.priceGold, {.required = true, .min = 0});
    field("price_iron", self.priceMetal, {.required = true, .min = 0});
  }
};

struct SlotsConfig {
  int32_t countSlots = 0;
  std::vector<int32_t> slotPrices;  // crystals, one for each slot; the first slot is there from the start
  std::vector<SlotData> levels;

  const SlotData* GetLevel(int32_t level) const { return FindBy(levels, &SlotData::level, level); }

  static void Fields(auto& self, auto& field) {
    field("count_slots", self.countSlots, {.required = true, .min = 1, .max = 100});
    field("price_buy_slot", self.slotPrices, {.required = true});
    field("slots_upgrade", self.levels, {.required = true});
  }
};

}  // namespace Tovaru::Game
