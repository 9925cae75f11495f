/*
 * Hands out one shared record per clan id and reloads it through the core once it has aged, so
 * whoever holds the pointer sees the new values.
 */
#include "clans/core/clan_cache.h"

#include "clans/core/clan_core.h"
#include "clans/core/services.h"

namespace Tovaru::Clans {

Reply<ClanPtr> ClanCache::LoadClanAsync(std::string clanId, bool force) {
  if (clanId.empty()) co_return Failed<ClanPtr>(Refusal("Incorrect ClanId"));
  const ClanPtr clan = GetClan(clanId);
  if (!force && clan->IsValid(TotalTime())) co_return clan;
  const AsyncResultOf<ClanPtr> loaded = co_await core.GetClan(clan);
  if (loaded.Success()) ValidateClan(clan);
  co_return loaded;
}

ClanPtr ClanCache::GetClan(const std::string& clanId) {
  // What the player does to his own clan changes that record.
  if (core.State().IsUserClan(clanId)) return core.State().Clan();
  // The reference lets the new object land in the map itself, so the next call finds it.
  ClanPtr& clan = clans[clanId];
  if (!clan) clan = std::make_shared<Clan>(clanId);
  return clan;
}

void ClanCache::ValidateClan(const ClanPtr& clan) {
  if (clan) clan->Apply(TotalTime());
}

}  // namespace Tovaru::Clans
