#pragma once
#include "framework/backend/game_server/game_server_config.h"
#include "framework/backend/game_server/profile_cache.h"

namespace Tovaru::GameServer {

// The player's public profile: whether he has one, making it, and changing it. All that fails until the game
// has connected.
class PlayerCore final : public engine::Referable {
 public:
  using OptionalIcon = std::optional<GameCore::Icon>;  // none: the default one

  // Both outlive it, and may still be filled.
  PlayerCore(const GameServerParams& params, const GameServer::ProfileConfiguration& profile)
      : params(params), profile(profile) {}
  void ConnectWithGame(GameCore::Adapters::IGameAdapter& adapter, const ServerConnection& connection);

  GameCore::Adapters::IGameAdapter* Game() const { return game; }   // none before the game has connected
  PlayerProfileCache* ProfileCache() const { return cache.get(); }  // likewise
  const GameServerParams& Params() const { return params; }
  const GameServer::ProfileConfiguration& ProfileConfiguration() const { return profile; }

  bool Registered() const { return registered; }
  const engine::Event<>& UserRegistered() const { return userRegistered; }
  void SynchronizeRegistration(bool registeredInClans) { registered |= registeredInClans; }

  engine::Task<AsyncResult> RegisterPlayer(std::string nickname, OptionalIcon icon, std::string country);
  // The price is taken once the server has the change.
  engine::Task<AsyncResult> UpdatePlayerRequest(std::string nickname, OptionalIcon icon, std::string country,
                                                bool isFree);
  engine::Task<AsyncResult> UpdatePlayer(std::string nickname, OptionalIcon icon, std::string country,
                                         double price);  // of one who can pay
  engine::Task<AsyncResult> PrepareHardCurrencySpending(double amount, bool preferConfirmation);

  engine::Json ToJson() const { return engine::Json::Object({{"registered", registered}}); }
  void FromJson(const engine::Json& saved) { registered = saved["registered"].AsBool(registered); }

 private:
  const GameServerParams& params;
  const GameServer::ProfileConfiguration& profile;
  GameCore::Adapters::IGameAdapter* game = nullptr;
  std::unique_ptr<PlayerProfileCache> cache;
  bool registered = false;
  engine::EventSource<> userRegistered;
};

// Succeeds when the player can pay, if need be after a question or a visit to the shop. It takes nothing.
// Fails before there is a game.
engine::Task<AsyncResult> PrepareSpending(GameCore::Adapters::IGameAdapter* game, double amount,
                                          bool asksFirst);

}  // namespace Tovaru::GameServer
