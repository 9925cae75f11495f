#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"
#include "framework/backend/game_server/server_player.h"

namespace Tovaru::GameCore::Networking {
class NetworkApiRequest;
}

namespace Tovaru::GameServer {

class IPlayerProfile;

struct CreatedPlayer {
  std::string Id, PrivateKey;

  static void Fields(auto& self, auto& field) {
    field("player_id", self.Id);
    field("privk", self.PrivateKey);
  }
};

struct UpdatePlayerData {
  double Score = 0;
  std::string RecalcId;

  static void Fields(auto& self, auto& field) {
    field("score", self.Score);
    field("recalc_id", self.RecalcId);
  }
};

struct LeagueBoundaries {
  int32_t LeagueType = 0, StartBound = 0, EndBound = 0;

  static void Fields(auto& self, auto& field) {
    field("type", self.LeagueType);
    field("start_bound", self.StartBound);
    field("end_bound", self.EndBound);
  }
};

struct LeagueResponse {
  std::vector<ServerPlayerPtr> PlayersList;
  int64_t LeagueNum = 0, NextRecalcTime = 0;
  int32_t LeagueType = 0;
  std::vector<int32_t> FlagsDelta;
  std::vector<GameServer::LeagueBoundaries> LeagueBoundaries;

  static void Fields(auto& self, auto& field) {
    field("league_num", self.LeagueNum);
    field("league_type", self.LeagueType);
    field("flags_delta", self.FlagsDelta);
    field("leagues_boundaries", self.LeagueBoundaries);
    field("next_recalc_time", self.NextRecalcTime);
  }
};

// One page of a top of players.
struct UserTopResponse {
  struct UserTopInfo {
    std::string PlayerId;
    int64_t Place = 0;  // 0: not ranked
    double Score = 0;
    std::shared_ptr<const IPlayerProfile> Profile;  // for whoever loads it

    static void Fields(auto& self, auto& field) {
      field("player_id", self.PlayerId);
      field("place", self.Place);
      field("score", self.Score);
    }
  };
  std::vector<UserTopInfo> PlayersList;
  UserTopInfo LocalUserInfo;

  static void Fields(auto& self, auto& field) {
    field("top", self.PlayersList);
    field("player_stat", self.LocalUserInfo);
  }
};

// The commands of the game server. Nothing is cached or repeated here, and answers come in any order.
class ServerConnection {
 public:
  template <class T>
  using Answer = engine::Task<AsyncResultOf<T>>;
  using Players = std::vector<ServerPlayerPtr>;

  ServerConnection(std::string server, std::string secret)
      : server(std::move(server)), secret(std::move(secret)) {}
  void Inject(PlayersManager& manager) { playersManager = &manager; }  // before players are sent or asked for

  Answer<CreatedPlayer> CreatePlayer() const;  // fails when the answer lacks the id or the key
  // Without an update id it makes one up. What he has won before he arrived counts for no day there.
  Answer<UpdatePlayerData> UpdatePlayer(const LocalPlayer& player, const std::string& recalcId,
                                        const std::string& updateId, int32_t battlePoints,
                                        const std::string& deal = {}, bool hasArrived = false) const;
  Answer<bool> CloseDeal(const LocalPlayer& player, const std::string& deal) const;  // true: it was made

  // Unknown players are left out. When nobody is asked for, nothing is sent.
  Answer<Players> GetPlayersByIds(const std::vector<std::string>& playerIds,
                                  const std::string& currentUserId = {}) const;
  Answer<ServerPlayerPtr> GetPlayerById(std::string playerId, std::string currentUserId = {}) const;
  Answer<Players> GetPlayersBySocialIds(const std::string& network,
                                        const std::vector<std::string>& socialIds) const;

  Answer<LeagueResponse> GetLeague(std::string currentUserId) const;
  Answer<bool> ActivateLeagues(std::string playerId, double score, std::string privateKey) const;
  // The period is "all_time", "weekly" or "daily". Pages count from 1; without a country it is the world's.
  Answer<UserTopResponse> GetUsersTop(const std::string& playerId, const std::string& privateKey,
                                      int32_t page, const std::string& timeType,
                                      const std::string& country) const;

 private:
  GameCore::Networking::NetworkApiRequest Command(const char* name) const;

  std::string server, secret;
  engine::Ref<PlayersManager> playersManager;
};

}  // namespace Tovaru::GameServer
