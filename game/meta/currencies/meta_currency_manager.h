#pragma once
#include "game/core/configs/main_config.h"
#include "game/meta/currencies/currency_manager.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

// The currencies that the player keeps, and what crystals are worth in gold.
class MetaCurrencyManager final : public BaseCurrencyManager {
 public:
  MetaCurrencyManager(ShoppingManager& shop, const StorylineState& storyline, const MainConfig& config);

  // The shop keeps the amounts, and they change only by adding and buying.
  const CurrencyAmounts* Currencies() const override { return nullptr; }
  using BaseCurrencyManager::SetCurrency;
  void SetCurrency(CurrencyType, double) override {}

  bool HasCurrency(CurrencyType type) const override { return shop.HasCurrency(type); }
  double GetCurrency(CurrencyType type) const override { return shop.GetCurrencyValue(type); }
  bool CanBuy(const Price& price) const override {
    return shop.AvailableCurrency(price.currency, price.value);
  }
  bool Buy(const Price& price) override {
    return CanBuy(price) && shop.TakeCurrency(price.currency, price.value);
  }
  bool AddCurrency(CurrencyType type, double amount) override { return shop.AddCurrency(type, amount); }

  // At a location of the story, or else at the one that was passed last. Rounded down.
  static constexpr int32_t kLastPassed = -1;
  double GetSoftValueByHard(TypeOfCrystalsCoefficient type, double crystals,
                            int32_t location = kLastPassed) const;
  double GetHardValueBySoft(TypeOfCrystalsCoefficient type, double gold,
                            int32_t location = kLastPassed) const;

  float GetHardToSoftCoefficient(TypeOfCrystalsCoefficient type, int32_t location = kLastPassed) const;

 private:
  ShoppingManager& shop;
  const StorylineState& storyline;
  const MainConfig& config;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
