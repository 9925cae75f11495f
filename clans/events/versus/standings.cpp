/*
 * Turns the stars in a map's data into what the screens show: bonuses, the bar of a point, the
 * podium and sorted lists. The functions keep no state and leave the data unchanged. They look
 * values up by clan, player or point, and a missing entry counts as 0. The lists share one stable
 * sort, so equals stay in the order in which the data has them.
 */
#include "clans/events/versus/standings.h"

#include "engine/core/numbers.h"

namespace Tovaru::Clans {

namespace {

template <class T, class Stars>
std::vector<const T*> MostFirst(const std::vector<std::shared_ptr<T>>& all, Stars starsOf) {
  std::vector<const T*> sorted;
  for (const auto& each : all) sorted.push_back(each.get());
  std::ranges::stable_sort(sorted, std::greater(), starsOf);
  return sorted;
}

}  // namespace

int64_t LeadBonus(const VersusEventData& data, const std::string& clanId) {
  const ByPoint& own = data.Points.ClansPoints.Of(clanId);
  int64_t bonus = 0;
  // A tie pays nobody: with 4, 4 and 1 stars on a point, each leader finds that the other keeps
  // up.
  for (int32_t point = 1; point <= std::ssize(own.values); ++point) {
    const auto keepsUp = [&](const ClanPtr& other) {
      return other->Id != clanId && data.Points.ClansPoints.Of(other->Id).At(point) >= own.At(point);
    };
    if (std::ranges::none_of(data.ClanList, keepsUp)) bonus += data.Results.PointBonus.At(point);
  }
  return bonus;
}

int64_t StarsWithBonus(const VersusEventData& data, const std::string& clanId) {
  // The running totals leave the bonuses out. Doing the same to the totals of Results would count
  // them twice.
  return data.Points.ClansTotalPoints.Of(clanId) + LeadBonus(data, clanId);
}

PointBar BarOf(const VersusEventData& data, int32_t pointId) {
  PointBar bar{.order = {2, 1, 0}};
  const auto& rows = data.Points.ClansPoints.rows;
  float total = 0;
  for (size_t i = 0; i < std::min(rows.size(), kClansOnMap); ++i) {
    bar.segments[i] = {rows[i].first, std::max(0, rows[i].second.At(pointId))};
    total += float(bar.segments[i].stars);
  }
  for (PointBar::Segment& segment : bar.segments)
    segment.share = total > 0 ? float(segment.stars) / total : 0;

  const auto starsOf = [&](size_t index) { return bar.segments[index].stars; };
  // The starting order 2, 1, 0 decides between equals: 5, 3 and 3 stars give 0, 2, 1, with shares
  // of 5/11, 3/11 and 3/11.
  auto sorted = bar.order;
  std::ranges::stable_sort(sorted, std::greater(), starsOf);
  // A tie for the lead, which includes a point without stars, keeps the order 2, 1, 0.
  if (starsOf(sorted[0]) == starsOf(sorted[1])) return bar;
  // Of two equals behind the leader the third clan comes first, or else the first.
  if (sorted[0] == 2 && starsOf(0) == starsOf(1)) sorted = {2, 0, 1};
  bar.leader = sorted[0];
  bar.order = sorted;
  return bar;
}

std::array<PodiumStep, kClansOnMap> PodiumOf(const VersusEventData& data) {
  std::array<PodiumStep, kClansOnMap> steps;
  for (const ClanPtr& clan : data.ClanList) {
    const int32_t place = data.Results.ClansPlaces.Of(clan->Id);
    // Places 1, 1, 3 take the steps 0, 1, 2, and so do 1, 2, 2. A clan without a place reads as 0
    // and goes to the last step.
    const size_t step = place == 1 && !steps[0].clan                   ? 0
                        : (place == 1 || place == 2) && !steps[1].clan ? 1
                                                                       : 2;
    steps[step] = {clan.get(), place};
  }
  return steps;
}

std::vector<const Clan*> ClansOn(const VersusEventData& data, int32_t pointId) {
  return MostFirst(data.ClanList,
                   [&](const Clan* clan) { return data.Points.ClansPoints.Of(clan->Id).At(pointId); });
}

std::vector<const GameServer::ServerPlayer*> PlayersOn(const VersusEventData& data, int32_t pointId) {
  const auto starsOf = [&](const auto* player) { return data.UserPoints.Of(player->Id).At(pointId); };
  auto players = MostFirst(data.PlayerList, starsOf);
  std::erase_if(players, [&](const auto* player) { return starsOf(player) == 0; });
  return players;
}

std::vector<Leader> LeadersOf(const VersusEventData& data) {
  int64_t sum = 0;
  // Counts players missing from PlayerList too, so the contributions may add up to less than 100.
  for (const auto& [id, stars] : data.UserTotalPoints.rows) sum += stars;
  const auto starsOf = [&](const auto* player) { return data.UserTotalPoints.Of(player->Id); };
  std::vector<Leader> leaders;
  for (const auto* player : MostFirst(data.PlayerList, starsOf)) {
    const int32_t stars = starsOf(player);
    const Leader before = leaders.empty() ? Leader() : leaders.back();
    // Totals of 9, 9, 4, 0 and 0 get the positions 1, 1, 2, 3 and 4. The first player is compared
    // with an empty Leader, and so gets 1 even with no stars.
    leaders.push_back(
        {.player = player,
         .stars = stars,
         .position = before.position + (stars == before.stars && stars != 0 ? 0 : 1),
         .contribution = sum == 0 ? 0 : engine::Saturate<int32_t>(float(stars) / float(sum) * 100),
         .isRewarded = stars >= data.MinStarsCount});
  }
  return leaders;
}

}  // namespace Tovaru::Clans
