/*
 * Works out the gold for a crystal from two tables of the main config.
 */
#include "game/core/configs/main_config.h"

namespace Tovaru::Game {

// A coefficient of 1.5 and a rate of 200 give 300.
float MainConfig::GoldPerCrystal(TypeOfCrystalsCoefficient type, int32_t locationIndex) const {
  const auto* kind = FindBy(crystalsToGoldCoefficients, &CrystalsToGoldCoefficient::type, type);
  const auto* rate = FindBy(currencyRates, &CurrencyRate::locationIndex, locationIndex);
  if (!rate && !currencyRates.empty()) rate = &currencyRates.front();
  return (kind ? kind->coefficient : 1) * float(rate ? rate->goldRate : 1);
}

}  // namespace Tovaru::Game
