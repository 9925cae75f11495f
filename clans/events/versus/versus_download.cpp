/*
 * Puts together a complete picture of the map: first the info, then the players and clans whose
 * ids it names. Everything is collected in a local object that is handed out only at the end, so a
 * failure at any step returns an error and leaves the event's data alone.
 */
#include "clans/events/versus/versus_download.h"

#include "clans/core/clan_core.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "clans/events/versus/versus_event.h"
#include "framework/backend/game_server/game_server_feature.h"

namespace Tovaru::Clans {

using engine::Json;

namespace {

Reply<Json> AskInfo(const VersusEvent& event) {
  for (int32_t repeats = 0;; ++repeats) {
    const AsyncResultOf<Json> reply = co_await event.Core().Connection().GetVersusEventInfo(event.PlayerId());
    if (reply.Success()) co_return reply;
    // The counter holds the extra tries: 2 allows three requests, sent without a pause. Only the
    // last failure is logged.
    if (repeats < event.Config().RepeatCounter) continue;
    LogFailure("VersusEvent GetMainInfo", reply);
    co_return reply;
  }
}

}  // namespace

Reply<VersusDataPtr> DownloadVersusData(const VersusEvent& event) {
  const AsyncResultOf<Json> reply = co_await AskInfo(event);
  if (!reply.Success()) co_return Failed<VersusDataPtr>(reply);
  // Taken for a new map, it would lift all locks.
  if (!reply.Result["info"].IsObject()) co_return Failed<VersusDataPtr>(Refusal("Parse server answer error"));
  VersusEventData next = VersusEventData::Read(reply.Result["info"]);

  const auto& gameServer = The<GameServer::GameServerFeature>().Connection();
  const auto askingPlayers = gameServer.GetPlayersByIds(next.UserTotalPoints.Ids());
  // Once the battle is finished the clans come from the final results, before that from the
  // running standings. Both requests are made before either is awaited.
  const auto askingClans = event.Core().Connection().GetClans(
      (next.BattleFinished ? next.Results : next.Points).ClansTotalPoints.Ids());
  const auto players = co_await askingPlayers;
  if (!players.Success()) co_return Failed<VersusDataPtr>(players);
  const auto clans = co_await askingClans;
  if (!clans.Success()) co_return Failed<VersusDataPtr>(clans);
  next.PlayerList = players.Result;
  next.SetClans(clans.Result, event.ClanId());
  co_return VersusDataPtr(std::make_shared<VersusEventData>(std::move(next)));
}

}  // namespace Tovaru::Clans
