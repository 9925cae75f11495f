/*
 * Sends the game server's commands and turns its JSON replies into results. Command starts a
 * request with the address and the default keys, the method adds its fields and, where the command
 * is signed, Sign adds the signature. Simple records are read by ReadReply; players go through
 * PlayersOf to the injected manager, which makes the game's own player objects. A failed reply is
 * passed on with its code and message. Coroutines here take their arguments by value, since the
 * caller's own may be gone after the wait.
 */
#include "framework/backend/game_server/server_connection.h"

#include "engine/core/format.h"
#include "foundation/base/guid.h"
#include "framework/backend/game_server/local_player.h"
#include "framework/backend/game_server/signed_request.h"

namespace Tovaru::GameServer {

using engine::Json;
using GameCore::Networking::NetworkApiRequest;
using GameCore::Networking::ReadReply;

namespace {

template <class T>
using Answer = ServerConnection::Answer<T>;
using Players = ServerConnection::Players;

// The field and the signature hold this very text.
std::string ScoreText(double score) { return engine::ToText(score, "0.###############"); }

void AddUnlessEmpty(NetworkApiRequest& request, const std::string& name, const std::string& value) {
  if (!value.empty()) request.AddRequestValue(name, value);
}

void AddPlayerToRequest(NetworkApiRequest& request, const LocalPlayer& player, Json gameData) {
  request.AddRequestValue("Player[player_id]", player.Id);
  request.AddRequestValue("Player[nick]", player.Nick);
  AddUnlessEmpty(request, "Player[and_token]", player.Token);
  request.AddRequestValue("Player[icon]", player.Icon);
  request.AddRequestValue("Player[country]", player.Country);
  request.AddRequestValue("Player[crystals]", player.HardCurrency);
  request.AddRequestValue("Player[score]", ScoreText(player.Score));
  request.AddRequestValue("Player[data]", std::move(gameData));
  // The same index ties a network to its id: the first account is sent as Player[soc][0][network]
  // and Player[soc][0][soc_id].
  for (size_t i = 0; i < player.Networks.size(); ++i) {
    request.AddRequestValue(engine::Format("Player[soc][{0}][network]", i), player.Networks[i].Network);
    request.AddRequestValue(engine::Format("Player[soc][{0}][soc_id]", i), player.Networks[i].Id);
  }
}

// The reply's own failure is checked first, so a missing manager is reported just for replies that
// succeeded. The reply is left as it was for GetLeague, which reads the rest of it.
AsyncResultOf<Players> PlayersOf(const AsyncResultOf<Json>& reply, const PlayersManager* manager) {
  if (!reply.Success()) return {*reply.ErrorCode, reply.ErrorMessage};
  if (!manager) return {kLocalFailure, "The game has not handed over its players manager"};
  Players players;
  for (const Json& player : reply.Result["players"].AsList())
    players.push_back(manager->CreateServerPlayer(player));
  return players;
}

// The answer is that of the deal's own request, or a no.
Answer<bool> IsMade(engine::Task<AsyncResultOf<Json>> closing) {
  const AsyncResultOf<Json> reply = co_await closing;
  if (!reply.Success()) co_return {*reply.ErrorCode, reply.ErrorMessage};
  // A reply without this field counts as made.
  co_return reply.Result["successful"].AsBool(true);
}

// It needs nothing of the connection after the wait. The manager may vanish meanwhile; the Ref is
// then empty and PlayersOf answers with a local failure.
Answer<Players> AskForPlayers(NetworkApiRequest request, engine::Ref<PlayersManager> manager) {
  const AsyncResultOf<Json> reply = co_await request.Start();
  co_return PlayersOf(reply, manager.Get());
}

}  // namespace

NetworkApiRequest ServerConnection::Command(const char* name) const {
  NetworkApiRequest request(server + "/" + name);
  AddDefaultKeys(request);
  return request;
}

// ---- The local player ----

Answer<CreatedPlayer> ServerConnection::CreatePlayer() const {
  NetworkApiRequest request = Command("player/create");
  Sign(request, "", secret);
  const auto reply = co_await ReadReply<CreatedPlayer>(request.Start());
  // Later signatures are built from both values, so a reply that lacks one is of no use even if it
  // succeeded.
  if (reply.Success() && (reply.Result.Id.empty() || reply.Result.PrivateKey.empty()))
    co_return {kLocalFailure, "The answer holds no id or no key"};
  co_return reply;
}

// No coroutine: the references are read into the request before it returns, so they need not
// outlive the call.
Answer<UpdatePlayerData> ServerConnection::UpdatePlayer(const LocalPlayer& player,
                                                        const std::string& recalcId,
                                                        const std::string& updateId, int32_t battlePoints,
                                                        const std::string& deal, bool hasArrived) const {
  if (player.Id.empty()) return Answer<UpdatePlayerData>::Done(kLocalFailure, "Player is 'null'");
  NetworkApiRequest request = Command("player/update");
  // The order is fixed as id, score, key: 42, 1.5 and k give "421.5k". AddPlayerToRequest sends
  // the score as the same text, while the key goes into the hash and not into a field there.
  Sign(request, player.Id + ScoreText(player.Score) + player.PrivateKey, secret);
  // Without a manager the game data is null, and the update is still sent.
  AddPlayerToRequest(request, player, playersManager ? playersManager->GenerateGameData(player) : Json());
  AddUnlessEmpty(request, "recalc_id", recalcId);
  // An empty id draws a new GUID on each call, so whoever wants to repeat an update under the same
  // id must pass it.
  request.AddRequestValue("update_id", updateId.empty() ? GuidUtils::GenerateWithHyphens() : updateId);
  request.AddRequestValue("battle_points", battlePoints);
  AddUnlessEmpty(request, "deal_id", deal);
  if (hasArrived) request.AddRequestValue("arrived", 1);
  return ReadReply<UpdatePlayerData>(request.Start());
}

Answer<bool> ServerConnection::CloseDeal(const LocalPlayer& player, const std::string& deal) const {
  NetworkApiRequest request = Command("player/close-deal");
  // Unlike that of an update, the signed text has no score in it.
  Sign(request, player.Id + player.PrivateKey, secret);
  request.AddRequestValue("player_id", player.Id);
  request.AddRequestValue("deal_id", deal);
  return IsMade(request.Start());
}

// ---- Others ----

Answer<Players> ServerConnection::GetPlayersByIds(const std::vector<std::string>& playerIds,
                                                  const std::string& currentUserId) const {
  if (playerIds.empty()) return Answer<Players>::Done();
  NetworkApiRequest request = Command("player/getByIds");
  AddUnlessEmpty(request, "curuser_id", currentUserId);
  request.AddRequestValue("player_ids", engine::Write(playerIds));
  return AskForPlayers(std::move(request), playersManager);
}

Answer<ServerPlayerPtr> ServerConnection::GetPlayerById(std::string playerId,
                                                        std::string currentUserId) const {
  if (playerId.empty()) co_return {};
  const std::vector ids{playerId};
  const auto reply = co_await GetPlayersByIds(ids, currentUserId);
  if (!reply.Success()) co_return {*reply.ErrorCode, reply.ErrorMessage};
  // An unknown player is a success with a null pointer, which PlayerProfile::Apply ignores; other
  // callers must check for it.
  co_return reply.Result.empty() ? ServerPlayerPtr() : reply.Result.front();
}

Answer<Players> ServerConnection::GetPlayersBySocialIds(const std::string& network,
                                                        const std::vector<std::string>& socialIds) const {
  if (socialIds.empty()) return Answer<Players>::Done();
  NetworkApiRequest request = Command("player/getBySoc");
  request.AddRequestValue("network", network);
  request.AddRequestValue("soc_id", engine::Write(socialIds));
  return AskForPlayers(std::move(request), playersManager);
}

// ---- Leagues and tops ----

Answer<LeagueResponse> ServerConnection::GetLeague(std::string currentUserId) const {
  // Copied before the wait, after which no member is touched; the connection may be gone by then.
  const engine::Ref<PlayersManager> manager = playersManager;
  NetworkApiRequest request = Command("player/get-league");
  AddUnlessEmpty(request, "player_id", currentUserId);
  const AsyncResultOf<Json> reply = co_await request.Start();
  AsyncResultOf<Players> players = PlayersOf(reply, manager.Get());
  if (!players.Success()) co_return {*players.ErrorCode, players.ErrorMessage};
  auto league = engine::Read<LeagueResponse>(reply.Result);
  // Fields of LeagueResponse does not name the players, so Read leaves the list empty and it is
  // filled here from the first pass.
  league.PlayersList = std::move(players.Result);
  co_return league;
}

Answer<bool> ServerConnection::ActivateLeagues(std::string playerId, double score,
                                               std::string privateKey) const {
  NetworkApiRequest request = Command("player/activate-leagues");
  Sign(request, playerId + ScoreText(score) + privateKey, secret);
  request.AddRequestValue("player_id", playerId);
  request.AddRequestValue("score", ScoreText(score));
  const AsyncResultOf<Json> reply = co_await request.Start();
  if (!reply.Success()) co_return {*reply.ErrorCode, reply.ErrorMessage};
  // A reply that arrived and says no is a success holding false, unlike a request that failed
  // above.
  co_return reply.Result["success"].AsBool();
}

Answer<UserTopResponse> ServerConnection::GetUsersTop(const std::string& playerId,
                                                      const std::string& privateKey, int32_t page,
                                                      const std::string& timeType,
                                                      const std::string& country) const {
  if (playerId.empty() || privateKey.empty() || timeType.empty())
    return Answer<UserTopResponse>::Done(kLocalFailure, "No required data");
  NetworkApiRequest request = Command("top/get-timed-top");
  request.AddRequestValue("player_id", playerId);
  request.AddRequestValue("type", timeType);
  // A negative page leaves the field out, just as an empty country does.
  if (page >= 0) request.AddRequestValue("page", page);
  AddUnlessEmpty(request, "country", country);
  // Sign hashes the text it is given, not the request's fields, so it may come after them.
  Sign(request, playerId + privateKey, secret);
  return ReadReply<UserTopResponse>(request.Start());
}

}  // namespace Tovaru::GameServer
