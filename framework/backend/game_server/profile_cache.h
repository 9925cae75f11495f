#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"
#include "framework/backend/game_server/player_profile.h"

namespace Tovaru::GameServer {

class ServerConnection;

// One profile for each id, for the whole run. It is asked for again when it is older than ten minutes.
// For the local player and for fresh profiles the answer comes before the call returns.
class PlayerProfileCache final : public engine::Referable {
 public:
  PlayerProfileCache(const GameCore::Adapters::IGameAdapter& game, const ServerConnection& connection);

  const ProfilePtr& LocalPlayer() const { return local; }
  bool IsLocalPlayer(const std::string& id) const { return id == local->Id(); }
  ProfilePtr GetCachedPlayer(const std::string& id);  // never none, but it may be empty

  // A player whom the server does not know is no failure: his profile stays empty.
  void GetPlayerAsync(const std::string& id, Block<ProfilePtr> onSuccess, FailBlock onFail);
  void LoadPlayersAsync(const std::vector<std::string>& ids, Block<> onSuccess, FailBlock onFail);
  // The local player as others see him, in a profile of its own.
  void GetCurrentServerPlayerAsync(Block<ProfilePtr> onSuccess, FailBlock onFail);

 private:
  const std::shared_ptr<PlayerProfile>& Entry(const std::string& id);
  engine::Task<> Refresh(std::shared_ptr<PlayerProfile> profile, Block<ProfilePtr> onSuccess,
                         FailBlock onFail);
  engine::Task<> RefreshAll(std::vector<std::string> ids, Block<> onSuccess, FailBlock onFail);

  const ServerConnection& connection;
  ProfilePtr local;
  std::unordered_map<std::string, std::shared_ptr<PlayerProfile>> cachedProfiles;
};

}  // namespace Tovaru::GameServer
