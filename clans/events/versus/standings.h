#pragma once
#include "clans/events/versus/versus_data.h"

// What the screens make of a map's data. The results point into it.

namespace Tovaru::Clans {

constexpr size_t kClansOnMap = 3;

// Of the points on which this clan has more stars than each of the others.
int64_t LeadBonus(const VersusEventData& data, const std::string& clanId);
int64_t StarsWithBonus(const VersusEventData& data, const std::string& clanId);

// How the stars of a point are shared.
struct PointBar {
  struct Segment {
    std::string clanId;  // "" where the map has fewer clans
    int32_t stars = 0;
    float share = 0;
  };
  std::array<Segment, kClansOnMap> segments;  // as the server lists the clans
  std::array<size_t, kClansOnMap> order;      // of the segments, from the left
  std::optional<size_t> leader;               // none at a tie
};
PointBar BarOf(const VersusEventData& data, int32_t pointId);

// The clans by their places. Two that share the first place take the first two steps.
struct PodiumStep {
  const Clan* clan = nullptr;  // or none
  int32_t place = 0;
};
std::array<PodiumStep, kClansOnMap> PodiumOf(const VersusEventData& data);

// Most stars first.
std::vector<const Clan*> ClansOn(const VersusEventData& data, int32_t pointId);
// Only players with any.
std::vector<const GameServer::ServerPlayer*> PlayersOn(const VersusEventData& data, int32_t pointId);

// The players of the own clan, most stars first. Equals share a position, unless they have none.
struct Leader {
  const GameServer::ServerPlayer* player = nullptr;
  int32_t stars = 0, position = 0;
  int32_t contribution = 0;  // per cent of the clan's
  bool isRewarded = false;
};
std::vector<Leader> LeadersOf(const VersusEventData& data);

}  // namespace Tovaru::Clans
