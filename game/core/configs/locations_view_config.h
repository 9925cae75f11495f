#pragma once
#include "foundation/base/configs_provider.h"
#include "foundation/base/keys.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game {

// What a location looks like and is called. Locations name it by their "view_id".
struct LocationView {
  std::string id;
  LocalizeKey nameKey;  // its parameter is the location's "id"
  LocalizeKey descKey;
  std::string asset;        // a template with a LocationController at its top
  bool isPreloaded = true;  // otherwise whoever shows it spawns it first

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("nameKey", self.nameKey, {.required = true});
    field("descKey", self.descKey, {.required = true});
    field("asset", self.asset, {.required = true});
    field("isPreloaded", self.isPreloaded);
  }
};

// What the locations look like.
struct LocationsViewConfig : Providers::Configs::BaseConfig {
  // The first view stands in for one that is not there. None only without any.
  const LocationView* GetView(const std::string& id) const {
    const LocationView* found = FindBy(locations, &LocationView::id, id);
    return found || locations.empty() ? found : &locations.front();
  }

  static void Fields(auto& self, auto& field) { field("locations", self.locations, {.required = true}); }

  std::vector<LocationView> locations;
};

}  // namespace Tovaru::Game
