// The core's operations that read any clan or player.
#include "clans/core/clan_core.h"
#include "clans/core/model/validate_helper.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "framework/backend/game_server/game_server_feature.h"

namespace Tovaru::Clans {

using GameServer::UserTopResponse;

// ---- Clans and their players ----

Reply<ClanPtr> ClanCore::GetClan(ClanPtr clan) {
  // Without a clan the reply is already finished and failed, so callers can await it either way.
  // Those below go on using the pointer they passed in, which relies on the load filling that same
  // object.
  return clan ? connection->GetClan(std::move(clan)) : Reply<ClanPtr>::Done(Failed<ClanPtr>());
}

Reply<ClanCore::ClanWithProfiles> ClanCore::GetClanAndValidateProfiles(std::string clanId,
                                                                       bool onlyClanMembers) {
  return GetClanAndValidateProfiles(std::make_shared<Clan>(std::move(clanId)), onlyClanMembers);
}

Reply<ClanCore::ClanWithProfiles> ClanCore::GetClanAndValidateProfiles(ClanPtr clan, bool onlyClanMembers) {
  const AsyncResult loaded = co_await GetClan(clan);
  if (!loaded.Success()) co_return Failed<ClanWithProfiles>(loaded);
  const AsyncResult profiles = co_await LoadPlayersForClanAsync(clan, onlyClanMembers);
  // Missing profiles do not fail the call: the clan is still returned, with false beside it. A
  // clan that did not load has ended the call above.
  if (!profiles.Success()) LogFailure("ValidateClanUsers", profiles);
  co_return ClanWithProfiles{clan, profiles.Success()};
}

Outcome ClanCore::LoadPlayersForClanAsync(ClanPtr clan, bool onlyClanMembers) {
  if (!clan) return Outcome::Done(Refusal("Clan is null"));
  std::vector<UserPtr> users = clan->Users();
  // Filters the local copy, so the clan keeps its full list of users.
  if (onlyClanMembers) std::erase_if(users, [](auto& user) { return !IsClanMember(user->Role); });
  return LoadPlayersAsync(users);
}

// The ids are copied out before this returns. LoadPlayersForClanAsync passes a local list that is
// gone while the reply may still be pending, so a coroutine holding this reference would read
// freed memory.
Outcome ClanCore::LoadPlayersAsync(const std::vector<UserPtr>& users) {
  std::vector<std::string> ids;
  for (const UserPtr& user : users) {
    if (user) ids.push_back(user->Id);
  }
  return state.ProfileCache()->LoadPlayersAsync(std::move(ids));
}

Reply<ClanUserAnswer> ClanCore::GetClanUser(std::string playerId, std::string currentPlayerId) {
  return connection->GetClanUser(std::move(playerId), std::move(currentPlayerId));
}

Reply<PlayersClanDataUnion> ClanCore::GetClanShortDataByPlayerIds(std::vector<std::string> playerIds) {
  return connection->GetClanShortDataByPlayerIds(playerIds);
}

// ---- Finding one ----

Reply<TopResponse> ClanCore::GetRecommendedClans() {
  return connection->GetRecommendedClans(
      PlayerId(), ClanId(), ValidateHelper::ValidateCountry(state.Game()->Country()), state.Game()->Score());
}

Reply<std::vector<ClanPtr>> ClanCore::SearchClan(ClanSearch search, int32_t page) {
  return connection->SearchClan(search, state.Game()->Score(), page);
}

// ---- Tops ----

Reply<TopResponse> ClanCore::GetTimeTop(int32_t page, std::string timeType, std::string country) {
  AsyncResultOf<TopResponse> reply = co_await connection->GetTimeTop(ClanId(), timeType, country, page);
  TopResponse& top = reply.Result;
  if (top.Clans.empty()) co_return reply;

  // The list is emptied here and refilled below in its old order. If the second of three clans
  // fails to load, the first and third remain.
  const std::vector<ClanPtr> listed = std::exchange(top.Clans, {});
  std::vector<Reply<ClanPtr>> loads;
  bool listsOwn = false;
  for (const ClanPtr& clan : listed) {
    loads.push_back(GetClan(clan));
    // Points the player's own clan at the listed object, so one load serves both.
    if (top.UserClan && top.UserClan->Id == clan->Id) top.UserClan = clan, listsOwn = true;
  }
  if (top.UserClan && !listsOwn) co_await GetClan(top.UserClan);  // without it the page still has its place
  for (size_t i = 0; i < listed.size(); ++i) {
    const AsyncResult loaded = co_await loads[i];
    if (loaded.Success()) top.Clans.push_back(listed[i]);
    // The own clan shares the failed load, so it is cleared too and not handed out half filled.
    if (!loaded.Success() && top.UserClan == listed[i]) top.UserClan = nullptr;
  }
  if (top.Clans.empty()) co_return Failed<TopResponse>(loads.back().Result());  // it is no empty page
  co_return reply;
}

Reply<UserTopResponse> ClanCore::GetUsersTop(int32_t page, std::string timeType, std::string country) {
  // Comes before the request because PlayerKey is read after it.
  const AsyncResult met = co_await state.Game()->MeetServer();
  if (!met.Success()) co_return Failed<UserTopResponse>(met);
  AsyncResultOf<UserTopResponse> reply = co_await gameServer.Connection().GetUsersTop(
      PlayerId(), state.Game()->PlayerKey(), page, timeType, country);
  if (!reply.Success()) co_return reply;

  UserTopResponse& top = reply.Result;
  GameServer::PlayerProfileCache& profiles = *state.ProfileCache();
  std::vector<Reply<GameServer::ProfilePtr>> loads;
  for (const auto& entry : top.PlayersList) loads.push_back(profiles.GetPlayerAsync(entry.PlayerId));
  top.LocalUserInfo.Profile = (co_await profiles.GetPlayerAsync(top.LocalUserInfo.PlayerId)).Result;
  // Matches loads to entries by index, so nothing may be removed from PlayersList until this loop
  // is done.
  for (size_t i = 0; i < loads.size(); ++i) top.PlayersList[i].Profile = (co_await loads[i]).Result;
  // Drops entries without a profile. The local player is not in this check and may come back with
  // a null one.
  std::erase_if(top.PlayersList, [](auto& entry) { return !entry.Profile; });
  // A page that was empty from the start stays a success, and the check on loads also keeps back()
  // from being called on an empty vector. If 10 players were listed and none has a profile, the
  // last load's result becomes the failure.
  if (!loads.empty() && top.PlayersList.empty()) co_return Failed<UserTopResponse>(loads.back().Result());
  co_return reply;
}

}  // namespace Tovaru::Clans
