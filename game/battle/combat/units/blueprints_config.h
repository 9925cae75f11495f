#pragma once
#include "foundation/base/configs_provider.h"
#include "game/battle/combat/units/unit_blueprint.h"

namespace Tovaru::Game::Components {

// How a unit is shown to the player.
struct Description {
  LocalizeKey title;
  LocalizeKey description;
  std::string icon;
  std::string portrait;
  std::string bigPortrait;

  static void Fields(auto& self, auto& field) {
    field("titleKey", self.title);
    field("descriptionKey", self.description);
    field("asset", self.icon);
    field("portraitAsset", self.portrait);
    field("bigPortraitAsset", self.bigPortrait);
  }
};

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Blueprints {

// All units of the game. Only those that are in the game can be found by their id.
struct BlueprintsConfig : Providers::Configs::BaseConfig {
  std::vector<const UnitBlueprintData*> InGameUnits() const;
  const UnitBlueprintData* GetUnitBlueprintDataById(std::string_view id) const;  // or none
  Description GetUnitDescriptionById(std::string_view id) const;  // empty for a unit that is not found

  static void Fields(auto& self, auto& field) {
    field("unitBlueprints", self.unitBlueprints, {.required = true});
    field("defaultUnits", self.defaultUnits, {.required = true});
  }

  std::vector<const UnitBlueprintData*> unitBlueprints;
  std::vector<const UnitBlueprintData*> defaultUnits;  // the first one of class Castle is the castle

 private:
  using ById = std::map<std::string_view, const UnitBlueprintData*>;
  const ById& UnitsDict() const;  // throws when two units share an id
  mutable std::optional<ById> unitsDict;
};

}  // namespace Tovaru::Game::Blueprints
