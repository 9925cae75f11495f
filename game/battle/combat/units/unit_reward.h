#pragma once
#include "game/battle/ecs/effect_data.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game::Components {

struct Reward {  // as effect data: so many times the unit's own amount
  CurrencyType currencyType{};
  float value = 0;
};

// What an enemy's death is worth. Multipliers don't add up: the last one holds.
struct UnitReward {
  struct Entry {
    CurrencyType currencyType{};
    float baseAmount = 0;
    float amount = 0;
  };

  void SetBase(CurrencyType type, float amount);  // ends all multipliers
  void ApplyEffect(const EffectData& data);
  void RemoveEffect(const EffectData& data);

  std::vector<Entry> rewards;
};

}  // namespace Tovaru::Game::Components
