#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"
#include "framework/backend/game_server/server_player.h"
#include "game/meta/player/player_state.h"

namespace Tovaru::GameServer {
class GameServerFeature;
}

namespace Tovaru::Game {

class ActivitiesState;
class MetaCurrencyManager;

// Keeps the game's server informed of the player. He can play without being known there.
class PlayerManager final : public GameServer::PlayersManager {
 public:
  PlayerManager(PlayerState& state, const ActivitiesState& activities);

  PlayerState& Player() const { return state; }
  const std::string& PlayerId() const { return state.Id; }
  bool IsRegistered() const;
  std::string ValidatedNickname() const;  // a made-up one until he has chosen his own

  // At the start; has a new player created. Fails as long as nobody can say what time it is. Nothing is
  // sent for a player whom the server has refused.
  engine::Task<AsyncResult> ValidatePlayer();

  // Sends the whole record, with this change.
  engine::Task<AsyncResult> UpdatePlayer(const Block<GameServer::LocalPlayer&>& change = {});
  // The old profile stays until the server has taken this one. Fails while an earlier change is on its way.
  engine::Task<> UpdatePlayer(std::string nickname, std::string icon, std::string country, Block<> onSuccess,
                              FailBlock onFail);
  void UpdatePlayerScore();  // after a battle; sent only when it has grown since the server heard of it
  void UpdateScore();
  void UpdateWeeklyScores();
  engine::Task<> RequestRegistration();  // of one without a profile; the clans open when he has made it

  // Right before the whole record goes.
  const engine::Event<>& OnPlayerStateUpdate() const { return sending; }
  const engine::Event<>& OnPlayerInfoUpdate() const { return profileChanged; }

 private:
  GameServer::ServerPlayerPtr CreateInstance() const override;
  engine::Task<AsyncResult> CreatePlayer();
  engine::Task<AsyncResult> Send(GameServer::LocalPlayer record);
  bool CanSend() const;

  PlayerState& state;
  const ActivitiesState& activities;
  GameServer::GameServerFeature* server;  // may be none
  LazyInject<MetaCurrencyManager> money;
  bool validated = false;
  bool isChangingProfile = false;
  bool isScoreUnheard = true;  // by the server; nobody knows what the last run has sent
  engine::EventSource<> sending, profileChanged;
};

}  // namespace Tovaru::Game
