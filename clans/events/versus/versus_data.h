#pragma once
#include "clans/core/model/clan.h"
#include "framework/backend/game_server/server_player.h"
#include "framework/meta/events/events_data.h"

// What the server says of a map. Points have ids from 1, and stand in its lists from 0. Whatever it has left
// out reads as 0 or none.

namespace Tovaru::Clans {

enum class EventRewardStatus : int32_t { RewardAvailable, RewardTaken, RewardNotAvailable };

// By the id of a clan or a player, in the server's order.
template <class T>
struct IdTable {
  std::vector<std::pair<std::string, T>> rows;

  const T& Of(std::string_view id) const {
    static const T kNothing{};
    const auto at = std::ranges::find(rows, id, &std::pair<std::string, T>::first);
    return at == rows.end() ? kNothing : at->second;
  }
  std::vector<std::string> Ids() const {
    std::vector<std::string> ids;
    for (const auto& row : rows) ids.push_back(row.first);
    return ids;
  }
};

struct ByPoint {
  std::vector<int32_t> values;

  int32_t At(int64_t pointId) const {
    return pointId >= 1 && pointId <= std::ssize(values) ? values[size_t(pointId - 1)] : 0;
  }
};

struct VersusEventPointsData {
  static VersusEventPointsData Read(const engine::Json& standings);

  IdTable<ByPoint> ClansPoints;
  IdTable<int32_t> ClansTotalPoints, ClansPlaces;
  std::vector<int32_t> HeldPoints;  // the ids of those that the player's clan leads on
  ByPoint PointBonus;               // for whoever holds it at the end
};

// Times are those at which the server surely agrees; one below 0 never comes.
struct VersusEventEnergyData {
  static VersusEventEnergyData Read(const engine::Json& energy);

  int32_t CurrentEnergy = 0, MaxEnergy = 0;
  int64_t EnergyRegenDate = 0;  // of the next unit
  int32_t BuysLeft = -1;
  int64_t FullRegenTime = 0;

  static void Fields(auto& self, auto& field) {  // as it is saved
    field("current_energy", self.CurrentEnergy);
    field("max_energy", self.MaxEnergy);
    field("energy_regen_date", self.EnergyRegenDate);
    field("buys_left", self.BuysLeft);
    field("full_regen_time", self.FullRegenTime);
  }
};

struct VersusEventData {
  static VersusEventData Read(const engine::Json& info);
  GameCore::Features::Events::EventKey Key() const { return {EventId, EndTime}; }  // in the calendar too

  VersusEventPointsData Points, Results;  // only the totals of the results hold the bonuses
  std::optional<VersusEventEnergyData> Energy;
  IdTable<ByPoint> UserPoints;
  IdTable<int32_t> UserTotalPoints;
  IdTable<int64_t> BossDamage;
  ByPoint PointsScore;  // for a win
  EventRewardStatus RewardStatus = EventRewardStatus::RewardAvailable;
  bool BattleFinished = false;
  int32_t EventId = 0;
  int64_t EndTime = 0;
  int32_t MinStarsCount = 0;  // that a player needs for a prize
  int32_t CurrentBossId = 0;

  // Loaded by the event.
  std::vector<GameServer::ServerPlayerPtr> PlayerList;
  std::vector<ClanPtr> ClanList;
  IdTable<int32_t> ClanColorIds;  // 1 is the player's

  void SetClans(std::vector<ClanPtr> clans, const std::string& ownId);
  const Clan* FindClan(std::string_view id) const;  // or none
  bool IsRewardWaiting() const {
    return BattleFinished && RewardStatus == EventRewardStatus::RewardAvailable;
  }
};
using VersusDataPtr = std::shared_ptr<const VersusEventData>;

}  // namespace Tovaru::Clans
