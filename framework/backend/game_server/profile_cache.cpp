/*
 * Hands out players' profiles and fetches those that are missing or too old. Entry keeps one
 * object for each id, so an answer applied to it shows in the views that hold it already. The
 * local player stays outside the map, since his profile reads from the game and counts as fresh at
 * once.
 */
#include "framework/backend/game_server/profile_cache.h"

#include "framework/backend/game_server/server_connection.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameServer {

using engine::Task;

namespace {

int64_t SyncTime() { return engine::The<Chronometer::TimeModule>().TotalTime(); }

}  // namespace

PlayerProfileCache::PlayerProfileCache(const GameCore::Adapters::IGameAdapter& game,
                                       const ServerConnection& connection)
    : connection(connection), local(std::make_shared<LocalPlayerProfile>(game)) {}

const std::shared_ptr<PlayerProfile>& PlayerProfileCache::Entry(const std::string& id) {
  std::shared_ptr<PlayerProfile>& entry = cachedProfiles[id];
  if (!entry) entry = std::make_shared<PlayerProfile>(id);
  return entry;
}

ProfilePtr PlayerProfileCache::GetCachedPlayer(const std::string& id) {
  return IsLocalPlayer(id) ? local : Entry(id);
}

// Asking about an unknown id leaves an empty entry behind, which has no sync time and so is not
// fresh.
bool PlayerProfileCache::IsFresh(const std::string& id) {
  return IsLocalPlayer(id) || Entry(id)->IsValid(SyncTime());
}

Task<AsyncResultOf<ProfilePtr>> PlayerProfileCache::GetPlayerAsync(std::string id) {
  if (id.empty()) co_return {kLocalFailure, "Incorrect PlayerId"};
  if (IsFresh(id)) co_return GetCachedPlayer(id);
  co_return co_await Refresh(Entry(id));
}

Task<AsyncResultOf<ProfilePtr>> PlayerProfileCache::GetCurrentServerPlayerAsync() {
  return Refresh(std::make_shared<PlayerProfile>(local->Id()));
}

// Holds the profile itself across the wait and touches no member of the cache after it.
Task<AsyncResultOf<ProfilePtr>> PlayerProfileCache::Refresh(std::shared_ptr<PlayerProfile> profile) {
  const auto answer = co_await connection.GetPlayerById(profile->Id());
  if (!answer.Success()) co_return {answer.ErrorCodeOrDefault(), answer.ErrorMessage};
  profile->Apply(answer.Result, SyncTime());
  co_return profile;
}

Task<AsyncResult> PlayerProfileCache::LoadPlayersAsync(std::vector<std::string> ids) {
  // With nobody left, GetPlayersByIds is done without sending anything.
  std::erase_if(ids, [this](const std::string& id) { return id.empty() || IsFresh(id); });
  const engine::Ref<PlayerProfileCache> self = this;
  const auto answer = co_await connection.GetPlayersByIds(ids);
  // The cache may be gone after the wait, and the loop below would then write to a dead map.
  if (!self) throw engine::Cancelled();
  for (const ServerPlayerPtr& player : answer.Result) {
    if (!IsLocalPlayer(player->Id)) Entry(player->Id)->Apply(player, SyncTime());
  }
  co_return answer;
}

}  // namespace Tovaru::GameServer
