#include "game/core/configs/main_config.h"

namespace Tovaru::Game {

float MainConfig::GoldPerCrystal(TypeOfCrystalsCoefficient type, int32_t locationIndex) const {
  float coefficient = 1;
  for (const CrystalsToGoldCoefficient& each : crystalsToGoldCoefficients) {
    if (each.type != type) continue;
    coefficient = each.coefficient;
    break;
  }
  auto rate = std::find_if(currencyRates.begin(), currencyRates.end(),
                           [&](const CurrencyRate& each) { return each.locationIndex == locationIndex; });
  if (rate == currencyRates.end()) rate = currencyRates.begin();
  return coefficient * float(rate == currencyRates.end() ? 1 : rate->goldRate);
}

}  // namespace Tovaru::Game
