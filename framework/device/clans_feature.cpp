/*
 * Builds the clan core from its configuration and remote parameters, and connects it once the game
 * is there.
 */
#include "framework/device/clans_feature.h"

#include "framework/core/remote_files.h"

namespace Tovaru::GameCore::Features::Clans {

std::vector<FeatureDependencyType> ClansFeature::DependencyMask() const {
  using enum FeatureDependencyType;
  return {Alerts, Chronometer, GameServer, Localization, Notifications, PELX, PELXFiles};
}

engine::Task<AsyncResult> ClansFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  core = makeCore(config.configuration, ReadRemoteJson(storage, config.paramsFileName), storage);
  if (auto* game = storage.GetFeature<IGameConnection>()) {
    // The adapters are fetched when the event comes, because before that the game may not have
    // handed them over.
    gameConnected = game->OnGameConnectedToCore().Subscribe(
        [this, game] { core->ConnectWithGame(game->GameAdapter(), game->AnalyticsAdapter()); });
  }
  co_return {};
}

}  // namespace Tovaru::GameCore::Features::Clans
