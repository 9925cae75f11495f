#pragma once

namespace Tovaru::Game {

enum class CurrencyType : int32_t;

// What the bonuses that the player has opened add to his income, as fractions. Found in "core".
class IGBonusUpgradeManager {
 public:
  virtual ~IGBonusUpgradeManager() = default;
  virtual float GetCurrencyUpgradePercent(CurrencyType currency) const = 0;      // won in battles
  virtual float GetShopCurrencyUpgradePercent(CurrencyType currency) const = 0;  // bought in packs
  virtual float GetFinalAllCurrencyGBonusFactor(int32_t locationIndex) const = 0;
};

}  // namespace Tovaru::Game
