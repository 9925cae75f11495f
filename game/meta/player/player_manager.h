#pragma once
#include "framework/core/game_server.h"
#include "game/meta/player/player_state.h"

namespace Tovaru::Game {

class ActivitiesState;
class MetaCurrencyManager;

// Keeps the game's server informed of the player. He can play without being known there.
class PlayerManager final : public engine::Referable {
 public:
  PlayerManager(PlayerState& state, const ActivitiesState& activities);

  PlayerState& Player() const { return state; }
  const std::string& PlayerId() const { return state.Id; }
  bool IsRegistered() const { return server && server->IsRegistered(); }
  std::string ValidatedNickname() const;  // a made-up one until he has chosen his own

  // At the start; has a new player created. Fails as long as nobody can say what time it is, and when the
  // server's answer holds no id. Nothing is sent for a player whom the server has refused.
  engine::Task<AsyncResult> ValidatePlayer();

  engine::Task<AsyncResult> UpdatePlayer();  // sends the whole record
  // The old profile is back when the server refuses this one.
  engine::Task<> UpdatePlayer(std::string nickname, std::string icon, std::string country, Block<> onSuccess,
                              FailBlock onFail);
  void UpdatePlayerScore();  // after a battle; sent only when it has grown
  void UpdateScore();
  void UpdateWeeklyScores();
  engine::Task<> RequestRegistration();  // of one without a profile; the clans open when he has made it

  const engine::Event<>& OnPlayerStateUpdate() const {
    return sending;
  }  // right before the whole record goes
  const engine::Event<>& OnPlayerInfoUpdate() const { return profileChanged; }

 private:
  engine::Task<AsyncResult> CreatePlayer();
  bool CanSend() const;

  PlayerState& state;
  const ActivitiesState& activities;
  GameServer::IGameServer* server;  // may be none
  LazyInject<MetaCurrencyManager> money;
  bool validated = false;
  engine::EventSource<> sending, profileChanged;
};

}  // namespace Tovaru::Game
