/*
 * Lets a clan member ping another one, with a separate wait for each player. PingPlayer asks
 * CanPingPlayer first, then Send makes the request and notes the time, which is saved so that the
 * wait outlasts a restart.
 */
#include "clans/core/modules/pings.h"

#include "clans/core/analytics.h"
#include "clans/core/server/server_connection.h"
#include "framework/backend/game_server/player_profile.h"
#include "framework/time/time_module.h"

namespace Tovaru::Clans {

using engine::Json;

int64_t PingManager::TimeLeft(int64_t pingTime) const {
  // Above zero while he has to wait: after a ping at 1000 with a cooldown of 300, it gives 200 at
  // 1100 and 0 at 1300, when he may ping again.
  return pingTime + core.Params().ping.PingCooldown - engine::The<Chronometer::TimeModule>().TotalTime();
}

PingAvailability PingManager::CanPingPlayer(const std::string& playerId, const Clan* clan) const {
  const IState& state = core.State();
  if (!core.Params().ping.Enabled || !IsClanMember(state.Role()) || !state.IsUserClan(clan)) return {};
  if (playerId == core.PlayerId()) return {};
  const auto last = pingTimes.find(playerId);
  if (last != pingTimes.end() && TimeLeft(last->second) > 0) return {.TimeLeft = TimeLeft(last->second)};
  return {.Available = true};
}

Outcome PingManager::PingPlayer(const GameServer::IPlayerProfile& profile, const Clan* clan) {
  // Must come before the reads of clan below, as it also makes sure that this is the user's own
  // clan.
  if (!CanPingPlayer(profile.Id(), clan).Available) return Outcome::Done(Refusal("Ping is not available"));
  return Send({.PlayerId = profile.Id(),
               .SenderId = core.PlayerId(),
               .ClanId = clan->Id,
               .PlayerNick = profile.Nickname(),
               .SenderNick = core.State().Game()->Nickname(),
               .ClanTitle = clan->Title});
}

Outcome PingManager::Send(PingToSend ping) {
  const AsyncResult sent = OnlyYes(co_await core.Connection().PingPlayer(ping), "Ping failed");
  if (!sent.Success()) co_return sent;
  // Only a ping that the server took starts the wait; a failed one can be repeated at once.
  pingTimes[ping.PlayerId] = engine::The<Chronometer::TimeModule>().TotalTime();
  AnalyticsExtension::ReportPlayerPing(core.State().Analytics(), ping);
  co_return {};
}

Json PingManager::ToJson() const {
  Json pings = Json::List();
  for (const auto& [playerId, time] : pingTimes) {
    // Waits that are over are left out of the save, though they stay in the map for this run.
    if (TimeLeft(time) >= 0) pings.Add(Json::Object({{"player_id", playerId}, {"ping_time", time}}));
  }
  return Json::Object({{"player_pings", pings}});
}

void PingManager::FromJson(const Json& section) {
  pingTimes.clear();
  for (const Json& ping : section["player_pings"].AsList())
    pingTimes[ping["player_id"].AsText()] = ping["ping_time"].AsLong();
}

}  // namespace Tovaru::Clans
