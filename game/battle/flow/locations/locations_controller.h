#pragma once
#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/battle/flow/locations/location_controller.h"
#include "game/battle/view/base_controller.h"
#include "game/core/configs/locations_view_config.h"

namespace Tovaru::Game {

class CamerasController;
struct MapsDataConfig;

// Keeps the views of all locations, shows one at a time, and knows where one can walk there.
class LocationsController final : public BaseController, public ILocationsController {
 public:
  void OnCreated() override;

  // All that are not there yet, one by one, while no loading screen waits.
  engine::Task<> SpawnLocationsView();
  engine::Task<engine::Ref<LocationController>> SpawnLocation(std::string viewId);

  void ShowLocation(const std::string& viewId);
  void ShowLocation(int32_t locationIndex);  // of the story
  LocationController* CurrentLocation() const { return current.Get(); }

  engine::paths::Pathfinder& GetPathfinder() override { return pathfinder; }
  std::optional<Vec3> CastleSpawnPoint() const override;
  Vec2 GetSpawnPositionEnemyUnit() const;  // a walkable place on the ring around the castle

 private:
  const LocationsViewConfig& Views() const;
  engine::Ref<LocationController> Add(const LocationView& view, const engine::Template& source);
  engine::Ref<LocationController> Find(const std::string& viewId);

  std::map<std::string, engine::Ref<LocationController>> locations;
  engine::Ref<LocationController> current, lastOpenLocation;
  engine::paths::Pathfinder pathfinder;
  engine::CancelSource life;
  LazyInject<Providers::Configs::IConfigsProvider> configs;
  LazyInject<MapsDataConfig> maps;
  LazyInject<CamerasController> cameras;
};

}  // namespace Tovaru::Game
