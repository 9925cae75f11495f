/*
 * Reads the server's JSON about a map into typed data, and attaches the clans, which are loaded
 * separately. VersusEventData::Read uses the readers of standings and energy, and all of them
 * share the small helpers for lists and tables. Conventions of the wire are settled here, so that
 * later code can count points from 1 and compare times directly.
 */
#include "clans/events/versus/versus_data.h"

#include "clans/core/model/wire.h"

namespace Tovaru::Clans {

using engine::Json;

namespace {

ByPoint ReadByPoint(const Json& list) {
  ByPoint read;
  for (const Json* value : Wire::Children(list)) read.values.push_back(value->AsInt());
  return read;
}

template <class T>
IdTable<T> ReadTable(const Json& table, T (*read)(const Json&) = Wire::Read<T>) {
  IdTable<T> result;
  for (const auto& [id, value] : table.AsObject()) result.rows.emplace_back(id, read(value));
  return result;
}

// The device's clock may run a little ahead of the server's.
int64_t ConvertTimeStamp(int64_t time) {
  constexpr int64_t kMargin = 10;
  // Negative times stay as they are, since a margin could turn -1 into a real time. Capping before
  // the addition prevents an overflow: 100 becomes 110, and INT64_MAX stays INT64_MAX.
  return time < 0 ? time : std::min(time, INT64_MAX - kMargin) + kMargin;
}

}  // namespace

VersusEventPointsData VersusEventPointsData::Read(const Json& standings) {
  VersusEventPointsData read{.ClansPoints = ReadTable(standings["clans_points"], ReadByPoint),
                             .ClansTotalPoints = ReadTable<int32_t>(standings["clans_total"]),
                             .ClansPlaces = ReadTable<int32_t>(standings["places"]),
                             .PointBonus = ReadByPoint(standings["point_bonus"])};
  // The server sends positions, not ids, and the length of PointBonus, read just before, sets the
  // limit. With five bonuses the positions 0 and 4 become the ids 1 and 5, and 5 is dropped.
  for (const int32_t index : ReadByPoint(standings["player_clan_points"]).values) {
    if (index >= 0 && index < std::ssize(read.PointBonus.values)) read.HeldPoints.push_back(index + 1);
  }
  return read;
}

// A missing count of purchases reads as -1, so that it differs from 0, which means that none are
// left.
VersusEventEnergyData VersusEventEnergyData::Read(const Json& energy) {
  return {.CurrentEnergy = energy["energy"].AsInt(),
          .MaxEnergy = energy["max_energy"].AsInt(),
          .EnergyRegenDate = ConvertTimeStamp(energy["regen"].AsLong()),
          .BuysLeft = energy["buys_left"].AsInt(-1),
          .FullRegenTime = ConvertTimeStamp(energy["full_regen_time"].AsLong())};
}

VersusEventData VersusEventData::Read(const Json& info) {
  // Any negative end becomes -1, the one value that IsOutOfDate takes for a phase without an end.
  // This time gets no margin, unlike those of energy.
  VersusEventData read{.Points = VersusEventPointsData::Read(info["points"]),
                       .Results = VersusEventPointsData::Read(info["results"]),
                       .UserPoints = ReadTable(info["players_points"], ReadByPoint),
                       .UserTotalPoints = ReadTable<int32_t>(info["players_points_total"]),
                       .BossDamage = ReadTable<int64_t>(info["boss_damage"]),
                       .PointsScore = ReadByPoint(info["points_score"]),
                       .RewardStatus = EventRewardStatus(info["reward_available"].AsInt()),
                       .BattleFinished = Wire::Flag(info["battle_finished"]),
                       .EventId = info["event_id"].AsInt(),
                       .EndTime = std::max<int64_t>(info["end_time"].AsLong(), -1),
                       .MinStarsCount = info["min_stars"].AsInt(),
                       .CurrentBossId = info["boss_id"].AsInt()};
  // Without this object Energy stays empty, which tells Publish to keep the energy it has.
  if (info["energy"].IsObject()) read.Energy = VersusEventEnergyData::Read(info["energy"]);
  return read;
}

void VersusEventData::SetClans(std::vector<ClanPtr> clans, const std::string& ownId) {
  ClanList = std::move(clans);
  ClanColorIds = {};
  int32_t next = 2;
  // The own clan gets 1 wherever it stands, and the others count up from 2: if it is second of
  // three, the colors are 2, 1, 3.
  for (const ClanPtr& clan : ClanList)
    ClanColorIds.rows.emplace_back(clan->Id, clan->Id == ownId ? 1 : next++);
}

const Clan* VersusEventData::FindClan(std::string_view id) const {
  const auto at = std::ranges::find_if(ClanList, [id](const ClanPtr& clan) { return clan->Id == id; });
  return at == ClanList.end() ? nullptr : at->get();
}

}  // namespace Tovaru::Clans
