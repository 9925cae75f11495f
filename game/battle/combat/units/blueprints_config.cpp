/*
 * Finds units and their descriptions by id. Every lookup goes through an index that the first one
 * builds from the units marked as in the game and that is kept from then on. Declaring the configs
 * makes this one and two others known by name.
 */
#include "game/battle/combat/units/blueprints_config.h"

#include "game/api/player_status.h"
#include "game/battle/combat/stats/unit_factors.h"
#include "game/battle/combat/units/declare.h"

namespace Tovaru::Game::Blueprints {

std::vector<const UnitBlueprintData*> BlueprintsConfig::InGameUnits() const {
  std::vector<const UnitBlueprintData*> units;
  std::copy_if(unitBlueprints.begin(), unitBlueprints.end(), std::back_inserter(units),
               [](const UnitBlueprintData* unit) { return unit && unit->inGame; });
  return units;
}

const BlueprintsConfig::ById& BlueprintsConfig::UnitsDict() const {
  if (unitsDict) return *unitsDict;
  // Filled aside and stored only when complete, so after a throw the next call starts again. The
  // keys are views of the units' own id strings, which must stay in place and unchanged as long as
  // the index lives.
  ById units;
  for (const UnitBlueprintData* unit : InGameUnits()) {
    if (!units.emplace(unit->id, unit).second)
      throw std::invalid_argument("Two units have the id " + unit->id);
  }
  return unitsDict.emplace(std::move(units));
}

const UnitBlueprintData* BlueprintsConfig::GetUnitBlueprintDataById(std::string_view id) const {
  auto at = UnitsDict().find(id);
  return at == UnitsDict().end() ? nullptr : at->second;
}

Description BlueprintsConfig::GetUnitDescriptionById(std::string_view id) const {
  const UnitBlueprintData* unit = GetUnitBlueprintDataById(id);
  if (!unit) return {};
  // An unknown id gives an empty description, but a known unit without one is an error in the data
  // and throws.
  const auto* description = unit->GetComponent<RecordComponent<Description>>();
  if (!description) throw std::invalid_argument("Unit " + unit->id + " has no description");
  return description->GetComponent({}, OverridesContainer(unit->overrides));
}

}  // namespace Tovaru::Game::Blueprints

namespace Tovaru::Game {

void DeclareBlueprintsConfig() {
  auto& configs = The<engine::TypeTable<Providers::Configs::BaseConfig>>();
  configs.Add<Blueprints::BlueprintsConfig>("BlueprintsConfig");
  configs.Add<FactorUnits::UnitsFactorsConfig>("UnitsFactorsConfig");
  configs.Add<PlayerStatus::PlayerStatusViewConfig>("PlayerStatusViewConfig");
}

}  // namespace Tovaru::Game
