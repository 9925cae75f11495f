/*
 * Makes the views of locations, shows one of them, and gives units their ground. Views are made
 * ahead by coroutines or at the moment one is shown; both ways end in Add, so the map holds one
 * per id. ShowLocation then sets props, ground, fade and camera in that order, and
 * GetSpawnPositionEnemyUnit relies on the ground and view it has set.
 */
#include "game/battle/flow/locations/locations_controller.h"

#include "engine/core/haste.h"
#include "engine/core/random.h"
#include "foundation/base/logger.h"
#include "game/api/battle.h"
#include "game/battle/flow/cameras/cameras_controller.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {

void LocationsController::OnCreated() {
  bag += DI::Offer<LocationsController>(this);
  bag += DI::Offer<ILocationsController>(this);
}

const LocationsViewConfig& LocationsController::Views() const {
  const auto* views = configs->GetConfig<LocationsViewConfig>();
  if (!views || views->locations.empty()) throw std::runtime_error("No views of locations are configured");
  return *views;
}

engine::Task<> LocationsController::SpawnLocationsView() {
  const engine::CancelToken token = life.Token();
  for (const LocationView& view : Views().locations) {
    // Views not marked for preloading are left to Find, which makes them when they are first
    // shown.
    if (!view.isPreloaded || locations.contains(view.id)) continue;
    while (The<engine::Haste>().IsAsked()) co_await engine::NextFrame(token);
    try {
      co_await SpawnLocation(view.id);
    } catch (const engine::Cancelled&) {
      // Cancelling ends the whole loop, while any other failure costs just the one view.
      throw;
    } catch (...) {
      engine::LogCaught("The location \"" + view.id + "\" cannot be made");
    }
  }
}

engine::Task<engine::Ref<LocationController>> LocationsController::SpawnLocation(std::string viewId) {
  // GetView may answer with a view of another id, so the map is keyed by view.id and not by what
  // was asked.
  const LocationView& view = *Views().GetView(viewId);
  if (const auto known = locations.find(view.id); known != locations.end()) co_return known->second;
  const engine::CancelToken token = life.Token();
  const engine::Asset<engine::Template> source =
      co_await The<engine::Assets<engine::Template>>().Load(view.asset);
  // The life of this controller may have ended during the load, and Add would still make an object
  // under it.
  token.ThrowIfCancelled();
  co_return Add(view, *source);
}

engine::Ref<LocationController> LocationsController::Add(const LocationView& view,
                                                         const engine::Template& source) {
  if (const auto known = locations.find(view.id); known != locations.end())
    return known->second;  // two have asked for it
  auto& made = engine::Instantiate(source, &GetObject()).Get<LocationController>();
  made.SetActive(false, false);
  return locations[view.id] = &made;
}

// The player may be faster than the loading of those that are not shown at first. In the place of one that
// cannot be made the shown one stays.
engine::Ref<LocationController> LocationsController::Find(const std::string& viewId) {
  const LocationView& view = *Views().GetView(viewId);
  if (view.id != viewId)
    DebugUtils::Error("LocationsController", "No location looks like \"" + viewId + "\"");
  if (const auto known = locations.find(view.id); known != locations.end()) return known->second;
  try {
    return Add(view, *The<engine::Assets<engine::Template>>().LoadNow(view.asset));
  } catch (...) {
    engine::LogCaught("The location \"" + view.id + "\" cannot be shown");
    return current;
  }
}

void LocationsController::ShowLocation(const std::string& viewId) {
  if (locations.empty()) return;
  const engine::Ref<LocationController> next = Find(viewId);
  if (!next) return;
  const auto* battles = FindThe<IBattleManager>();
  // Comes before the ground is taken, as WalkableGround counts only groups that are switched on.
  // During a battle the hub's props are away; no battle manager counts as no battle.
  const bool hasOtherProps = next->SetHubPropsShown(!battles || !battles->IsBattle());
  if (hasOtherProps || !(next == current)) pathfinder.SetGround(next->WalkableGround());
  if (next == current) return;
  const bool isHidden = The<engine::Haste>().IsAsked();  // only the end of the change would be seen
  if (current) {
    // At most one view fades out at a time: the one from the change before is hidden at once. When
    // going back to it, next is that very view and is shown again below.
    if (lastOpenLocation) lastOpenLocation->SetActive(false, false);
    lastOpenLocation = current;
    lastOpenLocation->SetActive(false, !isHidden);
  }
  next->SetActive(true, current && !isHidden);
  current = next;
  cameras->SetTarget(&current->CastleSpawnPoint());
}

void LocationsController::ShowLocation(int32_t locationIndex) {
  ShowLocation(maps->locations.at(size_t(locationIndex)).viewId);
}

std::optional<Vec3> LocationsController::CastleSpawnPoint() const {
  if (!current) return std::nullopt;
  return current->CastleSpawnPoint().Position();
}

Vec2 LocationsController::GetSpawnPositionEnemyUnit() const {
  auto& random = The<engine::Random>();
  const Vec2 direction = Vec2{random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)}.Normalized();
  const float distance = random.Range(current->VisibleGround(), current->BigGround());
  const Vec2 castle = current->CastleSpawnPoint().Position().Flat();
  const Vec2 wanted = castle + direction * distance;
  // Who is walled in by props would never come, and the battle would never end.
  const engine::paths::Grid& ground = pathfinder.Ground();
  const auto gate = ground.Nearest(castle);
  // The place must lie in the same connected area as the walkable point nearest the castle. If
  // either is not found, the wanted point is taken as it is.
  const auto spot = gate ? ground.Nearest(wanted, ground.Area(gate->node)) : std::nullopt;
  return spot ? spot->point : wanted;
}

}  // namespace Tovaru::Game
