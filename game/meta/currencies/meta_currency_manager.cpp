#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

MetaCurrencyManager::MetaCurrencyManager(ShoppingManager& shop, const StorylineState& storyline,
                                         const MainConfig& config)
    : shop(shop), storyline(storyline), config(config) {
  bag += shop.OnCurrencyUpdate().Subscribe([this](CurrencyType type) { updated.Raise(type); });
}

float MetaCurrencyManager::GetHardToSoftCoefficient(TypeOfCrystalsCoefficient type, int32_t location) const {
  return config.GoldPerCrystal(type, location == kLastPassed ? storyline.LastPassedLocation() : location);
}

double MetaCurrencyManager::GetSoftValueByHard(TypeOfCrystalsCoefficient type, double crystals,
                                               int32_t location) const {
  return std::floor(crystals * double(GetHardToSoftCoefficient(type, location)));
}

double MetaCurrencyManager::GetHardValueBySoft(TypeOfCrystalsCoefficient type, double gold,
                                               int32_t location) const {
  const float worth = GetHardToSoftCoefficient(type, location);
  return worth > 0 ? std::floor(gold / double(worth)) : 0;
}

}  // namespace Tovaru::Game
