#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"
#include "framework/backend/game_server/player_profile.h"

namespace Tovaru::GameServer {

class ServerConnection;

// One profile for each id, for the whole run. It is asked for again when it is older than ten minutes.
// For the local player and for fresh profiles the task is over before the call returns.
class PlayerProfileCache final : public engine::Referable {
 public:
  PlayerProfileCache(const GameCore::Adapters::IGameAdapter& game, const ServerConnection& connection);

  const ProfilePtr& LocalPlayer() const { return local; }
  bool IsLocalPlayer(const std::string& id) const { return id == local->Id(); }
  ProfilePtr GetCachedPlayer(const std::string& id);  // never none, but it may be empty

  // A player whom the server does not know is no failure: his profile stays empty.
  engine::Task<AsyncResultOf<ProfilePtr>> GetPlayerAsync(std::string id);
  engine::Task<AsyncResult> LoadPlayersAsync(std::vector<std::string> ids);  // into the cache
  // The local player as others see him, in a profile of its own.
  engine::Task<AsyncResultOf<ProfilePtr>> GetCurrentServerPlayerAsync();

 private:
  const std::shared_ptr<PlayerProfile>& Entry(const std::string& id);
  bool IsFresh(const std::string& id);
  engine::Task<AsyncResultOf<ProfilePtr>> Refresh(std::shared_ptr<PlayerProfile> profile);

  const ServerConnection& connection;
  ProfilePtr local;
  std::unordered_map<std::string, std::shared_ptr<PlayerProfile>> cachedProfiles;
};

}  // namespace Tovaru::GameServer
