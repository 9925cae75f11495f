#pragma once
#include "foundation/adapters/badges.h"

namespace Tovaru::GameServer {

class LocalPlayer;

// Somebody's record as the game server has answered it.
class ServerPlayer {
 public:
  virtual ~ServerPlayer() = default;

  std::string Id, Nick, Country, ClanJoinToken;
  std::string Icon;  // as JSON
  double Score = 0, WeeklyScore = 0;
  int64_t League = 0, Spheres = 0, WeeklySpheres = 0;
  int32_t LeaguePlace = 0;
  int64_t RegisterDate = 0;  // Unix seconds
  GameCore::Adapters::ActiveBadge ActiveBadge;
  std::vector<GameCore::Adapters::PlayerBadge> UnlockedBadges;
};

using ServerPlayerPtr = std::shared_ptr<ServerPlayer>;

struct PlayerFullInfo {
  ServerPlayerPtr Player;
  std::vector<ServerPlayerPtr> LeaguePlayers;
};

// Reads players out of answers, and writes the part of the local one that only games understand. The game
// derives its own, and may keep more in both.
class PlayersManager : public engine::Referable {
 public:
  ServerPlayerPtr CreateServerPlayer(const engine::Json& data) const;
  void UpdatePlayer(ServerPlayer* player, const engine::Json& data) const;

  virtual bool CanUpdateLocalPlayer(const LocalPlayer* player) const { return player != nullptr; }
  virtual bool CanUpdatePlayer(const ServerPlayer* player) const { return player != nullptr; }
  virtual engine::Json GenerateGameData(const LocalPlayer& player) const;  // null sends none

 protected:
  virtual ServerPlayerPtr CreateInstance() const = 0;
  // What is missing or null keeps its value, except for the badges.
  virtual void UpdateDataInServerPlayer(ServerPlayer& player, const engine::Json& data) const;
  virtual void UpdateGameDataInServerPlayer(ServerPlayer& player, const engine::Json& gameData) const;
};

// Badges as saves and servers hold them: an object by their ids.
engine::Json WriteBadgeList(const std::vector<GameCore::Adapters::PlayerBadge>& badges);
std::vector<GameCore::Adapters::PlayerBadge> ReadBadgeList(const engine::Json& list);

}  // namespace Tovaru::GameServer
