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
  std::vector<engine::Task<engine::Ref<LocationController>>>
      spawning;  // together, or each would take a frame
  for (const LocationView& view : Views().locations) {
    if (view.isPreloaded) spawning.push_back(SpawnLocation(view.id));
  }
  for (auto& each : spawning) co_await each;
}

engine::Task<engine::Ref<LocationController>> LocationsController::SpawnLocation(std::string viewId) {
  if (auto known = locations.find(viewId); known != locations.end()) co_return known->second;
  const engine::CancelToken token = life.Token();
  const engine::Asset<engine::Template> source =
      co_await The<engine::Assets<engine::Template>>().Load(Views().GetView(viewId)->asset);
  token.ThrowIfCancelled();
  if (!locations.contains(viewId)) {  // two may have asked for it
    auto& made = engine::Instantiate(*source, &GetObject()).Get<LocationController>();
    made.SetActive(false, false);
    locations[viewId] = &made;
  }
  co_return locations[viewId];
}

void LocationsController::ShowLocation(const std::string& viewId) {
  if (locations.empty()) return;
  auto next = locations.find(viewId);
  if (next == locations.end()) {
    DebugUtils::Error("LocationsController", "No location looks like \"" + viewId + "\"");
    next = locations.find(Views().locations.front().id);
  }
  if (next == locations.end()) return;
  const auto* battles = DI::Get<IBattleManager>();
  const bool hasOtherProps = next->second->SetHubPropsShown(!battles || !battles->IsBattle());
  if (hasOtherProps || next->second != current) pathfinder.SetGround(next->second->WalkableGround());
  if (next->second == current) return;
  const bool isHidden = The<engine::Haste>().IsAsked();  // only the end of the change would be seen
  if (current) {
    if (lastOpenLocation) lastOpenLocation->SetActive(false, false);
    lastOpenLocation = current;
    lastOpenLocation->SetActive(false, !isHidden);
  }
  next->second->SetActive(true, current && !isHidden);
  current = next->second;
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
  const auto spot = gate ? ground.Nearest(wanted, ground.Area(gate->node)) : std::nullopt;
  return spot ? spot->point : wanted;
}

}  // namespace Tovaru::Game
