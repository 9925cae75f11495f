#pragma once
#include "framework/backend/game_server/player_core.h"
#include "framework/backend/game_server/server_connection.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"

namespace Tovaru::GameServer {

// The way to the game server: the player's own profile, those of others, leagues and tops.
class GameServerFeature final : public GameCore::Feature, public GameCore::ICoreSaveable {
 public:
  explicit GameServerFeature(GameServerFeatureConfig config = {});

  const ServerConnection& Connection() const { return connection.value(); }  // once it has started
  GameServer::PlayerCore& PlayerCore() { return playerCore; }
  const GameServer::ProfileConfiguration& ProfileConfiguration() const { return config.profileConfiguration; }
  void Inject(PlayersManager& playersManager) { connection.value().Inject(playersManager); }

  std::vector<GameCore::FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "gs"; }
  engine::Json GenerateSaveData() const override { return playerCore.ToJson(); }
  void PrepareFromSave(const engine::Json& section) override { playerCore.FromJson(section); }

 protected:
  engine::Task<AsyncResult> InitProcess(GameCore::FeaturesInitOptions options,
                                        GameCore::IFeatureStorage& storage) override;

 private:
  GameServerFeatureConfig config;
  GameServerParams params;
  std::optional<ServerConnection> connection;
  // Its section may come before the start.
  GameServer::PlayerCore playerCore{params, config.profileConfiguration};
  engine::Subscription gameConnection;
};

}  // namespace Tovaru::GameServer
