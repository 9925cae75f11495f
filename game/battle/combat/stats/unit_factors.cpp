/*
 * Looks up the factor for one property of one class of enemies.
 */
#include "game/battle/combat/stats/unit_factors.h"

namespace Tovaru::Game::FactorUnits {

float UnitsFactorsConfig::GetFactor(Components::ClassType type, const UnitPropertyKey& key) const {
  const FactorData* found = nullptr;
  for (const UnitFactors& unit : factorUnits) {
    if (unit.type != type) continue;
    for (const FactorData& factor : unit.factors) {
      if (factor.key != key) continue;
      // The search goes on after a match, so a second entry throws even from another block of the
      // same class, and file order never decides.
      if (found)
        throw std::invalid_argument("The units' factors name \"" + key.Text() + "\" twice for one class");
      found = &factor;
    }
  }
  if (!found)
    throw std::invalid_argument("The units' factors lack \"" + key.Text() + "\" for a class of enemies");
  return found->value;
}

}  // namespace Tovaru::Game::FactorUnits
