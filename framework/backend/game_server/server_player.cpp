/*
 * Turns the server's JSON into player records, and the local player's game part back into JSON.
 * Reading takes two steps, the common fields from the top of the object and the game's fields from
 * its "data"; both steps and the making of the record are virtual, so a game can carry more. Badge
 * lists go both ways through the two functions at the end.
 */
#include "framework/backend/game_server/server_player.h"

#include "framework/backend/game_server/local_player.h"

namespace Tovaru::GameServer {

using engine::Json;
using GameCore::Adapters::PlayerBadge;

ServerPlayerPtr PlayersManager::CreateServerPlayer(const Json& data) const {
  ServerPlayerPtr player = CreateInstance();
  UpdateDataInServerPlayer(*player, data);
  UpdateGameDataInServerPlayer(*player, data["data"]);
  return player;
}

void PlayersManager::UpdatePlayer(ServerPlayer* player, const Json& data) const {
  // An override of CanUpdatePlayer must still refuse null, because the player is dereferenced
  // right after.
  if (data.IsNothing() || !CanUpdatePlayer(player)) return;
  UpdateDataInServerPlayer(*player, data);
  UpdateGameDataInServerPlayer(*player, data["data"]);
}

void PlayersManager::UpdateDataInServerPlayer(ServerPlayer& player, const Json& data) const {
  player.Id = data["player_id"].AsText(player.Id);
  player.Nick = data["nick"].AsText(player.Nick);
  player.Country = data["country"].AsText(player.Country);
  player.Icon = data["icon"].AsText(player.Icon);
  player.League = data["league"].AsLong(player.League);
  player.RegisterDate = data["time"].AsLong(player.RegisterDate);
  player.Score = data["score"].AsDouble(player.Score);
}

void PlayersManager::UpdateGameDataInServerPlayer(ServerPlayer& player, const Json& gameData) const {
  player.WeeklyScore = gameData["core_weekly_score"].AsDouble(player.WeeklyScore);
  player.WeeklySpheres = gameData["core_weekly_spheres"].AsLong(player.WeeklySpheres);
  player.ClanJoinToken = gameData["clan_join_token"].AsText(player.ClanJoinToken);
  // No old value is passed here: GenerateGameData leaves the field out when no badge is active, so
  // its absence has to clear the one before.
  player.ActiveBadge = engine::Read<GameCore::Adapters::ActiveBadge>(gameData["active_badge"]);
  player.UnlockedBadges = ReadBadgeList(gameData["badge_list"]);
}

Json PlayersManager::GenerateGameData(const LocalPlayer& player) const {
  Json data = Json::Object(
      {{"core_weekly_score", player.WeeklyScore()}, {"core_weekly_spheres", player.WeeklySpheres()}});
  if (!player.ClanJoinToken.empty()) data.Set("clan_join_token", player.ClanJoinToken);
  if (player.ActiveBadge) data.Set("active_badge", engine::Write(*player.ActiveBadge));
  return data.Set("badge_list", WriteBadgeList(player.UnlockedBadges));
}

Json WriteBadgeList(const std::vector<PlayerBadge>& badges) {
  // Made an object at once, so that a player without badges is written as {} and not as null.
  Json list = Json::Object();
  for (const PlayerBadge& badge : badges) list.Set(badge.Id, engine::Write(badge));
  return list;
}

std::vector<PlayerBadge> ReadBadgeList(const Json& list) {
  std::vector<PlayerBadge> badges;
  // The key decides the id, whatever the badge's own value holds.
  for (const auto& [id, badge] : list.AsObject())
    badges.emplace_back(engine::Read<PlayerBadge>(badge)).Id = id;
  return badges;
}

}  // namespace Tovaru::GameServer
