#include "framework/backend/game_server/profile_cache.h"

#include "framework/backend/game_server/server_connection.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameServer {

using DelegateUtils::SafeInvoke;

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

void PlayerProfileCache::GetPlayerAsync(const std::string& id, Block<ProfilePtr> onSuccess,
                                        FailBlock onFail) {
  if (id.empty()) return SafeInvoke(onFail, kLocalFailure, "Incorrect PlayerId");
  if (IsLocalPlayer(id) || Entry(id)->IsValid(SyncTime())) return SafeInvoke(onSuccess, GetCachedPlayer(id));
  Refresh(Entry(id), std::move(onSuccess), std::move(onFail)).Forget();
}

void PlayerProfileCache::GetCurrentServerPlayerAsync(Block<ProfilePtr> onSuccess, FailBlock onFail) {
  Refresh(std::make_shared<PlayerProfile>(local->Id()), std::move(onSuccess), std::move(onFail)).Forget();
}

void PlayerProfileCache::LoadPlayersAsync(const std::vector<std::string>& ids, Block<> onSuccess,
                                          FailBlock onFail) {
  std::vector<std::string> stale;
  for (const std::string& id : ids) {
    if (!id.empty() && !IsLocalPlayer(id) && !Entry(id)->IsValid(SyncTime())) stale.push_back(id);
  }
  RefreshAll(std::move(stale), std::move(onSuccess), std::move(onFail)).Forget();
}

engine::Task<> PlayerProfileCache::Refresh(std::shared_ptr<PlayerProfile> profile,
                                           Block<ProfilePtr> onSuccess, FailBlock onFail) {
  const auto answer = co_await connection.GetPlayerById(profile->Id());
  if (!answer.Success()) co_return SafeInvoke(onFail, answer);
  profile->Apply(answer.Result, SyncTime());
  SafeInvoke(onSuccess, profile);
}

engine::Task<> PlayerProfileCache::RefreshAll(std::vector<std::string> ids, Block<> onSuccess,
                                              FailBlock onFail) {
  const engine::Ref<PlayerProfileCache> self = this;
  const auto answer = co_await connection.GetPlayersByIds(ids);
  if (!self) co_return;
  if (!answer.Success()) co_return SafeInvoke(onFail, answer);
  for (const ServerPlayerPtr& player : answer.Result) {
    if (!IsLocalPlayer(player->Id)) Entry(player->Id)->Apply(player, SyncTime());
  }
  SafeInvoke(onSuccess);
}

}  // namespace Tovaru::GameServer
