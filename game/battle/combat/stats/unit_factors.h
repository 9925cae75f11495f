#pragma once
#include "foundation/base/configs_provider.h"
#include "game/api/keys.h"
#include "game/battle/combat/units/identity.h"

namespace Tovaru::Game::FactorUnits {

struct FactorData {
  UnitPropertyKey key;
  float value = 1;

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true});
    field("value", self.value, {.required = true, .min = 0});
  }
};

struct UnitFactors {
  Components::ClassType type = Components::ClassType::None;
  std::vector<FactorData> factors;

  static void Fields(auto& self, auto& field) {
    field("class", self.type, {.required = true});
    field("factors", self.factors, {.required = true});
  }
};

// By what the properties of a wave's enemies are multiplied, class by class.
struct UnitsFactorsConfig : Providers::Configs::BaseConfig {
  // Throws when the table has no such factor, or more than one.
  float GetFactor(Components::ClassType type, const UnitPropertyKey& key) const;

  static void Fields(auto& self, auto& field) { field("factorUnits", self.factorUnits, {.required = true}); }

  std::vector<UnitFactors> factorUnits;
};

}  // namespace Tovaru::Game::FactorUnits
