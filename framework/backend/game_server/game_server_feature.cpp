#include "framework/backend/game_server/game_server_feature.h"

#include "engine/data/settings.h"
#include "foundation/net/server_address.h"
#include "framework/backend/profile_ui/player_screens.h"
#include "framework/core/remote_files.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameServer {

using GameCore::FeatureDependencyType;

GameServerFeature::GameServerFeature(GameServerFeatureConfig config)
    : Feature(FeatureDependencyType::GameServer, "Game Server Feature"), config(std::move(config)) {}

std::vector<FeatureDependencyType> GameServerFeature::DependencyMask() const {
  using Kind = FeatureDependencyType;
  return {Kind::Sessions, Kind::CoreDefaults, Kind::PELX, Kind::PELXFiles, Kind::Screens};
}

engine::Task<AsyncResult> GameServerFeature::InitProcess(GameCore::FeaturesInitOptions,
                                                         GameCore::IFeatureStorage& storage) {
  params = GameCore::ReadRemoteFile<GameServerParams>(storage, config.paramsFileName);
  connection.emplace(WholeAddress(params.Server), The<engine::Settings>().Text("game_server_secret"));
  if (const auto* core = storage.GetFeature<GameCore::IGameConnection>()) {
    gameConnection = core->OnGameConnectedToCore().Subscribe([this, core] {
      if (core->GameAdapter() && !playerCore.Game())
        playerCore.ConnectWithGame(*core->GameAdapter(), *connection);
    });
  }
  ConnectPlayerScreens(playerCore, config.playerScreensConfiguration);
  co_return {};
}

}  // namespace Tovaru::GameServer
