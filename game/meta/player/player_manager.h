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

// What a player chooses for others to see.
struct Profile {
  std::string nickname, icon, country;
  bool operator==(const Profile&) const = default;

  static void Fields(auto& self, auto& field) {
    field("nickname", self.nickname);
    field("icon", self.icon);
    field("country", self.country);
  }
};

// Keeps the game's server informed of the player. He can play without being known there.
class PlayerManager final : public GameServer::PlayersManager {
 public:
  PlayerManager(PlayerState& state, const ActivitiesState& activities);

  PlayerState& Player() const { return state; }
  const std::string& PlayerId() const { return state.Id; }
  bool IsRegistered() const;
  std::string ValidatedNickname() const;  // a made-up one until he has chosen his own

  // At the start. Fails as long as nobody can say what time it is.
  engine::Task<AsyncResult> ValidatePlayer();
  // Done once the server has said who he is there; one that does not know him gets to know him. Whatever
  // needs that awaits this, and asks again after a failure. Only a player whom the server has refused stays
  // out.
  engine::Task<AsyncResult> MeetServer();
  void PostInit();  // goes on with what the last run has left, once there is a wallet

  engine::Task<AsyncResult> UpdatePlayer();  // sends the whole record
  // The old profile stays until the server has taken this one. Fails while an earlier change is on its way.
  engine::Task<> ChangeProfile(Profile profile, double price, Block<> onSuccess, FailBlock onFail);
  void WearBadge(GameCore::Adapters::ActiveBadge badge);  // others see it at once
  void UpdatePlayerScore();  // after a battle; sent only when it has grown since the server heard of it
  void UpdateScore();
  void UpdateWeeklyScores();
  engine::Task<> RequestRegistration();  // of one without a profile; the clans open when he has made it

  // Right before the whole record goes.
  const engine::Event<>& OnPlayerStateUpdate() const { return sending; }
  const engine::Event<>& OnPlayerInfoUpdate() const { return profileChanged; }

 private:
  GameServer::ServerPlayerPtr CreateInstance() const override;
  engine::Task<AsyncResult> Introduce();
  engine::Task<AsyncResult> CreatePlayer();
  AsyncResult Enter(PlayerState::Account account);
  engine::Task<AsyncResult> WaitForTurn(engine::Task<AsyncResult> earlier);
  engine::Task<AsyncResult> Report(engine::Task<AsyncResult> earlier);
  engine::Task<AsyncResult> Change(engine::Task<AsyncResult> earlier, Profile profile, double price);
  engine::Task<AsyncResult> Send(std::optional<Profile> change = {}, std::string deal = {});
  void TakeProfile(const GameCore::Deal& change);

  PlayerState& state;
  const ActivitiesState& activities;
  GameServer::GameServerFeature* server;  // may be none
  LazyInject<MetaCurrencyManager> money;
  bool isKnown = false, isRefused = false;  // by the server
  bool isChangingProfile = false;
  bool isNewHere = false;      // the last time he was on another server, or on none
  bool isScoreUnheard = true;  // by the server; nobody knows what the last run has sent
  engine::Task<AsyncResult> meeting, latest;
  engine::EventSource<> sending, profileChanged;
};

}  // namespace Tovaru::Game
