#pragma once
#include "foundation/base/di.h"
#include "game/core/configs/main_config.h"
#include "game/meta/currencies/currency_manager.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::PELX {
class PELXShoppingManager;
class ShopCurrency;
}  // namespace Tovaru::PELX

namespace Tovaru::Game {

class AnalyticsManager;
class CurrenciesState;
class RewardsManager;
class StatusManager;

// The player's money: whoever reads it, gives some or takes some, asks here. It also knows what crystals are
// worth in gold.
class MetaCurrencyManager final : public BaseCurrencyManager {
 public:
  // The amounts lie in the shop of the framework, which reports them.
  MetaCurrencyManager(CurrenciesState& state, PELX::PELXShoppingManager& shop,
                      const StorylineState& storyline, const MainConfig& config);

  bool HasCurrency(CurrencyType type) const override;
  double GetCurrency(CurrencyType type) const override;

  bool AddCurrency(CurrencyType type, double amount) override;  // refuses what is not above 0
  static int32_t MadnessPointsOf(double gold);                  // which it gives with gold
  void ReplaceCurrency(CurrencyType type, double amount);       // what he had counts as spent
  bool Buy(const Price& price) override;
  bool Buy(const Price& price, std::string target);  // the analytics hear for what crystals went

  // At a location of the story, or else at the one that was passed last. Rounded down.
  static constexpr int32_t kLastPassed = -1;
  double GetSoftValueByHard(TypeOfCrystalsCoefficient type, double crystals,
                            int32_t location = kLastPassed) const;
  double GetHardValueBySoft(TypeOfCrystalsCoefficient type, double gold,
                            int32_t location = kLastPassed) const;

  float GetHardToSoftCoefficient(TypeOfCrystalsCoefficient type, int32_t location = kLastPassed) const;

 private:
  PELX::ShopCurrency& HolderOf(CurrencyType type);  // made when there is none
  void Announce(CurrencyType type);

  CurrenciesState& state;
  PELX::PELXShoppingManager& shop;
  const StorylineState& storyline;
  const MainConfig& config;
  LazyInject<AnalyticsManager> analytics;
  LazyInject<RewardsManager> rewards;
  LazyInject<StatusManager> status;
};

}  // namespace Tovaru::Game
